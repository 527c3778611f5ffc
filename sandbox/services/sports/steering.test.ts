/*
 * Checks the sports routes from outside: a lever under /sandbox changes the world, and a read
 * under /api shows the effect. The tests share one sandbox and run in order, so what one leaves
 * behind, such as an ended game, is there for the next.
 */
import { createSandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';

const sandbox = createSandbox(services);
const read = async (path: string) => (await sandbox.fetch(new Request(`http://localhost/api${path}`))).json();
/**
 * Returns the status alone, which lets a test expect a refusal as easily as a success.
 */
const pull = async (path: string, body: object, method = 'POST') => {
  const request = new Request(`http://localhost/sandbox${path}`, { method, body: JSON.stringify(body) });
  return (await sandbox.fetch(request)).status;
};

test('a game begins, its score moves the odds, and it ends as it stands', async () => {
  const { upcoming } = await read('/sports/home');
  const { gameId } = upcoming.find(({ league }: { league: string }) => league === 'epl');
  const away = async () => {
    const { markets, ...game } = await read(`/sports/games/${gameId}`);
    return { ...game, price: markets[2].outcomePrices[0] };
  };
  // A game that has not begun takes no score, so the start has to come first.
  expect(await pull('/games/score', { game: gameId, side: 'away' })).toBe(404);
  expect(await pull('/games/start', { game: gameId })).toBe(200);
  // Read after the start but before the score, so that the later rise comes from the three points
  // and not from kick-off.
  const { price } = await away();
  await pull('/games/score', { game: gameId, side: 'away', points: 3 });
  const leading = await away();
  expect(leading).toMatchObject({ live: true, period: '1h', score: { home: 0, away: 3 } });
  expect(leading.price).toBeGreaterThan(price);
  await pull('/games/end', { game: gameId });
  expect(await away()).toMatchObject({ live: false, period: 'FT', score: { home: 0, away: 3 } });
});

test('the combo feed has games and other events, and can keep people waiting', async () => {
  const { items, total, cursor } = await read('/sports/combo-ready?sport=all&limit=12');
  const types = new Set(items.map(({ type }: { type: string }) => type));
  // The cursor equals the limit of 12, the position at which the next page begins.
  expect([[...types], total > items.length, cursor]).toEqual([['game', 'catalog-event'], true, '12']);
  await pull('/sports/combo-feed', { state: 'warming' });
  expect(await read('/sports/combo-ready?sport=all')).toMatchObject({
    status: 'warming',
    items: [],
    hasMore: false,
  });
});

test('lists have odd games on request, and the hub says that it has changed', async () => {
  const before = await read('/sports/home');
  for (const oddity of ['retired-league', 'repeated-fixture', 'broken-record'])
    await pull('/games/odd', { oddity });
  const { live, revision } = await read('/sports/home');
  // Each oddity adds one record to the live list. This needs at least one live game, because an
  // empty list gets no odd ones.
  expect([live.length - before.live.length, revision === before.revision]).toEqual([3, false]);
  const retired = live.find(({ league }: { league: string }) => league === 'fifwc');
  expect(await read(`/sports/games/${retired.gameId}`)).toMatchObject({
    league: 'fifwc',
    gameId: retired.gameId,
  });
  await pull('/games/odd', {}, 'DELETE');
  expect((await read('/sports/live')).count).toBe(before.live.length);
});
