/*
 * Steers the score feed by hand on a sandbox whose clock stands still, so the passing of time
 * changes nothing between two looks. The feed's tick is kept and run on demand, and single updates
 * and batches end up in one list. The games are started before the subscription, which therefore
 * finds them running.
 */
import type { Json } from '../../api.ts';
import { createSandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';
import { allGames, isUpcoming } from '../../world/markets/scoreboard.ts';
import { endGame, scorePoints, startGame } from '../../world/markets/steerGames.ts';
import { scoreFeed } from './scoreFeed.ts';

test('only what changes is told, and an end need not be called one', () => {
  const sandbox = createSandbox(services, { now: () => Date.parse('2026-03-02T12:00:00Z') });
  const told: Json[] = [];
  let tick = () => {};
  const feed = scoreFeed(sandbox, {
    origin: '',
    // A batch brings its updates in a list, while a single update lies open in the message, so
    // taking off the type gives both the same shape.
    send: ({ type, updates, ...message }) => {
      if (type === 'SPORTS_SCORES_BATCH') told.push(...(updates as Json[]));
      if (type === 'SPORTS_SCORE_UPDATE') told.push(message);
    },
    onTick: (work) => {
      tick = work;
    },
    onClose: () => {},
  });
  const hear = () => {
    tick();
    // Emptying the list lets each look answer for its own news only.
    return told.splice(0);
  };
  const games = allGames(sandbox).filter(
    (game) => game.plan.scoring === 'points' && isUpcoming(game, sandbox.now()),
  );
  const [first] = games;
  const gameId = first?.plan.gameId ?? '';
  for (const { plan } of games) startGame(sandbox, plan.gameId);

  feed.SUBSCRIBE_SPORTS_SCORES?.({});
  expect(hear()).toEqual([]);
  scorePoints(sandbox, gameId, 'away', 1);
  expect(hear()).toMatchObject([{ gameId, status: 'live', score: { away: 1 } }]);
  // Another list of wishes is no reason to repeat anything, nor is a time without any.
  feed.SUBSCRIBE_SPORTS_SCORES?.({ gameIds: [gameId] });
  expect(hear()).toEqual([]);
  feed.UNSUBSCRIBE_SPORTS_SCORES?.({});
  // This point falls while nobody is subscribed, and subscribing anew counts it as seen.
  scorePoints(sandbox, gameId, 'away', 1);
  feed.SUBSCRIBE_SPORTS_SCORES?.({});
  expect(hear()).toEqual([]);

  for (const { plan } of games) endGame(sandbox, plan.gameId);
  const ends = hear();
  expect(ends.map(({ status }) => status)).toEqual(games.map(() => 'final'));
  const isCalledEnd = ends.map(({ period }) => /^(FT|Final)$/.test(String(period)));
  // Both kinds must occur, so a reader can rely on the status but not on the period's name.
  expect(new Set(isCalledEnd)).toEqual(new Set([true, false]));
  expect(hear()).toEqual([]);
});
