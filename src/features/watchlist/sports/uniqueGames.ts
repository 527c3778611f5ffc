import type { HubGame } from '@/core/sports/hubGame';
import { sportsSavedAt } from '@/core/sports/savedCopy';
import type { GameLists } from './watchedSports';

/** One record for each game, in the order in which the games first appear. */
export function getUniqueGames({
  discovery = {},
  upcomingGames = [],
}: {
  discovery?: GameLists;
  upcomingGames?: readonly HubGame[];
}): HubGame[] {
  const games = new Map<string, HubGame>();
  const lists = [discovery.liveGames, discovery.competitiveGames, discovery.upcomingGames, upcomingGames];
  for (const game of lists.flatMap((list) => list ?? [])) {
    const known = games.get(String(game.gameId));
    if (!known || isBetter(game, known)) games.set(String(game.gameId), game);
  }
  return [...games.values()];
}

/** What has just arrived outranks the device's copy, and a game that is being played one that was to come. */
function isBetter(game: HubGame, known: HubGame): boolean {
  const [savedAt, knownSavedAt] = [sportsSavedAt(game), sportsSavedAt(known)];
  if (savedAt === undefined) return knownSavedAt !== undefined || game.live || !known.live;
  return knownSavedAt !== undefined && savedAt >= knownSavedAt;
}
