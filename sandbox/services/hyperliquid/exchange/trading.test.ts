/*
 * Runs the exchange client and the backend's HTTP routes against one sandbox, and checks that both
 * tell the same story about orders, money and prices. Before each test the clock is frozen and a
 * new sandbox and trader are set up; time then moves only when a test assigns `now`. Tests usually
 * arrange an account or a market, send orders through `place`, and read the result from the
 * exchange, the backend or the trader's own view. The expected sums start from the 40 dollars of
 * spot money that a trader has unless `arrangeAccount` says otherwise.
 */
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox.ts';
import type {
  Hip4HistoryDto,
  Hip4OrderbookDto,
} from '../../../../src/core/predictions/discovery/hip4Contract.ts';
import { type ExchangeTrader, exchangeTrader, limitOrder } from '../../../testing/exchangeTrader.ts';
import { BUILDER } from '../../../world/hyperliquid/accounts.ts';
import { text, units, valueAt } from '../../../world/hyperliquid/amounts.ts';
import { arrangeAccount, tradingOutcome, viewAccount } from '../../../world/hyperliquid/arrange.ts';
import { haltOutcome } from '../../../world/hyperliquid/halts.ts';
import { HOUR, MINUTE } from '../../../world/markets/catalogue/worldModel.ts';
import { findMarket, settleMarket } from '../../../world/markets/world.ts';

const START = Date.UTC(2026, 2, 4, 9);
/**
 * An outcome side is numbered 100,000,000 + 10 × outcome + side, so this is side 0 of outcome 301.
 * The same digits name its coin `#3010` and its token `+3010`; side 1 ends in 3011.
 */
const YES = 100_003_010;
const CLOID = `0x${'ab'.repeat(16)}` as const;

/**
 * The mocked `Date.now` reads this variable at every call, so assigning to it moves the clock for
 * the whole sandbox.
 */
let now: number;
let sandbox: ConnectedSandbox;
let trader: ExchangeTrader;
// The clock is mocked before the sandbox connects, so anything read from `Date.now` during the
// setup is already `START`.
beforeEach(() => {
  now = START;
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  sandbox = connectSandbox();
  trader = exchangeTrader(sandbox);
});
afterEach(() => {
  jest.restoreAllMocks();
  return sandbox.disconnect();
});

type Order = Parameters<ExchangeTrader['agent']['order']>[0]['orders'][number];
/**
 * Sends a single order and returns its only status. A refused order makes the client throw, which
 * is why refusals are tested with `rejects`.
 */
const place = async (order: Order) =>
  (await trader.agent.order({ orders: [order] })).response.data.statuses[0];

/**
 * Picks the second pocket, whose available and reserved dollars follow the account's trading
 * money: 40 dollars with 30 held read as 10 and 30.
 */
async function cashPocket() {
  const { pockets } = await trader.backend<{ pockets: unknown[] }>('/v1/predictions/cash');
  return pockets[1];
}

// Each order should break just the rule it names. With 40 dollars, 4001 × 0.01 = 40.01 is a cent
// too much, while 1000 × 0.001 is exactly a dollar and so gets past the minimum to fail on
// matching. The two shares with a limit of 0.9 show that the minimum looks at the present price
// and not only at the limit, where they would be worth 1.80. The sale is worth a cent, yet the
// missing shares are the reason given.
test.each<[string, Order, RegExp]>([
  ['a price with six figures', limitOrder(YES, 'buy', '20', '0.123456'), /invalid price/],
  ['a price of 1', limitOrder(YES, 'buy', '20', '1'), /invalid price/],
  ['too fine a price on a perp', limitOrder(0, 'buy', '0.1', '100.25'), /invalid price/],
  ['a part of a share', limitOrder(YES, 'buy', '20.5', '0.1'), /invalid size/],
  ['a buy under a dollar', limitOrder(YES, 'buy', '1', '0.99'), /minimum value of \$1\./],
  // Each of these shares costs a few cents now.
  ['one that is a dollar at its limit', limitOrder(100_002_330, 'buy', '2', '0.9'), /minimum value of \$1\./],
  ['more than the money pays for', limitOrder(YES, 'buy', '4001', '0.01'), /Insufficient spot/],
  ['a sale of shares not held', limitOrder(YES, 'sell', '1', '0.01', 'Ioc'), /Insufficient spot/],
  ['a perp without margin', limitOrder(0, 'buy', '0.001', '900000', 'Ioc'), /Insufficient margin/],
  [
    'an Ioc that reaches nothing',
    limitOrder(YES, 'buy', '1000', '0.001', 'Ioc'),
    /could not immediately match/,
  ],
  ['an Alo that would take', limitOrder(YES, 'buy', '5', '0.99', 'Alo'), /Post only/],
  ['a settled outcome', limitOrder(100_000_900, 'buy', '5', '0.5'), /settled/],
])('%s is refused in its own status', async (_, order, reason) => {
  // The view is compared as a whole, so a refusal may leave no hold, order or fill behind.
  const before = trader.view();
  await expect(place(order)).rejects.toMatchObject({
    response: { status: 'ok', response: { data: { statuses: [{ error: expect.stringMatching(reason) }] } } },
  });
  expect(trader.view()).toEqual(before);
});

test('an Ioc takes the levels that the backend shows up to its limit, once for its id', async () => {
  const { info, user } = trader;
  arrangeAccount(sandbox, user, { spot: '5000' });
  const { data } = await trader.backend<{ data: Hip4OrderbookDto }>('/v1/hip4/outcomes/301/orderbook');
  // The limit is the second level's price and 3000 shares are more than both levels offer, so the
  // order takes exactly these two and the rest lapses.
  const levels = data.sides[0].asks.slice(0, 2);
  const size = String(levels.reduce((all, level) => all + Number(level.size), 0));
  // Summed as bigint units, because the balances below are compared as exact text and floating
  // point could differ in the last digit.
  const cost = levels.reduce((all, level) => all + valueAt(units(level.price), units(level.size)), 0n);
  const order = { ...limitOrder(YES, 'buy', '3000', levels[1]?.price ?? '', 'Ioc'), c: CLOID };

  expect(await place(order)).toMatchObject({ filled: { totalSz: size, cloid: CLOID } });
  // The id stays used although its order is already filled.
  await expect(place(order)).rejects.toThrow(/Duplicate cloid/);

  expect((await info.spotClearinghouseState({ user })).balances).toEqual([
    { coin: 'USDC', token: 0, total: text(units(5000) - cost), hold: '0', entryNtl: '0' },
    { coin: '+3010', total: size, hold: '0', entryNtl: text(cost) },
  ]);
  // Fills come newest first, so the cheaper level is the second entry. Both fills share the
  // order's hash but have their own `tid`.
  const [last, first] = await info.userFills({ user });
  expect([first, last]).toMatchObject(
    levels.map(({ price, size }) => ({ px: price, sz: size, hash: last?.hash })),
  );
  expect(first?.tid).not.toBe(last?.tid);
  expect(await info.orderStatus({ user, oid: CLOID })).toMatchObject({ order: { status: 'filled' } });
});

test('a resting order holds its money until it is changed or cancelled', async () => {
  const { agent, info, user } = trader;
  // 3000 × 0.01 holds 30 of the 40 dollars, so even a transfer of 11 is too much.
  await place({ ...limitOrder(YES, 'buy', '3000', '0.01'), c: CLOID });
  expect(await cashPocket()).toMatchObject({ availableUsd: '10', reservedUsd: '30' });
  await expect(trader.owner.usdClassTransfer({ amount: '11', toPerp: true })).rejects.toThrow(/Insufficient/);

  // The changed order would need 60 dollars. Its refusal must leave the old order and its hold of
  // 30 in place.
  await expect(agent.modify({ oid: CLOID, order: limitOrder(YES, 'buy', '3000', '0.02') })).rejects.toThrow(
    /Insufficient/,
  );
  expect(trader.view().hold).toBe('30');
  // 35 dollars are more than the 10 that are free, so this works only if the hold of the replaced
  // order is released first.
  await agent.modify({ oid: CLOID, order: limitOrder(YES, 'buy', '3500', '0.01') });
  const open = await info.frontendOpenOrders({ user });
  expect(open).toMatchObject([{ coin: '#3010', side: 'B', sz: '3500' }]);

  const cancels = open.map(({ oid }) => ({ a: YES, o: oid }));
  await agent.cancel({ cancels });
  await expect(agent.cancel({ cancels })).rejects.toThrow(/already canceled/);
  expect(await cashPocket()).toMatchObject({ availableUsd: '40', reservedUsd: '0' });
});

test('a resting order fills at its own price when the book comes to it', async () => {
  const { bid } = tradingOutcome(sandbox);
  expect(await place(limitOrder(YES, 'buy', '10', bid))).toHaveProperty('resting');
  // Steps by the minute until the order is gone. The bound of 200 hours turns an order that never
  // fills into a failed expectation instead of an endless loop.
  while (trader.view().openOrders.length > 0 && now < START + 200 * HOUR) now += MINUTE;
  expect(trader.view()).toMatchObject({
    spot: text(units(40) - 10n * units(bid)),
    hold: '0',
    tokens: { '+3010': '10' },
    fills: [{ price: bid, size: '10' }],
  });
});

test('a halted outcome keeps its book and takes no order', async () => {
  const market = findMarket(sandbox, 'hip4-301');
  if (market) haltOutcome(sandbox, market);
  // Read during the halt on purpose: the book must still show an ask, and the same ask fills once
  // the halt is lifted.
  const { ask } = tradingOutcome(sandbox);
  await expect(place(limitOrder(YES, 'buy', '10', ask, 'Ioc'))).rejects.toThrow(/halted/);
  if (market) haltOutcome(sandbox, market, false);
  expect(await place(limitOrder(YES, 'buy', '10', ask, 'Ioc'))).toHaveProperty('filled');
});

test("a sale pays the builder's fee, and held shares cannot be sold again", async () => {
  arrangeAccount(sandbox, trader.user, { tokens: { '+3010': '30' }, builderFee: 50 });
  // This resting sale holds 20 of the 30 shares, so a sale of 11 fails and one of 10 goes through.
  await place(limitOrder(YES, 'sell', '20', '0.999'));
  await expect(place(limitOrder(YES, 'sell', '11', '0.01', 'Ioc'))).rejects.toThrow(/Insufficient/);
  await trader.agent.order({
    orders: [limitOrder(YES, 'sell', '10', '0.01', 'Ioc')],
    builder: { b: BUILDER.address, f: 30 },
  });
  const proceeds = 10n * units(tradingOutcome(sandbox).bid);
  // `f` counts tenths of a basis point: 30 is 0.03%, or 3 in 10,000. Proceeds of 5 dollars would
  // pay 0.0015. The fee also has to stay within the approved 50.
  const fee = (proceeds * 3n) / 10_000n;
  expect(trader.view().spot).toBe(text(units(40) + proceeds - fee));
  expect(viewAccount(sandbox, BUILDER.address).spot).toBe(text(fee));
});

test('a settled outcome pays its winners once, ends its orders and leaves the list', async () => {
  const { info, user } = trader;
  arrangeAccount(sandbox, user, { tokens: { '+3010': '7', '+3011': '12' } });
  await place(limitOrder(YES, 'buy', '100', '0.01'));
  expect(await info.settledOutcome({ outcome: 301 })).toBeNull();
  const market = findMarket(sandbox, 'hip4-301');
  // Side 1 wins, so the 12 `+3011` shares pay a dollar each and the 7 `+3010` shares pay nothing.
  // With the dollar held by the resting buy released, the cash is 40 + 12 = 52.
  if (market) settleMarket(sandbox, market, 1);

  expect(await info.historicalOrders({ user })).toMatchObject([{ status: 'outcomeSettledCanceled' }]);
  expect(await cashPocket()).toMatchObject({ availableUsd: '52', reservedUsd: '0' });
  expect(trader.view().tokens).toEqual({});
  expect(await info.settledOutcome({ outcome: 301 })).toMatchObject({ settleFraction: '0' });
  expect((await info.outcomeMeta()).outcomes.map(({ outcome }) => outcome)).not.toContain(301);
});

test('a unified account trades perps and outcomes out of one pool; a position takes perps out of the cash', async () => {
  const { agent, info, user } = trader;
  arrangeAccount(sandbox, user, { spot: '1', perps: '30' });
  expect(await cashPocket()).toMatchObject({ availableUsd: '31' });
  // The order needs 3 dollars and spot has 1. After the switch to one pool the same order can use
  // the 30 dollars of perps money.
  await expect(place(limitOrder(YES, 'buy', '300', '0.01'))).rejects.toThrow(/Insufficient/);
  await agent.agentSetAbstraction({ abstraction: 'u' });
  await place(limitOrder(YES, 'buy', '300', '0.01'));

  await agent.updateLeverage({ asset: 0, isCross: true, leverage: 10 });
  await place(limitOrder(0, 'sell', '0.001', '50000', 'Ioc'));
  expect((await info.clearinghouseState({ user })).assetPositions).toMatchObject([
    { position: { coin: 'BTC', szi: '-0.001', leverage: { value: 10 } } },
  ]);
  // While the short is open, perps money no longer counts as cash; only the 3 dollars held by the
  // outcome order remain.
  expect(await cashPocket()).toMatchObject({ availableUsd: '0', reservedUsd: '3' });

  // Reduce-only cuts the 0.005 down to the 0.001 that closes the short, so no long is opened.
  await place({ ...limitOrder(0, 'buy', '0.005', '900000', 'Ioc'), r: true });
  const [close, open] = await info.userFills({ user });
  expect([open?.dir, close?.dir, close?.sz]).toEqual(['Open Short', 'Close Short', '0.001']);
  // The clock has not moved, so the loss is the gap between the two fill prices times 0.001. It
  // comes off 31 − 3 = 28 dollars.
  const spread = valueAt(units(close?.px ?? 0) - units(open?.px ?? 0), units('0.001'));
  expect(trader.view().perps).toBe(text(units(28) - spread));
  expect(trader.view().positions).toEqual({});
});

test('a stop sleeps until the mark reaches it, and then closes the position', async () => {
  arrangeAccount(sandbox, trader.user, { perps: '100', positions: { BTC: '0.001' } });
  // Just under the present price: a mid of 80,000 gives 79,992. The stop therefore cannot fire at
  // once, but a small fall reaches it.
  const triggerPx = String(Math.floor(Number((await trader.info.allMids()).BTC) * 0.9999));
  const trigger = { isMarket: true, triggerPx, tpsl: 'sl' } as const;
  await place({ ...limitOrder(0, 'sell', '0.001', '50000'), r: true, t: { trigger } });
  expect(trader.view().fills).toEqual([]);
  while (trader.view().openOrders.length > 0 && now < START + 200 * HOUR) now += MINUTE;
  expect(trader.view().positions).toEqual({});
  expect(Number(trader.view().fills[0]?.price)).toBeLessThan(Number(triggerPx));
});

test('markets agree with the backend, and coins keep their spelling', async () => {
  const { info } = trader;
  // `START` is on a full hour, so five hours back make exactly five hourly candles.
  const span = { startTime: now - 5 * HOUR, endTime: now };
  const history = await trader.backend<{ data: Hip4HistoryDto }>(
    `/v1/hip4/outcomes/301/history?side=NO&interval=1h&startTime=${span.startTime}&endTime=${now}`,
  );
  const candles = await info.candleSnapshot({ coin: '#3011', interval: '1h', ...span });
  expect(candles).toHaveLength(5);
  expect(candles.map(({ c }) => c)).toEqual(history.data.candles.map(({ close }) => close));

  const events = await trader.backend<{
    data: { markets: { status: string; sides: { coin: string; markPrice: string | null }[] }[] }[];
  }>('/v1/hip4/events');
  const sides = events.data
    .flatMap(({ markets }) => markets)
    .filter(({ status }) => status === 'open')
    .flatMap((market) => market.sides);
  // The contexts list the spot pairs first, then the outcome sides in the order of the backend's
  // open markets. Cutting off the pairs lets both lists be compared by position.
  const [{ universe }, contexts] = await info.spotMetaAndAssetCtxs();
  expect(contexts.slice(universe.length)).toMatchObject(
    // The catalogue does not know every price.
    sides.map(({ coin, markPrice }) => ({ coin, markPx: markPrice ?? expect.any(String) })),
  );

  const [meta, perpContexts] = await info.metaAndAssetCtxs({ dex: 'xyz' });
  expect(perpContexts[0]?.markPx).toBe((await info.allMids({ dex: 'xyz' }))[meta.universe[0]?.name ?? '']);
  expect(await info.recentTrades({ coin: 'kPEPE' })).toHaveLength(10);
  // The lower-case `k` is part of the coin's name, so a request in capitals finds no market.
  await expect(info.recentTrades({ coin: 'KPEPE' })).rejects.toThrow();
});
