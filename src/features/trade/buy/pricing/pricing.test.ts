import type { PredictionCash } from '@/core/predictions/accounts/positionsAndCash';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import type { TradeBook } from '../../order/useTradeBook';
import { findMaxMarketBuy, sizeLimitBuy, sizeMarketBuy } from './buyOrder';
import {
  calculateMarketBuySizing,
  calculateMaxAffordableMarketBuyAmount,
  getPreparedMarketBuyPrice,
  getPurchasePriceLimit,
} from './marketBuySizing';
import { getPurchaseCeiling } from './purchaseCost';
import { getReachableBuy } from './reachableBuy';

const book = (...levels: [price: number, size: number][]) => ({
  tickSize: 0.01,
  asks: levels.map(([price, size]) => ({ price, size })),
});

test.each([
  [0.5, 0.01, 0.51],
  [0.555, 0.01, 0.56],
  [0.1, 0.01, 0.1],
  [0.97, 0.01, 0.98],
  [0.99, 0.01, 0.99],
  [0.42, 0.001, 0.428],
  [0.525, 0.005, 0.535],
  [0.5175, 0.0025, 0.5275],
  [0.105, 0.01, 0],
  [0.995, 0.01, 0],
  [1, 0.01, 0],
  [Number.NaN, 0.01, 0],
  [undefined, 0.01, 0],
  [0.5, 0, 0],
  [0.5, 1, 0],
])('an expected price of %s on a tick of %s is protected at %s', (expected, tick, protectedPrice) => {
  expect(getPreparedMarketBuyPrice(expected, tick)).toBe(protectedPrice);
});

test.each([
  [0.5, 0.01, 0.52],
  [0.1, 0.01, 0.11],
  [0.42, 0.001, 0.429],
  [0.525, 0.005, 0.54],
  [0.5175, 0.0025, 0.53],
  [0.99, 0.01, 0.99],
  // Between two ticks, as where the market has become finer since.
  [0.024, 0.01, 0.03],
  [0.0392, 0.01, 0.04],
  [0.4735, 0.01, 0.49],
  [0.995, 0.01, 0.999],
  // Nobody knows a price.
  [0, 0.01, 0],
])('a purchase that reaches offers at %s on a tick of %s pays %s at most', (offer, tick, limit) => {
  expect(getPurchasePriceLimit(offer, tick)).toBe(limit);
});

test('no price limit is far above the price, on whichever grid the market counts', () => {
  for (const tick of [0.1, 0.01, 0.005, 0.0025, 0.001, 0.0001]) {
    for (let price = 0.0015; price < 1; price += 0.0007) {
      const limit = getPurchasePriceLimit(price, tick);
      expect(limit).toBeGreaterThanOrEqual(price - 1e-9);
      expect(limit).toBeLessThanOrEqual(Math.min((price + tick) * 1.02, 0.9999) + 1e-9);
    }
  }
});

test('a market buy can cost more than its amount, and the largest one leaves room for that', () => {
  const prices = { expectedPrice: 0.5, protectedPrice: 0.51 };
  expect(calculateMarketBuySizing({ amount: 10, ...prices })).toEqual({
    sizeInShares: 20,
    exchangeCost: expect.closeTo(10.2, 9),
  });
  const most = (balance: number) => calculateMaxAffordableMarketBuyAmount({ balance, ...prices });
  expect([10, 10.2, 0.009, Number.NaN].map(most)).toEqual([9.8, 10, 0, 0]);
  // Without room between the prices, the shares are rounded up so that the whole amount is spent.
  expect(calculateMarketBuySizing({ amount: 10, expectedPrice: 0.3, protectedPrice: 0.3 }).sizeInShares).toBe(
    33.34,
  );
});

test('the expected price is the worst ask that the amount reaches', () => {
  const offers = book([0.1, 50], [0.11, 50], [0.13, 10]);
  expect([5, 6, 500].map((amount) => sizeMarketBuy(amount, offers).price)).toEqual([0.1, 0.11, 0.13]);
  expect(sizeMarketBuy(5, book())).toMatchObject({ price: 0, size: 0 });
});

test('"Max" can be paid, also where it reaches other prices than the whole balance would', () => {
  for (const offers of [book([0.98, 102], [0.99, 999]), book([0.49, 200], [0.5, 999]), book([0.07, 9])]) {
    for (let cents = 9900; cents <= 10_200; cents += 7) {
      const amount = findMaxMarketBuy(cents / 100, offers);
      expect(sizeMarketBuy(amount, offers).mostCost).toBeLessThanOrEqual(cents / 100 + 1e-9);
      expect(amount).toBeGreaterThan((cents / 100) * 0.97);
    }
  }
  expect(findMaxMarketBuy(10, book())).toBe(0);
});

test('limit shares round to the nearest hundredth, and down where the balance ends', () => {
  expect(sizeLimitBuy({ amount: 2.498 }, 0.5, 100).size).toBe(5);
  expect(sizeLimitBuy({ amount: 10 }, 0.6, 100)).toMatchObject({ size: 16.67, mostCost: 10.002 });
  expect(sizeLimitBuy({ amount: 10 }, 0.6, 10)).toMatchObject({ size: 16.66, mostCost: 9.996 });
  expect(sizeLimitBuy({ amount: 10 }, 0, 10).size).toBe(0);
  // The venue takes nothing below a dollar.
  expect(sizeLimitBuy({ amount: 1 }, 0.17, 100)).toMatchObject({ size: 5.89, mostCost: 1.0013 });
});

test('a purchase keeps cash back for fees, and for a transfer only where one is needed', () => {
  const cash = (total: string, atVenue: string) =>
    ({
      availableTotalUsd: total,
      pockets: [{ pocket: 'polymarket_managed_pusd', availableUsd: atVenue }],
    }) as PredictionCash;
  const most = (cash?: PredictionCash) => getPurchaseCeiling(cash, { price: 0.5 });
  expect([cash('10', '10'), cash('10', '4'), undefined].map(most)).toEqual([9.63, 9.09, 0]);
});

test.each(['15', '120'])(
  'of $60 the person pays only for what is on offer, though a quote counts %s shares',
  (expectedShares) => {
    const target = { kind: 'polymarket_fak', collateralUsd: '60' };
    const terms = { expectedShares, maximumPrice: '0.5', estimatedVenueFeeUsd: '0.4', target };
    const quote = { terms } as PredictionPurchasePreparation;
    const offers = { ...book([0.4, 10], [0.5, 5]), hasOrderBook: true, freshness: {} } as TradeBook;
    const { dollars, quote: reviewed } = getReachableBuy(sizeMarketBuy(60, offers), quote, offers);
    expect(dollars).toBe(6.5);
    expect(reviewed?.terms.target).toMatchObject({ collateralUsd: '6.500000' });
  },
);
