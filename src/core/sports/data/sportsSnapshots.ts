import { focusManager, type Query, type QueryKey } from '@tanstack/react-query';
import type * as v from 'valibot';
import { clamp } from '@/core/markets/numbers';
import { queryClient } from '@/core/query';
import { sportsDiscoveryCache } from '@/core/sdk/caches/readCaches';
import type { CachedFetchOptions } from '@/core/stores/persistedReadCache';
import { ageData, sportsSavedAt, stampSnapshot } from '../savedCopy';
import { SPORTS_LIST_POLL_MS } from './sportsQueryKeys';

/**
 * Sports queries show what the device kept of their last answer, and ask at once for a new one. Only the kept copy
 * carries its time, so that a screen can tell.
 */

/** How the cache says that an answer was no use while it holds a better one. */
export const CACHED_READ_REFRESH_UNAVAILABLE = 'CACHED_READ_REFRESH_UNAVAILABLE';

export function fetchSportsWithCache<Answer>(
  queryKey: QueryKey,
  fetcher: () => Promise<Answer>,
  usable?: CachedFetchOptions<Answer>['usable'],
): Promise<Answer> {
  ageHeld(queryKey);
  return sportsDiscoveryCache.fetch(queryKey, fetcher, {
    usable,
    toStored: (answer) => stampSnapshot(answer),
  });
}

/** A list that is looked at is never that old: it is at most five minutes old when somebody comes, and then polled. */
const OLD_AFTER_MS = SPORTS_LIST_POLL_MS + 6 * 60_000;

/** After a night in the background the screen still holds yesterday's games: until the answer is there, it says so. */
function ageHeld(queryKey: QueryKey): void {
  const query = queryClient.getQueryCache().find({ queryKey });
  if (!query?.state.data || sportsSavedAt(query.state.data) !== undefined) return;
  const { data, dataUpdatedAt } = query.state;
  if (Date.now() - dataUpdatedAt > OLD_AFTER_MS) query.setState({ data: ageData(data, dataUpdatedAt) });
}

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
