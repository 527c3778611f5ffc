/*
 * Asks for the live games every thirty seconds while the hook is enabled, showing the device's
 * copy first. The query options stand alone, without the polling or the initial copy, which the
 * hook adds.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { readSports } from './readSports';
import { CARDS, SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import { cacheFirst, fetchSportsWithCache, pollEvery } from './sportsSnapshots';
import { SportsGameList } from './sportsViews';

const SECOND_MS = 1000;
export const LIVE_GAMES_POLL_MS = 30 * SECOND_MS;

/**
 * Built once, so that the options and the hook share one cache entry.
 */
const queryKey = [...SPORTS_QUERY_KEYS.liveGames, CARDS] as const;

export const liveGamesQuery = queryOptions({
  queryKey,
  queryFn: ({ signal }) =>
    fetchSportsWithCache(queryKey, async () =>
      readSports(SportsGameList, await discoveryClient.getLiveGames({ ...CARDS, signal })),
    ),
  staleTime: 15 * SECOND_MS,
  gcTime: 60 * SECOND_MS,
});

export const useLiveGames = (enabled = true) =>
  useQuery({
    ...liveGamesQuery,
    enabled,
    refetchInterval: pollEvery(LIVE_GAMES_POLL_MS),
    ...cacheFirst(queryKey, SportsGameList),
  });
