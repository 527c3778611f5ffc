import { createSandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';
import { readyPerson } from '../../testing/readyPerson.ts';
import { allEvents, isTrading, quoteOf, settleMarket } from '../markets/world.ts';
import { credit, predictionCash } from '../money/holdings.ts';
import { orderRecord } from './orderTickets.ts';
import { placeOrder, positionsOf, venueAccountOf, venueCashOf } from './venueAccount.ts';

test('orders that rest are filled at their own price once the market has passed it, and only then', () => {
  let now = Date.now();
  const sandbox = createSandbox(services, { now: () => now });
  const { id } = readyPerson(sandbox, 'ada@example.com');
  credit(sandbox, id, predictionCash(), 10_000_000_000n);
  const before = venueCashOf(sandbox, id).total;
  const markets = allEvents(sandbox)
    .filter(({ platform, endsAt }) => platform === 'polymarket' && endsAt > now + 9 * 86_400_000)
    .flatMap((event) => event.markets)
    .filter((market) => isTrading(sandbox, market) && Math.abs(quoteOf(sandbox, market).price - 0.5) < 0.3)
    .slice(0, 20);
  const orders = markets.flatMap(({ tokenIds }, index) => {
    const market = markets[index];
    const { bid, ask } = market ? quoteOf(sandbox, market) : { bid: null, ask: null };
    const buy = (outcome: 0 | 1, price: number) =>
      placeOrder(sandbox, id, { tokenId: tokenIds[outcome], side: 'BUY', price, shares: 10 }, true);
    return [buy(0, bid ?? 0), buy(1, Number((1 - (ask ?? 0)).toFixed(4))), buy(0, 0.01)];
  });
  expect(orders.filter(({ filled }) => filled > 0)).toEqual([]);

  for (let hours = 0; hours < 48; hours++) {
    now += 3_600_000;
    sandbox.tick();
  }
  const filled = orders.filter(({ status }) => status === 'MATCHED');
  for (const outcome of [0, 1] as const) {
    expect(filled.some(({ tokenId }) => markets.some((one) => one.tokenIds[outcome] === tokenId))).toBe(true);
  }
  expect(filled.filter(({ price }) => price === 0.01)).toEqual([]);
  const { fills } = venueAccountOf(sandbox, id);
  for (const { order, price } of fills) expect(price).toBe(order?.price);
  const paid = fills.reduce((sum, { shares, price }) => sum + shares * price, 0);
  expect(Number(before - venueCashOf(sandbox, id).total) / 1e6).toBeCloseTo(paid, 4);
  expect(positionsOf(sandbox, id).reduce((sum, { shares }) => sum + shares, 0)).toBeGreaterThan(0);
});

test('an order that rests ends with its market, and holds no more cash back', () => {
  let now = Date.now();
  const sandbox = createSandbox(services, { now: () => now });
  const { id } = readyPerson(sandbox, 'ada@example.com');
  credit(sandbox, id, predictionCash(), 100_000_000n);
  const market = allEvents(sandbox)
    .filter(({ platform }) => platform === 'polymarket')
    .flatMap((event) => event.markets)
    .find((one) => isTrading(sandbox, one) && quoteOf(sandbox, one).price > 0.3);
  if (!market) throw new Error('Nothing trades');
  const bid = { tokenId: market.tokenIds[0], side: 'BUY', price: 0.01, shares: 100 } as const;
  const order = placeOrder(sandbox, id, bid, true);
  expect(venueCashOf(sandbox, id).inOrders).toBe(1_000_000n);
  settleMarket(sandbox, market, 0);
  now += 2000;
  sandbox.tick();
  expect(String(orderRecord(sandbox, order).status)).toMatch(/CANCELED_MARKET_RESOLVED$/);
  expect(venueCashOf(sandbox, id).inOrders).toBe(0n);
});
