/*
 * Keeps one secret in the platform keychain under a fixed item name, with an authentication prompt
 * passed along on both storing and reading. Failures of either kind surface as
 * BiometricNotAvailableError, while removal swallows its failure and resolves.
 */
import { keychain } from '@/platform/keychain';
import { BiometricNotAvailableError } from './credentialErrors';

const ITEM = 'wallet_mnemonic_key';

/** A key that opens only to the person's finger, face or device code. */
export async function storeBiometricKey(key: string): Promise<void> {
  const prompt = { title: 'Enable biometric unlock', subtitle: 'Authenticate to grant biometric access' };
  try {
    await keychain.set(ITEM, { account: ITEM, secret: key }, { prompt });
  } catch (error) {
    const reason = error instanceof Error ? error.message : '';
    throw new BiometricNotAvailableError(reason || 'Biometric authentication failed');
  }
}

export async function readBiometricKey(): Promise<string> {
  const prompt = { title: 'Unlock Wallet', subtitle: 'Authenticate to access your wallet' };
  // A rejected read becomes null and so joins the case of an empty item below: callers see one
  // error for both.
  const item = await keychain.get(ITEM, { prompt }).catch(() => null);
  if (!item?.secret) throw new BiometricNotAvailableError();
  return item.secret;
}

export async function removeBiometricKey(): Promise<void> {
  await keychain.remove(ITEM).catch(() => undefined);
}
