import { useQuery } from '@tanstack/react-query';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { readSports } from './readSports';
import { CARDS, SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import { cacheFirst, fetchSportsWithCache, pollEvery } from './sportsSnapshots';
import { SportsGameList } from './sportsViews';

const SECOND_MS = 1000;

export function useLiveGames(enabled = true) {
  const queryKey = [...SPORTS_QUERY_KEYS.liveGames, CARDS] as const;
  return useQuery({
    queryKey,
    queryFn: ({ signal }) =>
      fetchSportsWithCache(queryKey, async () =>
        readSports(SportsGameList, await discoveryClient.getLiveGames({ ...CARDS, signal })),
      ),
    enabled,
    staleTime: 15 * SECOND_MS,
    gcTime: 60 * SECOND_MS,
    refetchInterval: pollEvery(30 * SECOND_MS),
    ...cacheFirst(queryKey, SportsGameList),
  });
}
