import { useQuery } from '@tanstack/react-query';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { useFreshReads } from '@/core/query/useFreshReads';
import { sportsSavedAt, stripSnapshotStamps } from '../savedCopy';
import { readSports } from './readSports';
import { CARDS, SPORTS_LIST_POLL_MS, SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import { cacheFirst, fetchSportsWithCache, pollEvery } from './sportsSnapshots';
import { SportsDiscoveryData, SportsGameList, SportsHierarchy, SportsHomePayload } from './sportsViews';

/** All reads of sports data but that of a single game's page stand here together, so that screens find them in one place. */
export { useComboReadySports } from './useComboReadySports';
export { useGame } from './useGame';
export { useLeagueDetail, useLeagueMarkets } from './useLeague';
export { useLiveGames } from './useLiveGames';
export { useSportsPage } from './useSportsPage';
export { useSportsSearch } from './useSportsSearch';
export { SPORTS_QUERY_KEYS };

const MINUTE_MS = 60_000;
const HOUR_MS = 3_600_000;

/** The scores in a kept copy have moved on, which its revision does not tell. */
const isOutdated = (home: SportsHomePayload): boolean =>
  home.live.length > 0 && sportsSavedAt(home) !== undefined;

/** The hub in one answer. Asked with the revision that is held, the server sends an unchanged hub no second time. */
export function useSportsHome(enabled = true) {
  const queryKey = SPORTS_QUERY_KEYS.home;
  const query = useQuery({
    queryKey,
    queryFn({ client }) {
      const held = () => client.getQueryData<SportsHomePayload>(queryKey);
      async function ask(): Promise<SportsHomePayload> {
        const before = held();
        const revision = before && !isOutdated(before) ? before.revision : undefined;
        const answer = await discoveryClient.getSportsHome({ revision });
        if (answer.status === 'fresh') return readSports(SportsHomePayload, answer.body);
        // As it stands now: scores may have come in while the server was asked.
        const home = held();
        if (!home) throw new Error('Sports home reported unchanged without a cached copy');
        // Or turned out to be missing, for which its revision was forgotten.
        return revision && !home.revision ? ask() : stripSnapshotStamps(home);
      }
      return fetchSportsWithCache(queryKey, ask);
    },
    enabled,
    staleTime: 2 * MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    refetchInterval: pollEvery(SPORTS_LIST_POLL_MS),
    ...cacheFirst(queryKey, SportsHomePayload),
  });
  useFreshReads([queryKey], enabled);
  return query;
}

export function useSportsDiscovery(refresh = false, enabled = true, poll = true) {
  const queryKey = [...SPORTS_QUERY_KEYS.discover, CARDS] as const;
  const query = useQuery({
    queryKey,
    queryFn: () =>
      fetchSportsWithCache(queryKey, async () =>
        readSports(
          SportsDiscoveryData,
          await discoveryClient.getSportsDiscovery({ ...CARDS, refresh: refresh || undefined }),
        ),
      ),
    enabled,
    staleTime: 2 * MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    refetchInterval: poll && pollEvery(SPORTS_LIST_POLL_MS),
    ...cacheFirst(queryKey, SportsDiscoveryData),
  });
  useFreshReads([queryKey], enabled);
  return query;
}

/** Every sport with its leagues. */
export function useHierarchy(refresh = false) {
  const queryKey = SPORTS_QUERY_KEYS.hierarchy;
  return useQuery({
    queryKey,
    queryFn: () =>
      fetchSportsWithCache(queryKey, async () =>
        readSports(
          SportsHierarchy,
          await discoveryClient.getSportsHierarchy({ refresh: refresh || undefined }),
        ),
      ),
    staleTime: 4 * HOUR_MS,
    gcTime: 8 * HOUR_MS,
    ...cacheFirst(queryKey, SportsHierarchy),
  });
}

export function useUpcomingGames(enabled = true) {
  const queryKey = [...SPORTS_QUERY_KEYS.upcomingGames, CARDS] as const;
  const query = useQuery({
    queryKey,
    queryFn: () =>
      fetchSportsWithCache(queryKey, async () =>
        readSports(SportsGameList, await discoveryClient.getUpcomingGames(CARDS)),
      ),
    enabled,
    staleTime: 2 * MINUTE_MS,
    gcTime: 5 * MINUTE_MS,
    ...cacheFirst(queryKey, SportsGameList),
  });
  useFreshReads([queryKey], enabled, SPORTS_LIST_POLL_MS);
  return query;
}
