/*
 * Gives every failure of the device signer vault a code for programs and a translated message for
 * people. Code that detects a problem names an entry of the table and throws the error built from
 * it, while `failingAs` wraps work whose own errors must not get out. Callers branch on the code,
 * as the signer does when it decides whether a stored key is lost.
 */
import { translate } from '@/core/translate';

/**
 * Derived from the first element of each entry, so a code added to the table joins this union by
 * itself.
 */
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

/**
 * Several entries may share a code and differ only in the message, as `wrongMethod` and
 * `badMaterial` do. Choose codes with care: after `CORRUPTED` or `NEEDS_REIMPORT` the signer
 * removes the stored key, so a passing failure must not use them. The messages are functions, so
 * that they are translated when the error is made, not when the module loads.
 */
const FAILURES = {
  corrupted: ['CORRUPTED', () => translate('signer.error.corrupted', 'This signer must be imported again.')],
  wrongMethod: [
    'INVALID_IMPORT',
    () =>
      translate('signer.error.wrongMethod', 'The selected import method does not match the signer material.'),
  ],
  badMaterial: [
    'INVALID_IMPORT',
    () => translate('signer.error.badMaterial', 'The signer material could not be imported.'),
  ],
  beingImported: [
    'ALREADY_EXISTS',
    () => translate('signer.error.beingImported', 'This signer is already being imported.'),
  ],
  alreadyStored: [
    'ALREADY_EXISTS',
    () => translate('signer.error.alreadyStored', 'This signer is already available on this device.'),
  ],
  otherMaterial: [
    'BINDING_MISMATCH',
    () => translate('signer.error.otherMaterial', 'The imported signer does not match this account.'),
  ],
  badAddress: [
    'BINDING_MISMATCH',
    () => translate('signer.error.badAddress', 'The signer address does not match this account.'),
  ],
  otherBinding: [
    'BINDING_MISMATCH',
    () => translate('signer.error.otherBinding', 'The signer does not match this account.'),
  ],
  otherSavedSigner: [
    'BINDING_MISMATCH',
    () => translate('signer.error.otherSavedSigner', 'The saved signer does not match this wallet.'),
  ],
  notEncrypted: [
    'STORAGE_FAILED',
    () => translate('signer.error.notEncrypted', 'The device could not create protected signer storage.'),
  ],
  notProtected: [
    'STORAGE_FAILED',
    () => translate('signer.error.notProtected', 'The device could not protect this signer.'),
  ],
  notSaved: [
    'STORAGE_FAILED',
    () => translate('signer.error.notSaved', 'The device could not save the protected signer.'),
  ],
  inUse: ['STORAGE_FAILED', () => translate('signer.error.inUse', 'This signer is currently in use.')],
  notRemoved: [
    'STORAGE_FAILED',
    () =>
      translate('connectedAccounts.removeSigner.failed', 'The signer could not be removed from this device.'),
  ],
  missing: [
    'NEEDS_REIMPORT',
    () => translate('signer.error.missing', 'This signer must be imported again on this device.'),
  ],
  badBatch: [
    'SIGNING_FAILED',
    () => translate('signer.error.badBatch', 'The setup signing request is invalid.'),
  ],
  notSigned: [
    'SIGNING_FAILED',
    () => translate('signer.error.notSigned', 'The device could not sign this request.'),
  ],
  notUnlocked: [
    'KEY_ACCESS_FAILED',
    () => translate('signer.error.notUnlocked', 'The protected signer could not be unlocked.'),
  ],
  noDeviceLock: [
    'DEVICE_SECURITY_UNAVAILABLE',
    () =>
      translate(
        'signer.error.noDeviceLock',
        'Set up a device passcode or biometric unlock before importing a signer.',
      ),
  ],
  cancelled: ['USER_CANCELLED', () => translate('signer.error.cancelled', 'Signer approval was cancelled.')],
} as const;

type Failure = keyof typeof FAILURES;

/**
 * Returns the error without throwing it; the caller writes `throw`, which also lets TypeScript see
 * that the code ends there.
 */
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
    // The `await` is needed: without it a rejected promise would leave the `try` and pass on its
    // original error.
    return await work();
  } catch (error) {
    // A vault error keeps its more exact code: `cancelled` thrown inside work wrapped as
    // `notSigned` still arrives as `USER_CANCELLED`.
    throw isDeviceSignerVaultError(error) ? error : vaultError(failure);
  }
}
