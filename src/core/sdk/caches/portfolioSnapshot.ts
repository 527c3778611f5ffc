/*
 * Turns an account into a scope, the scope into a storage key, and keeps one portfolio snapshot
 * under that key. Loading does not withhold an old snapshot but marks it as stale, so the caller
 * decides what to do with it.
 */
import { formatAccountScope, type ScopedAccount } from './accountScope';
import { clearSnapshots, loadSnapshot, type StoredSnapshot, saveSnapshot } from './storedSnapshot';

/** The last portfolio answer of each account, so that a portfolio shows at once on the next start. */
const PREFIX = '@nuvra/portfolio-cache';
const USABLE_FOR = 600000;

export const createPortfolioCacheScope = (account: ScopedAccount): string => formatAccountScope(account);

/**
 * Encoding turns the scope's own ":" and "|" into "%3A" and "%7C". `clearPortfolioCache` finds the
 * keys by their common prefix.
 */
export const portfolioCacheStorageKey = (scope: string): string =>
  `${PREFIX}:v2:${encodeURIComponent(scope)}`;

export const shouldUseCachedPortfolio = (timestamp: number): boolean => Date.now() - timestamp <= USABLE_FOR;

export async function loadPortfolioCache(
  scope: string,
): Promise<(StoredSnapshot & { isStale: boolean }) | null> {
  const snapshot = await loadSnapshot(portfolioCacheStorageKey(scope));
  // A null snapshot passes through as null, without a staleness mark.
  return snapshot && { ...snapshot, isStale: !shouldUseCachedPortfolio(snapshot.timestamp) };
}

export const savePortfolioCache = (scope: string, portfolio: unknown): Promise<void> =>
  saveSnapshot(portfolioCacheStorageKey(scope), portfolio);

export const clearPortfolioCache = (): Promise<void> => clearSnapshots(PREFIX);
