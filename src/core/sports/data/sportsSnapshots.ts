import { focusManager, type Query, type QueryKey } from '@tanstack/react-query';
import type * as v from 'valibot';
import { clamp } from '@/core/markets/numbers';
import type { CachedFetchOptions } from '@/core/sdk/caches/persistedReadCache';
import { sportsDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { sportsSavedAt, stampSnapshot } from '../savedCopy';

/**
 * Sports queries show what the device kept of their last answer, and ask at once for a new one. Only the kept copy
 * carries its time, so that a screen can tell.
 */

/** How the cache says that an answer was no use while it holds a better one. */
export const REFRESH_UNAVAILABLE = 'CACHED_READ_REFRESH_UNAVAILABLE';

export const fetchSportsWithCache = <Answer>(
  queryKey: QueryKey,
  fetcher: () => Promise<Answer>,
  usable?: CachedFetchOptions<Answer>['usable'],
): Promise<Answer> =>
  sportsDiscoveryCache.fetch(queryKey, fetcher, { usable, toStored: (answer) => stampSnapshot(answer) });

/** A copy is asked for again however young it is: the scores in it have moved on. */
const refetchOnMount = ({ state }: Pick<Query, 'state'>) =>
  sportsSavedAt(state.data) === undefined ? true : 'always';

/** What was kept is read like an answer. */
export const cacheFirst = <Data>(queryKey: QueryKey, schema: v.GenericSchema<unknown, Data>) => ({
  ...sportsDiscoveryCache.initialData(queryKey, schema),
  refetchOnMount,
});

/** The same for a list in pages, of which the first is kept. */
export const firstPageFromCache = <Page>(queryKey: QueryKey, schema: v.GenericSchema<unknown, Page>) => ({
  ...sportsDiscoveryCache.firstPage(queryKey, null as string | null, schema),
  refetchOnMount,
});

/**
 * Asks again that long after the server's last answer. A plain period would begin anew with every live score that is
 * written into the list, and during a game never end.
 */
export const pollEvery =
  (periodMs: number) =>
  ({ state }: Pick<Query, 'state'>): number => {
    if (state.fetchStatus !== 'idle' || !focusManager.isFocused()) return periodMs;
    const passed = Date.now() - Math.max(state.dataUpdatedAt, state.errorUpdatedAt);
    return clamp(periodMs - passed, 1, periodMs);
  };
