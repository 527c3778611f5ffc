import type { QueryKey } from '@tanstack/react-query';
import {
  type CachedFetchOptions,
  createPersistedReadCache,
  type PersistedReadCache,
} from '@/core/stores/persistedReadCache';
import { build } from '@/platform/build';
import { fastStore, onStoreFull } from '@/platform/storage';

const HOUR = 3600000;

export const marketDiscoveryCache = createPersistedReadCache({
  storageKey: 'discovery.markets.v2',
  maxAge: 6 * HOUR,
});

export const marketExploreCache = createPersistedReadCache({
  storageKey: 'discovery.marketExplore.v1',
  maxAge: 6 * HOUR,
  maxEntries: 2,
});

export const socialDiscoveryCache = createPersistedReadCache({
  storageKey: 'discovery.social.v1',
  maxAge: 24 * HOUR,
});

export const sportsDiscoveryCache = createPersistedReadCache({
  storageKey: 'discovery.sports.v2',
  maxAge: 6 * HOUR,
});

export const upOrDownCache = createPersistedReadCache({
  storageKey: 'discovery.upOrDown.v1',
  maxAge: 2 * HOUR,
  maxEntries: 8,
});

/** Activity history, by account scope. */
export const historyCache = createPersistedReadCache({
  storageKey: 'portfolio.history.v1',
  maxAge: 24 * HOUR,
  maxEntries: 8,
});

const MARKET_FEED_PREFIX = 'discovery.marketFeed.';
const marketFeedCaches = new Map<string, PersistedReadCache>();

/** The cache of one market feed, made on first use. */
export function marketFeedCacheFor(feedId: string): PersistedReadCache {
  let cache = marketFeedCaches.get(feedId);
  if (!cache) {
    cache = createPersistedReadCache({
      storageKey: `${MARKET_FEED_PREFIX}${feedId}.v2`,
      maxAge: 6 * HOUR,
      maxEntries: 1,
      maxLength: 3000000,
    });
    marketFeedCaches.set(feedId, cache);
  }
  return cache;
}

/** Forgets everything that was read for one person, apart from leaderboards. */
export function clearDiscoveryCache(): void {
  marketDiscoveryCache.clear();
  marketExploreCache.clear();
  for (const cache of marketFeedCaches.values()) cache.clear();
  clearUnopenedFeeds();
  socialDiscoveryCache.clear();
  sportsDiscoveryCache.clear();
  upOrDownCache.clear();
  historyCache.clear();
}

/** Feeds that were kept by an earlier run and not opened in this one. */
function clearUnopenedFeeds(): void {
  try {
    for (const key of fastStore.keys()) if (key.startsWith(MARKET_FEED_PREFIX)) fastStore.remove(key);
  } catch {
    // As with every cache, a failing store changes nothing for the caller.
  }
}

const leaderboardCache = createPersistedReadCache({
  storageKey: 'social.leaderboards.v1',
  maxAge: 24 * HOUR,
  unavailableError: 'LEADERBOARD_REFRESH_UNAVAILABLE',
});

export const readLeaderboardCache = leaderboardCache.read;
export const clearLeaderboardCache = leaderboardCache.clear;

export function fetchLeaderboardWithCache<Answer>(
  queryKey: QueryKey,
  fetcher: () => Promise<Answer>,
  usable: CachedFetchOptions<Answer>['usable'] = () => true,
): Promise<Answer> {
  return leaderboardCache.fetch(queryKey, fetcher, { usable });
}

/** Forgets every answer that can be read again. */
export function clearReads(): void {
  clearLeaderboardCache();
  clearDiscoveryCache();
}

/** What people have chosen, signed or started cannot be read again: when storage is full, these caches go first. */
export function dropReadsWhenStoreIsFull(): void {
  onStoreFull(() => {
    const before = fastStore.keys().length;
    clearReads();
    return fastStore.keys().length < before;
  });
}

const KEPT_BY_KEY = 'nuvra_reads_kept_by';

/** Another build may have kept less of an answer than this one draws: it would show as unknown until it is read again. */
export function dropReadsOfOtherBuilds(): void {
  const thisBuild = `${build.version} ${build.androidVersionCode ?? ''} ${build.codeId ?? ''}`;
  try {
    if (fastStore.getString(KEPT_BY_KEY) === thisBuild) return;
    clearReads();
    fastStore.set(KEPT_BY_KEY, thisBuild);
  } catch {
    // A store that fails has nothing to show either.
  }
}
dropReadsOfOtherBuilds();
