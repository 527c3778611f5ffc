import { secrets } from '@/platform/secrets';
import { BiometricNotAvailableError } from './credentialErrors';

const ITEM = 'wallet_mnemonic_key';

/** A key that opens only to the person's finger, face or device code. */
export async function storeBiometricKey(key: string): Promise<void> {
  try {
    await secrets.set(ITEM, key, {
      requireAuthentication: true,
      authenticationPrompt: 'Enable biometric unlock',
    });
  } catch (error) {
    const reason = error instanceof Error ? error.message : '';
    throw new BiometricNotAvailableError(reason || 'Biometric authentication failed');
  }
}

export async function readBiometricKey(): Promise<string> {
  const options = { requireAuthentication: true, authenticationPrompt: 'Unlock Wallet' };
  const key = await secrets.get(ITEM, options).catch(() => null);
  if (!key) throw new BiometricNotAvailableError();
  return key;
}

export async function removeBiometricKey(): Promise<void> {
  await secrets.remove(ITEM).catch(() => undefined);
}
