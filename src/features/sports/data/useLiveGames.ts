import { useQuery } from '@tanstack/react-query';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { readGameList } from './readSports';
import { CARDS, SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import { cacheFirst, fetchSportsWithCache, pollEvery } from './sportsSnapshots';

const SECOND_MS = 1000;

export function useLiveGames(enabled = true) {
  const queryKey = [...SPORTS_QUERY_KEYS.liveGames, CARDS] as const;
  return useQuery({
    queryKey,
    queryFn: ({ signal }) =>
      fetchSportsWithCache(queryKey, async () =>
        readGameList(await discoveryClient.getLiveGames({ ...CARDS, signal })),
      ),
    enabled,
    staleTime: 15 * SECOND_MS,
    gcTime: 60 * SECOND_MS,
    refetchInterval: pollEvery(30 * SECOND_MS),
    ...cacheFirst(queryKey, readGameList),
  });
}
