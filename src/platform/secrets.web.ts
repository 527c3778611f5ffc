import { openSecretsVault, type SecretsVault } from './browserVault';

export interface SecretOptions {
  /** Readable only while the device is unlocked, and never carried over to another device. */
  thisDeviceOnly?: boolean;
}

const memory = new Map<string, string>();
let opening: Promise<SecretsVault | undefined> | undefined;

/** The browser's keychain: encrypted with a key that scripts can use but never read. */
export const secrets = {
  async get(key: string, _options?: SecretOptions): Promise<string | null> {
    const vault = await openVault();
    return vault ? await vault.read(key) : (memory.get(key) ?? null);
  },
  async set(key: string, text: string, _options?: SecretOptions): Promise<void> {
    const vault = await openVault();
    if (vault) await vault.write(key, text);
    else memory.set(key, text);
  },
  async remove(key: string, _options?: SecretOptions): Promise<void> {
    const vault = await openVault();
    if (vault) await vault.remove(key);
    else memory.delete(key);
  },
};

function openVault(): Promise<SecretsVault | undefined> {
  opening ??= openSecretsVault().catch(() => {
    console.warn('This browser cannot keep secrets safely. They are forgotten when the page is left.');
    return undefined;
  });
  return opening;
}
