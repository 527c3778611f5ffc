/*
 * Pins down the numbers that go into an order and the moments at which one may be placed. A price
 * and a slippage give a limit on the tick grid, and the limit goes into a bet together with a
 * size; a sale needs only the shares held. The later cases decide whether a round takes orders,
 * whether it is still running, which round is current at a given time, and what a held share is
 * worth.
 */
import {
  buildUpOrDownBuyOrder,
  buildUpOrDownSellOrder,
  getEffectiveCurrentMarket,
  getMarketTradeDisabledReason,
  getUpOrDownBuyLimitPrice,
  isMarketLive,
} from './roundOrder';
import { aRound } from './rounds.fixture';
import { getSideWorth } from './sides';

describe('the most that a share may cost', () => {
  // The limit is cut down to the grid, so it never exceeds the slippage asked for: 0.55 * 1.05 =
  // 0.5775 becomes 0.57. 0.98 would pass 1 and stops one tick below it, a negative slippage counts
  // as none, and 0.00525 falls to 0 on ticks of 0.01.
  test.each([
    [0.55, 5, undefined, 0.57],
    [0.5, 5, 0.01, 0.52],
    [0.98, 5, 0.01, 0.99],
    [0.5, 5, 0.001, 0.525],
    [0.51, 5, 0.005, 0.535],
    [0.51, 5, 0.0025, 0.535],
    [0.5, -3, 0.01, 0.5],
    [0.005, 5, 0.01, 0],
  ])('at %d with %d%% on ticks of %s it is %d', (price, slippage, tick, limit) => {
    expect(getUpOrDownBuyLimitPrice(price, slippage, tick)).toBe(limit);
  });

  test.each([0.01, 0.005, 0.0025, 0.001, 0.0001])('a price on the grid of %d stays where it is', (tick) => {
    // Each price strictly between 0 and 1 is tried, 99 of them for a tick of 0.01. Cutting down is
    // delicate here, because binary fractions can land just under a whole tick: 0.29 * 100 gives
    // 28.999999999999996, which a plain floor would turn into 28.
    const ticks = Array.from({ length: Math.round(1 / tick) - 1 }, (_, index) => index + 1);
    const moved = ticks.filter((count) => {
      const price = Number((count * tick).toFixed(4));
      return getUpOrDownBuyLimitPrice(price, 0, tick) !== price;
    });
    expect(moved).toEqual([]);
  });
});

describe('a bet', () => {
  const bet = (changes = {}, amount = 10) =>
    buildUpOrDownBuyOrder({ market: aRound(changes), side: 'UP', amount });

  test('spends its stake on the chosen side', () => {
    // The size comes from the price, not from the limit: 10 / 0.55 = 18.18, where 10 / 0.57 would
    // give 17.54.
    expect(bet()).toEqual({
      marketId: '0xc',
      conditionId: '0xc',
      outcomeTokenId: 'up-token',
      outcomeIndex: 0,
      side: 0,
      size: 18.18,
      price: 0.57,
      usdcAmount: 10,
      strategy: 'MARKET',
      orderType: 'FAK',
      includePreview: false,
    });
    // The locked price replaces the round's own: 5 / 0.5 = 10 shares, with a limit of 0.525 cut to
    // 0.52.
    const down = buildUpOrDownBuyOrder({ market: aRound(), side: 'DOWN', amount: 5, lockedPrice: 0.5 });
    expect(down).toMatchObject({ outcomeTokenId: 'down-token', outcomeIndex: 1, size: 10, price: 0.52 });
  });

  test('keeps to the fine prices of a book that does not tell its ticks', () => {
    const quotes = (bestBid: number) => ({ up: { bestBid }, down: {} });
    // The best bid gives the grid away: 0.503 * 1.05 = 0.52815 becomes 0.528 on thousandths, 0.525
    // on steps of 0.005 and 0.5275 on steps of 0.0025. Without a bid it is 0.52, so the price's
    // own third decimal is no evidence.
    const limits = [0.554, 0.555, 0.5525].map((bid) => bet({ upPrice: 0.503, quotes: quotes(bid) }).price);
    expect([...limits, bet({ upPrice: 0.503 }).price]).toEqual([0.528, 0.525, 0.5275, 0.52]);
  });

  test.each([
    [{ upPrice: 0 }, 'Invalid price for UP: 0'],
    [{ upPrice: 1 }, 'Invalid price for UP: 1'],
    [{ upPrice: undefined }, 'Invalid price for UP: undefined'],
    // On the default tick, its limit would be 0 and its size without end.
    [{ upPrice: 0.005 }, 'Invalid limit price for UP: 0'],
    [{ tokenIds: undefined }, 'No token ID found for UP side'],
  ])('with %j is refused', (changes, message) => {
    // A string given to toThrow need only be part of the message.
    expect(() => bet(changes)).toThrow(message);
  });
  test('of nothing is refused', () => expect(() => bet({}, 0)).toThrow('Invalid share size: 0'));
});

describe('a sale', () => {
  const sell = (shares: number, changes = {}) => buildUpOrDownSellOrder(aRound(changes), 'DOWN', shares);

  test('is of whole hundredths, never of more than is held, at any price', () => {
    // Rounding to the nearest hundredth would give 17.86, more than is held.
    expect(sell(17.857142)).toEqual({
      marketId: '0xc',
      conditionId: '0xc',
      outcomeTokenId: 'down-token',
      outcomeIndex: 1,
      side: 1,
      size: 17.85,
      price: 0.01,
      strategy: 'MARKET',
      orderType: 'FAK',
    });
    expect([17.85, 0.29, 5].map((shares) => sell(shares, { tickSize: 0.001 }).size)).toEqual([
      17.85, 0.29, 5,
    ]);
  });

  test('of too little is refused', () => {
    expect(() => sell(0.004)).toThrow('Invalid share size: 0');
    expect(() => sell(3, { minOrderSize: 5 })).toThrow('Position too small to sell (3 shares, minimum is 5)');
  });
});

// The second column is the reason for refusing, null when orders are taken. An explicit tradable
// of true outweighs both a LOCKED lifecycle and a spent timeRemaining; stale quotes alone don't
// block, but do once the round is locked.
test.each([
  [undefined, 'MARKET_UNAVAILABLE'],
  [{ tradable: false, tradableReason: 'STALE_QUOTES' }, null],
  [{ tradable: false, tradableReason: 'STALE_QUOTES', lifecycle: 'LOCKED' }, 'STALE_QUOTES'],
  [{ tradable: false, tradableReason: 'PAUSED' }, 'PAUSED'],
  [{ tradable: false }, 'NOT_TRADABLE'],
  [{ tradable: true, timeRemaining: 0, lifecycle: 'LOCKED' }, null],
  [{ lifecycle: 'UPCOMING' }, 'UPCOMING'],
  [{ timeRemaining: 0 }, 'ROUND_ENDED'],
  [{ isResolved: true }, 'ROUND_ENDED'],
  [{}, null],
])('%j takes orders unless %s', (changes, reason) => {
  // The first row has to reach the function as undefined, while an empty object still builds a
  // round.
  expect(getMarketTradeDisabledReason(changes && aRound(changes))).toBe(reason);
});

test('a round runs until its end, or as long as the server says', () => {
  // A given time is held against candleEndTime, which is itself no longer live, and timeRemaining
  // is ignored. Without a time, timeRemaining decides.
  expect(isMarketLive(aRound({ candleEndTime: 100, timeRemaining: 0 }), 99)).toBe(true);
  expect(isMarketLive(aRound({ candleEndTime: 100, timeRemaining: 9 }), 100)).toBe(false);
  expect(isMarketLive(aRound({ candleEndTime: 100, timeRemaining: 9 }))).toBe(true);
  expect(isMarketLive(aRound({ isResolved: true }))).toBe(false);
});

test('the next round takes over once its time has come', () => {
  const current = aRound({ candleEndTime: 100 });
  const next = aRound({ slug: 'btc-2', candleStartTime: 100, candleEndTime: 200 });
  const at = (now: number, live = {}) => getEffectiveCurrentMarket(current, [next], live, now)?.slug;
  expect([at(99), at(100)]).toEqual(['btc-1', 'btc-2']);
  // A round resolved early leaves a gap: at 99 the next one, starting at 100, can't stand in yet.
  expect(at(99, { 'btc-1': { isResolved: true } })).toBeUndefined();
  expect(at(100, { 'btc-2': { isResolved: true } })).toBeUndefined();
});

test('a held share is worth what buyers pay for it, not what it costs', () => {
  const quotes = { up: { bestBid: 0.53, bestAsk: 0.55 }, down: { bestAsk: 0.46 } };
  const worth = (changes: object) => [
    getSideWorth(aRound(changes), 'UP'),
    getSideWorth(aRound(changes), 'DOWN'),
  ];
  // DOWN has an ask of 0.46 but no bid, and its ask must not be taken for its worth. closeTo
  // allows for 1 - 0.55 not being exactly 0.45 in binary.
  expect(worth({ quotes })).toEqual([0.53, expect.closeTo(0.45)]);
  expect(worth({ downPrice: undefined })).toEqual([0.55, expect.closeTo(0.45)]);
});
