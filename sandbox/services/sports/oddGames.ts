import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { renewHome } from '../../world/markets/scoreboard.ts';
import type { HubGameRecord } from './hubGames.ts';

/** What the feed has now and then, listed on request beside the first game of every list. */
const ODDITIES = ['retired-league', 'repeated-fixture', 'broken-record'] as const;

const listed = defineState(() => new Set<(typeof ODDITIES)[number]>());

/** It is over, and stays among the leagues. */
export const RETIRED_LEAGUE = { id: 'fifwc', name: 'World Cup', sport: 'soccer' };

/** The id of the game that an odd one was made from. */
export const usualId = (gameId: string): string => gameId.replace(/^fifwc-|-again$/g, '');

/** The record under the id by which it was asked for. */
export function asNamed(game: HubGameRecord, gameId: string): HubGameRecord {
  if (gameId.startsWith('fifwc-')) return { ...game, gameId, slug: gameId, league: RETIRED_LEAGUE.id };
  return gameId.endsWith('-again') ? { ...game, gameId, slug: gameId } : game;
}

export function withOddGames(sandbox: Sandbox, games: HubGameRecord[]): HubGameRecord[] {
  const [game] = games;
  if (!game) return games;
  const odd = [...listed(sandbox)].map((oddity) => {
    if (oddity === 'retired-league') return asNamed(game, `fifwc-${game.gameId}`);
    if (oddity === 'repeated-fixture') return asNamed(game, `${game.gameId}-again`);
    // The sides are not known yet.
    return { ...game, gameId: 'broken', slug: 'broken', homeTeam: null, awayTeam: null, markets: null };
  });
  return [...games, ...(odd as HubGameRecord[])];
}

export function oddGamesLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/games/odd',
    name: 'List an odd game',
    about:
      'Adds to every list of games one of a retired league, a fixture that is listed already, or a broken record.',
    fields: { oddity: field.oneOf('Game', ODDITIES) },
    run({ oddity }) {
      listed(sandbox).add(oddity);
      renewHome(sandbox);
      return { message: `Lists have a game more: ${oddity}.` };
    },
  });
  addLever(sandbox, {
    path: '/games/odd',
    method: 'DELETE',
    name: 'List usual games only',
    about: 'Takes the odd games out of the lists.',
    fields: {},
    run() {
      listed(sandbox).clear();
      renewHome(sandbox);
      return { message: 'Lists have the usual games.' };
    },
  });
}
