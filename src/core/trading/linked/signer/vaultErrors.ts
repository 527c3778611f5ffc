export type DeviceSignerVaultErrorCode = (typeof FAILURES)[keyof typeof FAILURES][0];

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
  corrupted: ['CORRUPTED', 'This signer must be imported again.'],
  wrongMethod: ['INVALID_IMPORT', 'The selected import method does not match the signer material.'],
  badMaterial: ['INVALID_IMPORT', 'The signer material could not be imported.'],
  beingImported: ['ALREADY_EXISTS', 'This signer is already being imported.'],
  alreadyStored: ['ALREADY_EXISTS', 'This signer is already available on this device.'],
  otherMaterial: ['BINDING_MISMATCH', 'The imported signer does not match this account.'],
  badAddress: ['BINDING_MISMATCH', 'The signer address does not match this account.'],
  otherBinding: ['BINDING_MISMATCH', 'The signer does not match this account.'],
  otherSavedSigner: ['BINDING_MISMATCH', 'The saved signer does not match this wallet.'],
  notEncrypted: ['STORAGE_FAILED', 'The device could not create protected signer storage.'],
  notProtected: ['STORAGE_FAILED', 'The device could not protect this signer.'],
  notSaved: ['STORAGE_FAILED', 'The device could not save the protected signer.'],
  inUse: ['STORAGE_FAILED', 'This signer is currently in use.'],
  notRemoved: ['STORAGE_FAILED', 'The signer could not be removed from this device.'],
  missing: ['NEEDS_REIMPORT', 'This signer must be imported again on this device.'],
  badBatch: ['SIGNING_FAILED', 'The setup signing request is invalid.'],
  notSigned: ['SIGNING_FAILED', 'The device could not sign this request.'],
  notUnlocked: ['KEY_ACCESS_FAILED', 'The protected signer could not be unlocked.'],
  noDeviceLock: [
    'DEVICE_SECURITY_UNAVAILABLE',
    'Set up a device passcode or biometric unlock before importing a signer.',
  ],
  cancelled: ['USER_CANCELLED', 'Signer approval was cancelled.'],
} as const;

type Failure = keyof typeof FAILURES;

export function vaultError(failure: Failure): DeviceSignerVaultError {
  const [code, message] = FAILURES[failure];
  return new DeviceSignerVaultError(code, message);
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
