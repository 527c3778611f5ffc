import { type Query, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { isOutOfTime } from '@/platform/timeLimit';

const ignore = () => undefined;

/**
 * Reads what is stale of these queries whenever somebody comes to look at them: a tab stays there when they leave it, and
 * nothing else asks anew. With `pollMs` they are also read again and again while they are looked at.
 */
export function useFreshReads(queryKeys: readonly QueryKey[], isActive: boolean, pollMs?: number): void {
  const cache = useQueryClient().getQueryCache();
  const isSeen = useIsAppActive() && isActive;
  const readStale = useEffectEvent((isBack: boolean) => {
    for (const queryKey of queryKeys) {
      for (const query of cache.findAll({ queryKey, type: 'active' })) readIfStale(query, isBack);
    }
  });
  useEffect(() => {
    if (!isSeen) return;
    readStale(true);
    if (pollMs === undefined) return;
    const timer = setInterval(() => readStale(false), pollMs);
    return () => clearInterval(timer);
  }, [isSeen, pollMs]);
}

function readIfStale(query: Query, isBack: boolean): void {
  // Timers tell observers that their data is stale, and a phone that has slept may not have run them yet.
  for (const observer of query.observers) observer.updateResult();
  if (!query.isStale()) return;
  const { fetchStatus, fetchMeta } = query.state;
  const isReading = fetchStatus !== 'idle';
  // The next page of a list brings nothing new of those before it, and yet makes them count as fresh. Whoever is reading
  // on waits for it all the same.
  const cancelRefetch = isBack && isReading && fetchMeta?.fetchMore !== undefined;
  query.fetch(undefined, { cancelRefetch }).catch((error) => {
    // It was asked before the phone slept, and its time has passed meanwhile.
    if (isReading && isOutOfTime(error) && query.isActive()) query.fetch().catch(ignore);
  });
}
