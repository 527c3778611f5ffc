import { t } from '@/core/translate';

type DeviceSignerVaultErrorCode = (typeof FAILURES)[keyof typeof FAILURES][0];

/** A failure of the keys on this device. Screens show its message as it is. */
export class DeviceSignerVaultError extends Error {
  override name = 'DeviceSignerVaultError';
  readonly code: DeviceSignerVaultErrorCode;

  constructor(code: DeviceSignerVaultErrorCode, message: string) {
    super(message);
    this.code = code;
  }
}

export const isDeviceSignerVaultError = (value: unknown): value is DeviceSignerVaultError =>
  value instanceof DeviceSignerVaultError;

const FAILURES = {
  corrupted: ['CORRUPTED', () => t('signer.error.corrupted', 'This signer must be imported again.')],
  wrongMethod: [
    'INVALID_IMPORT',
    () => t('signer.error.wrongMethod', 'The selected import method does not match the signer material.'),
  ],
  badMaterial: [
    'INVALID_IMPORT',
    () => t('signer.error.badMaterial', 'The signer material could not be imported.'),
  ],
  beingImported: [
    'ALREADY_EXISTS',
    () => t('signer.error.beingImported', 'This signer is already being imported.'),
  ],
  alreadyStored: [
    'ALREADY_EXISTS',
    () => t('signer.error.alreadyStored', 'This signer is already available on this device.'),
  ],
  otherMaterial: [
    'BINDING_MISMATCH',
    () => t('signer.error.otherMaterial', 'The imported signer does not match this account.'),
  ],
  badAddress: [
    'BINDING_MISMATCH',
    () => t('signer.error.badAddress', 'The signer address does not match this account.'),
  ],
  otherBinding: [
    'BINDING_MISMATCH',
    () => t('signer.error.otherBinding', 'The signer does not match this account.'),
  ],
  otherSavedSigner: [
    'BINDING_MISMATCH',
    () => t('signer.error.otherSavedSigner', 'The saved signer does not match this wallet.'),
  ],
  notEncrypted: [
    'STORAGE_FAILED',
    () => t('signer.error.notEncrypted', 'The device could not create protected signer storage.'),
  ],
  notProtected: [
    'STORAGE_FAILED',
    () => t('signer.error.notProtected', 'The device could not protect this signer.'),
  ],
  notSaved: [
    'STORAGE_FAILED',
    () => t('signer.error.notSaved', 'The device could not save the protected signer.'),
  ],
  inUse: ['STORAGE_FAILED', () => t('signer.error.inUse', 'This signer is currently in use.')],
  notRemoved: [
    'STORAGE_FAILED',
    () => t('connectedAccounts.removeSigner.failed', 'The signer could not be removed from this device.'),
  ],
  missing: [
    'NEEDS_REIMPORT',
    () => t('signer.error.missing', 'This signer must be imported again on this device.'),
  ],
  badBatch: ['SIGNING_FAILED', () => t('signer.error.badBatch', 'The setup signing request is invalid.')],
  notSigned: ['SIGNING_FAILED', () => t('signer.error.notSigned', 'The device could not sign this request.')],
  notUnlocked: [
    'KEY_ACCESS_FAILED',
    () => t('signer.error.notUnlocked', 'The protected signer could not be unlocked.'),
  ],
  noDeviceLock: [
    'DEVICE_SECURITY_UNAVAILABLE',
    () =>
      t(
        'signer.error.noDeviceLock',
        'Set up a device passcode or biometric unlock before importing a signer.',
      ),
  ],
  cancelled: ['USER_CANCELLED', () => t('signer.error.cancelled', 'Signer approval was cancelled.')],
} as const;

type Failure = keyof typeof FAILURES;

export function vaultError(failure: Failure): DeviceSignerVaultError {
  const [code, tell] = FAILURES[failure];
  return new DeviceSignerVaultError(code, tell());
}

/** Does the work. Any error but the vault's own becomes this failure, and is dropped: it may quote a key. */
export async function failingAs<Result>(
  failure: Failure,
  work: () => Result | Promise<Result>,
): Promise<Result> {
  try {
    return await work();
  } catch (error) {
    throw isDeviceSignerVaultError(error) ? error : vaultError(failure);
  }
}
