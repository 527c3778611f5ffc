import { useQuery, useQueryClient } from '@tanstack/react-query';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';
import { HubGame } from '../hubGame';
import { readSports } from './readSports';
import { SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import { cacheFirst, fetchSportsWithCache, pollEvery } from './sportsSnapshots';

const FRESH_MS = 30_000;
const KEPT_MS = 300_000;

function gameQuery(gameId: string) {
  const queryKey = [...SPORTS_QUERY_KEYS.game(gameId), { includeCombos: true }] as const;
  return {
    queryKey,
    fetchGame: (signal?: AbortSignal) =>
      fetchSportsWithCache(queryKey, async () =>
        readSports(HubGame, await discoveryClient.getSportsGame(gameId, { includeCombos: true, signal })),
      ),
  };
}

interface GameOptions {
  enabled?: boolean;
  staleTime?: number;
  /** How often the game is asked for anew, as long as the query is enabled. */
  pollMs?: number;
  /** False where somebody waits for the answer and can do without it. */
  retry?: false;
}

/** One game with all its markets; no data once the server refuses it, whatever was held before. */
export function useGame(
  gameId: string,
  { enabled = true, staleTime = FRESH_MS, pollMs, retry }: GameOptions = {},
) {
  const { queryKey, fetchGame } = gameQuery(gameId);
  const query = useQuery({
    queryKey,
    queryFn: ({ signal }) => fetchGame(signal),
    enabled: enabled && gameId !== '',
    staleTime,
    gcTime: KEPT_MS,
    refetchInterval: pollMs && pollEvery(pollMs),
    ...(retry === false && { retry }),
    ...cacheFirst(queryKey, HubGame),
  });
  return { ...query, data: isReadAccessRevoked(query.error) ? undefined : query.data };
}

/** Gives what a press on a card calls, so that the game is on its way before its screen opens. */
export function usePrefetchSportsGame(): (gameId: string) => void {
  const client = useQueryClient();
  return (gameId) => {
    if (!gameId) return;
    const { queryKey, fetchGame } = gameQuery(gameId);
    void client.prefetchQuery({
      queryKey,
      queryFn: () => fetchGame(),
      staleTime: FRESH_MS,
      gcTime: KEPT_MS,
    });
  };
}
