import type { SecureStorageAdapter } from '../secureStorage';

const UNLOCKED_UNTIL = 'wallet_unlocked_until';

/** Remembers for how long an unlocked seed wallet stays open, also across a restart. */
export class WalletQuickUnlockSessionManager {
  private readonly storage: SecureStorageAdapter;

  constructor(storage: SecureStorageAdapter) {
    this.storage = storage;
  }

  unlockFor(milliseconds: number): Promise<void> {
    return this.storage.storeSecureValue(UNLOCKED_UNTIL, String(Date.now() + milliseconds));
  }

  async isUnlocked(): Promise<boolean> {
    return Number(await this.storage.getSecureValue(UNLOCKED_UNTIL)) > Date.now();
  }

  lock(): Promise<void> {
    return this.storage.deleteItemAsync(UNLOCKED_UNTIL);
  }
}
