import { createSandbox, type Sandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';
import { readyPerson } from '../../testing/readyPerson.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { bookOf } from '../../world/markets/quotes.ts';
import { allEvents, bookChangedAt, isTrading } from '../../world/markets/world.ts';
import { holdLateAnswer, prepareTicket, submitTicket } from '../../world/venue/orderTickets.ts';

let sandbox: Sandbox;
let markets: WorldMarket[];
beforeEach(() => {
  sandbox = createSandbox(services);
  markets = allEvents(sandbox)
    .filter(({ platform, endsAt }) => platform === 'polymarket' && endsAt > sandbox.now() + 86_400_000)
    .flatMap((event) => event.markets)
    .filter((market) => isTrading(sandbox, market))
    .slice(0, 30);
});
afterEach(() => jest.useRealTimers());

async function pull(path: string, values: unknown): Promise<void> {
  const init = { method: 'POST', body: JSON.stringify(values) };
  expect((await sandbox.fetch(`http://localhost/sandbox${path}`, init)).status).toBe(200);
}

test('a book takes its shape for the named outcome, at any odds', async () => {
  for (const market of markets) {
    const shaped = async (shape: string) => {
      await pull('/markets/book', { market: market.slug, shape, outcome: 'second' });
      return bookOf(market, 1, sandbox.now());
    };
    const sidesOf = async (shape: string) =>
      Object.values(await shaped(shape)).map(({ length }) => length > 0);
    expect(await sidesOf('one-sided')).toEqual([true, false]);
    expect(await sidesOf('without-bids')).toEqual([false, true]);
    const { bids, asks } = await shaped('wide');
    expect((asks[0]?.price ?? 0) - (bids[0]?.price ?? 1)).toBeGreaterThan(0.3);
    await shaped('silent');
    expect(sandbox.now() - bookChangedAt(sandbox, market)).toBeGreaterThan(60_000);
    expect(await sidesOf('usual')).toEqual([true, true]);
  }
});

test('a late order has filled before its answer leaves, after the time that the app waits', async () => {
  await pull('/orders', { mishap: 'late' });
  const person = readyPerson(sandbox, 'ada@example.com');
  const market = markets.find((one) => (bookOf(one, 0, sandbox.now()).asks[0]?.price ?? 1) < 0.8);
  const body = { marketId: market?.conditionId, side: 0, usdcAmount: 2, price: 0.99, strategy: 'MARKET' };
  const ticket = prepareTicket(sandbox, person, person.id, body);
  expect(submitTicket(sandbox, person, ticket)).toMatchObject({ status: 'MATCHED' });
  jest.useFakeTimers();
  const answered = jest.fn();
  void holdLateAnswer(sandbox).then(answered);
  await jest.advanceTimersByTimeAsync(31_000);
  expect(answered).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1000);
  expect(answered).toHaveBeenCalled();
});
