import type { Sandbox } from '../sandbox/sandbox.ts';
import type { WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { allGames, isUpcoming, type WorldGame } from '../sandbox/world/markets/scoreboard.ts';
import { startGame } from '../sandbox/world/markets/steerGames.ts';

/** Lets a game of this sport begin, with all that there is to bet on, so that it is on for the whole test. */
export function begin(
  sandbox: Sandbox,
  sportId: string,
  isWanted: (game: WorldGame) => boolean = () => true,
): WorldGame {
  const game = allGames(sandbox).find(
    (one) =>
      one.league.sport === sportId && !one.league.isSmall && isUpcoming(one, sandbox.now()) && isWanted(one),
  );
  if (!game) throw new Error(`No game of ${sportId} is to come`);
  startGame(sandbox, game.plan.gameId);
  return game;
}

/** The market of a game whose question has these words. */
export function marketOf({ events, plan }: WorldGame, words: string): WorldMarket {
  const market = events.flatMap((event) => event.markets).find(({ question }) => question.includes(words));
  if (!market) throw new Error(`"${words}" is no question about ${plan.home} against ${plan.away}`);
  return market;
}
