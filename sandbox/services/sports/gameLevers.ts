/*
 * Registers levers that start, score, end and postpone games in a sandbox. Each one pairs a field,
 * which offers the games that fit the action, with a run function that looks the chosen game up
 * again and passes its id to the function that changes the world. Both go through choose, which
 * reads the current games and clock on every call, so offers and checks follow earlier changes.
 */
import { notFound, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { allGames, isLive, isUpcoming, type WorldGame } from '../../world/markets/scoreboard.ts';
import { endGame, scorePoints, startGame } from '../../world/markets/steerGames.ts';
import { postponeGame } from '../../world/markets/world.ts';

/** Games that begin, score, end or wait when somebody wants it. */
export function gameLevers(sandbox: Sandbox): void {
  // Says whether a game fits an action at the given moment.
  type Choice = (game: WorldGame, now: number) => boolean;
  const choose = (isChosen: Choice) => allGames(sandbox).filter((game) => isChosen(game, sandbox.now()));
  // Covers games to come as well as running ones, since both can be postponed.
  const isOpen: Choice = ({ endsAt }, now) => now < endsAt;
  const titleOf = ({ plan }: WorldGame) => `${plan.home} vs. ${plan.away}`;

  /** A test may also name it by its slug. */
  const gameField = (isChosen: Choice) =>
    field.text('Game', {
      // A function and not a fixed list, because which games fit changes with time and with the
      // other levers.
      options: () =>
        choose(isChosen).map((game) => ({
          value: game.plan.gameId,
          label: titleOf(game),
          group: game.league.name,
        })),
    });
  // Repeats the choice when the lever is pulled: a game that was on offer may have begun or ended
  // since, and a name can also come from outside the list. Such a game counts as not found.
  function needGame(name: string, isChosen: Choice): WorldGame {
    const found = choose(isChosen).find(({ plan, slug }) => plan.gameId === name || slug === name);
    if (!found) throw notFound('This game');
    return found;
  }

  addLever(sandbox, {
    path: '/games/start',
    name: 'Start a game',
    about: 'A game that is still to come begins now.',
    fields: { game: gameField(isUpcoming) },
    run(values) {
      const game = needGame(values.game, isUpcoming);
      // The id is passed on and not values.game, which may hold a slug.
      startGame(sandbox, game.plan.gameId);
      return { message: `${titleOf(game)} has begun.` };
    },
  });

  addLever(sandbox, {
    path: '/games/score',
    name: 'Score',
    about: 'A side of a running game makes points. The odds follow.',
    fields: {
      game: gameField((game, now) => isLive(game, now) && game.plan.scoring === 'points'),
      side: field.oneOf('Side', ['home', 'away']),
      points: field.optional(field.number('Points', { example: '1' })),
    },
    run({ side, points = 1, ...values }) {
      // Looks among all running games, although the field offers only those with points. A match
      // in sets or maps that is named directly thus gets the refusal below, which gives the
      // reason, and not a plain "not found".
      const game = needGame(values.game, isLive);
      if (game.plan.scoring !== 'points') {
        throw new Refusal(409, 'NO_POINTS', 'This game is played in sets or maps, which nobody can give.');
      }
      scorePoints(sandbox, game.plan.gameId, side, points);
      // The side, home or away, is also the key of that team's name in the plan.
      return { message: `${game.plan[side]} scored.` };
    },
  });

  addLever(sandbox, {
    path: '/games/end',
    name: 'End a game',
    about: 'A running game is over now. Points stay as they are; a match in sets or maps gets its winner.',
    fields: { game: gameField(isLive) },
    run(values) {
      // Only a running game can be ended; one still to come has to be started first.
      const game = needGame(values.game, isLive);
      endGame(sandbox, game.plan.gameId);
      return { message: `${titleOf(game)} is over.` };
    },
  });

  addLever(sandbox, {
    path: '/games/postpone',
    name: 'Postpone a game',
    about: 'Calls a game off and moves it, with all its markets, to a later day.',
    fields: { game: gameField(isOpen), days: field.optional(field.number('Days', { example: '1' })) },
    // Without a number of days the game moves by one.
    run({ days = 1, ...values }) {
      const game = needGame(values.game, isOpen);
      postponeGame(sandbox, game.plan.gameId, days);
      return { message: `${titleOf(game)} is postponed.` };
    },
  });
}
