/*
 * Tests the planned games of several days and the way a running sandbox reports changes to them.
 * The first three tests work directly on generated events and need no sandbox. The last one starts
 * all services, changes a game through the levers and reads the result back through the public
 * routes.
 */
import { createSandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';
import { planGames, planSideBets } from '../../world/markets/catalogue/gameDays.ts';
import { DAY, type WorldEvent } from '../../world/markets/catalogue/worldModel.ts';
import { partAt, scoreAt } from '../../world/markets/games.ts';
import { chancesAt } from '../../world/markets/odds.ts';

/**
 * A fixed day, so the games under test do not depend on when the tests run.
 */
const SOME_DAY = 20_000 * DAY;

function gamesOf(days: number): WorldEvent[] {
  const dates = Array.from({ length: days }, (_, index) => SOME_DAY + index * DAY);
  return dates.flatMap((day) => [...planGames(day), ...planSideBets(day)]);
}

test('every bet on a game is priced from its score, and settled by it', () => {
  for (const event of gamesOf(5)) {
    // Takes the share of the game that has been played: 0 is the start, 1 the end, and -0.5 lies
    // half a game's length before the start.
    const at = (played: number) =>
      chancesAt(event, event.startsAt + played * (event.endsAt - event.startsAt));
    // At the end each chance must be exactly 0 or 1. The slug stands on both sides only so that a
    // failure shows which event broke the rule.
    expect([event.slug, at(1).filter((chance) => chance !== 0 && chance !== 1)]).toEqual([event.slug, []]);
    for (const chances of [at(-0.5), at(0.4), at(0.9)]) {
      expect(chances.every((chance) => chance >= 0 && chance <= 1)).toBe(true);
      // Of markets that exclude each other exactly one comes true.
      if (event.markets[0]?.negRisk) expect(chances.reduce((sum, chance) => sum + chance, 0)).toBeCloseTo(1);
    }
    if (event.odds.kind !== 'game' || !event.slug.endsWith('exact-score')) continue;
    const { home, away } = scoreAt(event.odds.game, 1);
    const winner = event.markets.find(({ index }) => at(1)[index] === 1);
    // Scores are listed up to three goals a side: 3-3 has its own market, while 4-0 falls under
    // "Any Other Score".
    expect(winner?.groupItemTitle).toBe(Math.max(home, away) > 3 ? 'Any Other Score' : `${home}-${away}`);
  }
});

test('a game that ends early keeps its first half', () => {
  for (const { odds } of gamesOf(3)) {
    if (odds.kind !== 'game' || odds.game.scoring !== 'points') continue;
    // Stopping after 70 percent of the game lies beyond the first half, so that part's score must
    // equal the one of the full game.
    expect(partAt({ ...odds.game, endedAfter: 0.7 }, 1, 1)).toEqual(partAt(odds.game, 1, 1));
  }
});

test('no two markets of a day share a name', () => {
  // Ids and slugs go into one list, so an id that equals another market's slug fails too.
  const names = gamesOf(1).flatMap(({ markets }) => markets.flatMap(({ id, slug }) => [id, slug]));
  expect(new Set(names).size).toBe(names.length);
});

test('a game tells when it is postponed, when a market closes and when nobody sells', async () => {
  const sandbox = createSandbox(services);
  const read = async (path: string) =>
    (await sandbox.fetch(new Request(`http://localhost/api${path}`))).json();
  // Levers are reached under /sandbox, apart from the /api routes that read uses.
  const pull = (path: string, body: object) =>
    sandbox.fetch(
      new Request(`http://localhost/sandbox${path}`, { method: 'POST', body: JSON.stringify(body) }),
    );
  const { games } = await read('/sports/upcoming');
  const { gameId, gameTime } = games[0];
  const { markets } = await read(`/sports/games/${gameId}`);
  // The list of upcoming games carries only some of a game's markets; its own page has more.
  expect(markets.length).toBeGreaterThan(games[0].markets.length);

  // Each lever touches something different: the first market closes, the second loses its sellers,
  // and the whole game moves by two days.
  await pull('/markets/close', { market: markets[0].conditionId });
  await pull('/markets/book', { market: markets[1].conditionId, shape: 'one-sided' });
  await pull('/games/postpone', { game: gameId, days: 2 });
  // The markets must come back in the same number and order, since toMatchObject compares arrays
  // entry by entry. From the third on, only the ids are compared.
  expect(await read(`/sports/games/${gameId}`)).toMatchObject({
    live: false,
    period: 'Postponed',
    gameTime: new Date(Date.parse(gameTime) + 2 * DAY).toISOString(),
    markets: [
      { closed: true, acceptingOrders: false },
      { closed: false, bestAsk: null, bestBid: expect.any(Number) },
      ...markets.slice(2).map(({ id }: { id: string }) => ({ id })),
    ],
  });
});
