/*
 * Keeps one price map per account scope and spaces out the writes. The first save for a scope
 * starts a timer, later saves only replace the map that waits, and the timer writes what is there
 * when it fires. Signing out and clearing both cancel the waiting writes.
 */
import { useAuthStore } from '@/core/auth/authStore';
import { onSignedOut } from '@/core/signOut';
import { formatAccountScope, type ScopedAccount } from './accountScope';
import { clearSnapshots, loadSnapshot, type StoredSnapshot, saveSnapshot } from './storedSnapshot';

/** The last full price map of each account, so that prices show at once on the next start. */
const PREFIX = '@nuvra/token-prices-v2';
const FRESH_FOR = 60000;
const WRITE_DELAY = 30000;

interface WaitingWrite {
  prices: unknown;
  timer: ReturnType<typeof setTimeout>;
}

const waitingWrites = new Map<string, WaitingWrite>();

export const createPriceCacheScope = (account: ScopedAccount): string => formatAccountScope(account);

export const priceCacheStorageKey = (scope: string): string => `${PREFIX}:${encodeURIComponent(scope)}`;

export const isPriceCacheFresh = (timestamp: number): boolean => Date.now() - timestamp <= FRESH_FOR;

/**
 * As a default argument this runs at each call, so a delayed write stays with the account that was
 * current when the save was made.
 */
function currentScope(): string {
  const { user } = useAuthStore.getState();
  return createPriceCacheScope({
    userId: user?.id,
    username: user?.userName,
    solanaAddress: user?.solWallet,
    evmAddress: user?.bnbWallet,
  });
}

export const loadPriceCache = (scope = currentScope()): Promise<StoredSnapshot | null> =>
  loadSnapshot(priceCacheStorageKey(scope));

/** Prices change all the time: at most one write in 30 seconds, with the newest map. */
export function savePriceCache(prices: unknown, scope = currentScope()): void {
  const waiting = waitingWrites.get(scope);
  if (waiting) {
    // The timer keeps running, so a steady stream of prices cannot put off the write.
    waiting.prices = prices;
    return;
  }
  const write: WaitingWrite = {
    prices,
    timer: setTimeout(() => {
      // Without this, later saves would only change an entry whose timer has already fired, and
      // would never be written.
      waitingWrites.delete(scope);
      void saveSnapshot(priceCacheStorageKey(scope), write.prices);
    }, WRITE_DELAY),
  };
  waitingWrites.set(scope, write);
}

function cancelWaitingWrites(): void {
  for (const { timer } of waitingWrites.values()) clearTimeout(timer);
  waitingWrites.clear();
}

onSignedOut('price cache', cancelWaitingWrites);

export async function clearPriceCache(): Promise<void> {
  // Comes before the removal, or a timer firing meanwhile could put a snapshot back.
  cancelWaitingWrites();
  await clearSnapshots(PREFIX);
}
