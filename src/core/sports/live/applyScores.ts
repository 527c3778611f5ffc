import { notifyManager } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { LiveUpdates } from '@/core/query/liveUpdates';
import { SPORTS_QUERY_KEYS } from '../data/sportsQueryKeys';
import type { SportsDiscoveryData } from '../data/sportsViews';
import { useSportsGameTurnStore } from './gameTurns';
import { patchScores } from './patchScores';
import {
  collectSportsGameIdentifiers,
  type FindScoreUpdate,
  indexScoreUpdates,
  mergeScoreUpdates,
  type SportsScoreUpdate,
} from './scoreUpdates';

/** Writes live scores into the sports data that screens hold, and into every answer that was asked for before them. */

const UNKNOWN_GAME_PERIOD_MS = 30_000;
let lastUnknownGameAt = 0;

const told = new LiveUpdates<SportsScoreUpdate>('live scores');

/** From here on, no answer takes back a score that was told after it had been asked for. */
export const keepToldScores = (): void =>
  // Of several updates for one game, the first counts.
  told.layOverAnswers(queryClient, 'sports', (data, updates, query) =>
    patchScores(data, query, indexScoreUpdates(updates.reverse())),
  );

const keyOf = ({ gameId, slug }: SportsScoreUpdate): string =>
  collectSportsGameIdentifiers(gameId, slug)[0] ?? '';

function rememberTurns(updates: ReadonlyMap<string, SportsScoreUpdate>): void {
  const turns = [...updates].filter(([key]) => key).map(([key, { turn }]) => [key, turn]);
  if (turns.length > 0) useSportsGameTurnStore.getState().batchSetTurns(Object.fromEntries(turns));
}

function hasUnknownGame(updates: readonly SportsScoreUpdate[], find: FindScoreUpdate): boolean {
  return queryClient
    .getQueriesData<SportsDiscoveryData>({ queryKey: SPORTS_QUERY_KEYS.discover })
    .some(([, discovery]) => {
      const found = new Set(discovery?.liveGames.map(find));
      return discovery && updates.some((update) => !found.has(update));
    });
}

/** Takes the updates of one frame, of which the last for each game counts. */
export function applyScoreUpdates(received: readonly SportsScoreUpdate[]): void {
  const latest = new Map(received.map((update) => [keyOf(update), update]));
  const updates = [...latest.values()];
  const find = indexScoreUpdates(updates);
  rememberTurns(latest);
  for (const [key, update] of latest) if (key) told.tell(key, update, mergeScoreUpdates);

  const isUnknownAmongThem = hasUnknownGame(updates, find);
  notifyManager.batch(() => {
    for (const query of queryClient.getQueryCache().findAll({ queryKey: ['sports'] })) {
      const { data } = query.state;
      const patched = data && patchScores(data, query, find);
      // Unlike `setQueryData`, this leaves it to the server's own answers to say how old the data is, and whether the
      // last request failed.
      if (patched !== data) query.setState({ data: patched });
    }
  });
  if (isUnknownAmongThem) askForUnknownGames();
}

/** A game has begun that no list has. Many begin at once: one request is enough for all. */
function askForUnknownGames(): void {
  const now = Date.now();
  if (now - lastUnknownGameAt <= UNKNOWN_GAME_PERIOD_MS) return;
  lastUnknownGameAt = now;
  const { discover, liveGames, startingSoonGames } = SPORTS_QUERY_KEYS;
  for (const queryKey of [discover, liveGames, startingSoonGames]) {
    void queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });
  }
}
