import type { Query } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { SPORTS_QUERY_KEYS } from '../data/sportsQueryKeys';
import type { SportsHomePayload } from '../data/sportsViews';
import { isIntelligence } from './patchScores';

/** What shows scores and is asked for too seldom to make up for one that was missed. */
const WITH_SCORES = new Set<unknown>('live upcoming game home league discover page combo-ready'.split(' '));

const YOUNG_MS = 10_000;

/** Scores were told, and then for a while not: what is held from before may have missed something, however young. */
let hasLapsed = false;

export function rememberLapse(): void {
  hasLapsed = true;
}

const isYoung = ({ state }: Query): boolean => Date.now() - state.dataUpdatedAt <= YOUNG_MS;

/** A home with a game that is on is asked for as a whole: its revision does not tell of scores. */
function forgetHomeRevision(isMissed: (query: Query) => boolean): void {
  const query = queryClient.getQueryCache().find({ queryKey: SPORTS_QUERY_KEYS.home });
  const home = query?.state.data as SportsHomePayload | undefined;
  if (!query || !home?.revision || home.live.length === 0 || !isMissed(query)) return;
  query.setState({ data: { ...home, revision: undefined } });
}

/**
 * Only changes are told: whoever was not listening when a game ended would see it as live for ever. So what is held of
 * the games that are followed from now on (without ids all of them) is asked for anew. At the first connection that is
 * next to nothing: the screen has just read it.
 */
export function refetchMissed(gameIds: readonly string[] = []): void {
  const isMissed = (query: Query): boolean => {
    const [, list, id] = query.queryKey;
    if (gameIds.length === 0) return hasLapsed || !isYoung(query);
    if (list === 'game') return gameIds.includes(String(id));
    // Cards follow their games one by one while a page is scrolled: one answer does for all of them.
    return list === 'discover' && !isYoung(query);
  };
  if (gameIds.length === 0) forgetHomeRevision(isMissed);
  void queryClient.invalidateQueries(
    {
      predicate: (query) => {
        const [family, list] = query.queryKey;
        return family === 'sports' && WITH_SCORES.has(list) && !isIntelligence(query) && isMissed(query);
      },
    },
    { cancelRefetch: false },
  );
}
