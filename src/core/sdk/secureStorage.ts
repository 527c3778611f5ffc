import { secrets } from '@/platform/secrets';

/** The device's secure storage as the SDK's seed wallet uses it. */
export interface SecureStorageAdapter {
  /** Readable only while the device is unlocked, and never leaving it. The options are not looked at. */
  storeSecureValue(key: string, value: string, options?: unknown): Promise<void>;
  getSecureValue(key: string, options?: unknown): Promise<string | null>;
  /** A failure is ignored. */
  removeSecureValue(key: string): Promise<void>;
  getItemAsync(key: string): Promise<string | null>;
  setItemAsync(key: string, value: string): Promise<void>;
  deleteItemAsync(key: string): Promise<void>;
}

export const secureStorage: SecureStorageAdapter = {
  storeSecureValue: (key, value) => secrets.set(key, value, { thisDeviceOnly: true }),
  getSecureValue: (key) => secrets.get(key),
  removeSecureValue: (key) => secrets.remove(key).catch(() => undefined),
  getItemAsync: (key) => secrets.get(key),
  setItemAsync: (key, value) => secrets.set(key, value),
  deleteItemAsync: (key) => secrets.remove(key),
};
