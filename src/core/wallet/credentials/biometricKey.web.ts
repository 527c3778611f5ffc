import { BiometricNotAvailableError } from './credentialErrors';

/** Browsers cannot ask for a finger or face before they hand out a key, so none is ever kept there. */
export async function storeBiometricKey(_key: string): Promise<void> {
  throw new BiometricNotAvailableError();
}

export async function readBiometricKey(): Promise<string> {
  throw new BiometricNotAvailableError();
}

export async function removeBiometricKey(): Promise<void> {}
