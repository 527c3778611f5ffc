/*
 * Reads a league in two forms, a summary of its games and a full answer, under keys with the same
 * beginning. The summary goes through the device cache and takes its limit from the total in the
 * answer already held. When that answer holds fewer games than its total, an effect fetches again,
 * and the same query function then asks for more. The full form skips the device cache.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';
import { readSports } from './readSports';
import { SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import { cacheFirst, fetchSportsWithCache } from './sportsSnapshots';
import { LeagueDetailPayload, toLeagueBoard } from './sportsViews';

const MINUTE_MS = 60_000;

/** Most leagues have fewer games than this. */
export const LEAGUE_SUMMARY_FIRST_LIMIT = 40;
export const LEAGUE_SUMMARY_MAX_LIMIT = 200;

/**
 * An unknown total gives 40, a total of 120 gives 120, and 350 is cut to 200.
 */
export const leagueSummaryLimit = (total?: number | null): number =>
  Math.min(LEAGUE_SUMMARY_MAX_LIMIT, Math.max(LEAGUE_SUMMARY_FIRST_LIMIT, total ?? 0));

/** A league with its games. How many there are is only known from the first answer: a large league is asked twice. */
export function useLeagueDetail(leagueId: string) {
  const queryKey = [
    ...SPORTS_QUERY_KEYS.leagueDetail(leagueId),
    { includeCombos: true, fields: 'summary' },
  ] as const;
  const query = useQuery({
    queryKey,
    queryFn({ client, signal }) {
      // Read at fetch time from the cached payload itself, not from the board that `select` makes
      // of it. With nothing held, the limit is 40.
      const limit = leagueSummaryLimit(client.getQueryData<LeagueDetailPayload>(queryKey)?.total);
      const options = { fields: 'summary', limit, includeCombos: true, signal } as const;
      return fetchSportsWithCache(queryKey, async () =>
        readSports(LeagueDetailPayload, await discoveryClient.getLeagueDetail(leagueId, options)),
      );
    },
    select: toLeagueBoard,
    enabled: leagueId !== '',
    staleTime: 2 * MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    ...cacheFirst(queryKey, LeagueDetailPayload),
  });

  const { data: board, error, isFetching, refetch } = query;
  const held = board?.games.length ?? 0;
  const total = board?.total ?? 0;
  const askedFor = useRef('');
  useEffect(() => {
    // The cap matters: with 200 games held of 350 no larger request is possible, so the list
    // counts as complete. An unknown total counts as 0.
    const isComplete = held >= Math.min(total, LEAGUE_SUMMARY_MAX_LIMIT);
    // Remembering league and total stops a loop, since records that can't be read are left out and
    // the held count may never reach the total. A new total or another league may ask again.
    const size = `${total} of ${leagueId}`;
    if (isComplete || isFetching || askedFor.current === size) return;
    askedFor.current = size;
    void refetch();
  }, [leagueId, held, total, isFetching, refetch]);
  return { ...query, data: isReadAccessRevoked(error) ? undefined : board };
}

/** A league with everything that can be traded on it. */
export const leagueMarketsQuery = (leagueId: string, enabled: boolean) =>
  queryOptions({
    queryKey: [...SPORTS_QUERY_KEYS.leagueDetail(leagueId), { includeCombos: true, fields: 'full' }],
    // "full" stands only in the key, where it keeps this answer apart from the summary; the
    // request names no fields.
    queryFn: async ({ signal }) =>
      readSports(
        LeagueDetailPayload,
        await discoveryClient.getLeagueDetail(leagueId, { includeCombos: true, signal }),
      ),
    enabled: enabled && leagueId !== '',
    staleTime: 2 * MINUTE_MS,
    gcTime: 5 * MINUTE_MS,
  });

export const useLeagueMarkets = (leagueId: string, enabled: boolean) =>
  useQuery(leagueMarketsQuery(leagueId, enabled));
