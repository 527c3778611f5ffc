import { queryClient } from '@/core/query';
import { CARDS, SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import type { LeagueEntry } from './sportsViews';

/** What the hub says of a league, of which a game has only the key. Nothing before any hub has been read. */
export function findLeague(leagueId: string): LeagueEntry | undefined {
  const { home, discover } = SPORTS_QUERY_KEYS;
  return [home, [...discover, CARDS] as const]
    .flatMap((queryKey) => queryClient.getQueryData<{ leagues: LeagueEntry[] }>(queryKey)?.leagues ?? [])
    .find(({ id }) => id.toLowerCase() === leagueId.toLowerCase());
}
