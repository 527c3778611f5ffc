import { createSellReviewFixture } from '@/features/developer/orderReviews/sellReview.fixture';
import { t } from '@/ui/language';
import { analyzeBook } from '../order/bookAnalysis';
import { typePriceKey } from '../order/limitPrice';
import type { TradeBook } from '../order/useTradeBook';
import { floorShares, planSale, type SaleEntry, type SalePlan } from './salePlan';
import { getProceedsText } from './saleTexts';

type Levels = [price: number, size: number][];

function bookOf(bids: Levels, asks: Levels = [[0.64, 100]], rest: Partial<TradeBook> = {}): TradeBook {
  const read = (levels: Levels) => levels.map(([price, size]) => ({ price, size }));
  return {
    ...createSellReviewFixture().orderBookAnalysis,
    ...analyzeBook(read(bids), read(asks)),
    ...rest,
  };
}

const DEEP: Levels = [
  [0.5, 1000],
  [0.6, 10],
  [0.62, 10],
];
const entry: SaleEntry = { mode: 'market', shares: 15, sharesOwned: 30, limitPrice: 0, avgPrice: 0.4 };
const near = (value: number) => expect.closeTo(value, 6) as number;

test.each<[string, Partial<SaleEntry>, TradeBook, Partial<SalePlan>]>([
  [
    'walks the bids, best first',
    {},
    bookOf(DEEP),
    { price: 0.59, estimatedProceeds: near(9.2), estimatedPnL: near(3.2), risk: undefined },
  ],
  [
    'counts only what finds a buyer',
    { shares: 30 },
    bookOf(DEEP),
    { matchedShares: 20, estimatedPnL: near(4.2), risk: 'few_buyers' },
  ],
  ['sells a rest below the minimum', { shares: 0.5 }, bookOf(DEEP), { estimatedProceeds: near(0.31) }],
  [
    'keeps a finer tick',
    {},
    bookOf([[0.031, 99]], [[0.045, 9]], { tickSize: 0.001 }),
    { price: 0.029, risk: undefined },
  ],
  [
    'keeps to steps of half a cent',
    {},
    bookOf([[0.52, 99]], [[0.525, 9]], { tickSize: 0.005 }),
    { price: 0.495, risk: undefined },
  ],
  ['never goes below one tick', {}, bookOf([[0.01, 99]], []), { price: 0.01 }],
  ['warns of a very wide spread', {}, bookOf([[0.3, 99]]), { risk: 'wide_spread' }],
  [
    'lets a limit rest',
    { mode: 'limit', limitPrice: 0.7 },
    bookOf([]),
    { price: 0.7, estimatedProceeds: near(10.5), risk: undefined },
  ],
  ['warns of 6¢ typed for 60¢', { mode: 'limit', limitPrice: 0.06 }, bookOf(DEEP), { risk: 'low_limit' }],
])('a sale %s', (_, own, book, expected) => {
  const plan = planSale({ ...entry, ...own }, book);
  expect(plan.obstacle).toBeUndefined();
  expect(plan).toMatchObject(expected);
});

test.each<[SalePlan['obstacle'], Partial<SaleEntry>, TradeBook]>([
  ['no_shares', { shares: 0 }, bookOf(DEEP)],
  ['too_many', { shares: 30.01 }, bookOf(DEEP)],
  ['too_many', { sharesOwned: undefined }, bookOf(DEEP)],
  [
    'no_bid',
    {},
    bookOf([
      [0, 10],
      [0.6, 0],
    ]),
  ],
  ['no_book', {}, bookOf([], [], { hasOrderBook: false })],
  ['no_price', { mode: 'limit' }, bookOf(DEEP)],
  ['below_minimum', { mode: 'limit', limitPrice: 0.7, shares: 4.99 }, bookOf(DEEP)],
])('a sale is held back by %s: %j', (obstacle, own, book) => {
  expect(planSale({ ...entry, ...own }, book).obstacle).toBe(obstacle);
});

test('only a venue that is known to take no fee promises the whole proceeds', () => {
  const texts = [0, 10, undefined].map((feeRateBps) => {
    const book = bookOf(DEEP, undefined, { feeRateBps });
    return getProceedsText({ mode: 'market', plan: planSale(entry, book), book, maxShares: 30 }, t);
  });
  expect(texts).toEqual([
    'You receive ≈ $9.20',
    'You receive ≈ $9.20, before fees',
    'You receive ≈ $9.20, before fees',
  ]);
});

test('shares are rounded down, but lose nothing to binary fractions', () => {
  expect([17.857142, 0.29, 1.1 + 2.2, 0.009].map(floorShares)).toEqual([17.85, 0.29, 3.3, 0]);
});

test.each([
  ['62', '0.62'],
  ['0.62', '0.62'],
  ['.05', '0.05'],
  ['625', '0.62'],
  ['2.6', '0.02'],
  ['52.5', '0.52'],
])('the keys %s make the price %s', (keys, text) => {
  expect([...keys].reduce((typed, key) => typePriceKey(typed, key, 2), '')).toBe(text);
});
