/*
 * Checks the figures of a HIP-4 trade without rendering anything: the order that is built, the
 * sizing of an entry against a book, and the words shown for it. Most cases spread a few changes
 * over a shared base (`request`, `entry`, `sale` or `quote`), so changing a base changes the
 * meaning of many rows. The `asks` book serves both the sizing cases and the cap on quoted shares.
 */
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import { createPolymarketPreparationFixture } from '@/features/developer/orderReviews/polymarketPreparation.fixture';
import { assertHip4OrderIdentity, buildHip4Order, buildHip4OrderAudit } from './buildHip4Order';
import {
  formatHip4ProbabilityPrice,
  getHip4LimitProbability,
  getHip4PositionValue,
  type Hip4OrderRequest,
} from './hip4Order';
import { getQuotedHip4Shares, limitToOffers } from './purchaseFigures';
import { getHip4TradePresentation, type Hip4TradePresentationInput } from './tradePresentation';
import {
  findMostHip4Buy,
  getMostHip4Cost,
  getSmallestHip4Buy,
  type Hip4TradeEntry,
  readHip4Levels,
  sizeHip4Trade,
  unitsToNumber,
  unitsToText,
} from './tradeSizing';

/**
 * 2 shares at 0.50 are worth exactly $1, the smallest buy that passes, so the unchanged request
 * also tests that edge.
 */
const request: Hip4OrderRequest = {
  outcomeId: 12,
  outcomeSide: 'NO',
  isBuy: true,
  price: '0.5000',
  size: '2',
  tif: 'Ioc',
};

test('an order names the selected side in every spelling, and nothing but that side passes the guard', () => {
  // Neither figure is rounded up: 20.9 shares become 20 and the price is cut to five decimals. The
  // notional follows from the cut figures: 20 × 0.12345 = 2.469.
  const built = buildHip4Order({ ...request, size: '20.9', price: 0.123456 });
  expect(built.order).toEqual({
    a: 100000121,
    b: true,
    p: '0.12345',
    s: '20',
    r: false,
    t: { limit: { tif: 'Ioc' } },
  });
  // Outcome 12 and side NO give 12 × 10 + 1 = 121, and the asset id is 100,000,000 more.
  expect(built).toMatchObject({ encoding: 121, coin: '#121', tokenName: '+121', orderNotional: 2.469 });
  expect(buildHip4OrderAudit({ built, network: 'mainnet', sdkAssetId: 7 })).toMatchObject({
    outcomeId: 12,
    side: 'NO',
    outgoingAssetId: 100000121,
    tif: 'Ioc',
    sdkAssetId: 7,
  });

  // Returns a function, because `toThrow` has to make the call itself. 100000120 is the YES side
  // of the same outcome, the nearest wrong asset; the last case has the right asset but a
  // differing SDK id.
  const guard = (a: number, sdkAssetId?: number) => () =>
    assertHip4OrderIdentity({ order: { a }, outcomeId: 12, outcomeSide: 'NO', sdkAssetId });
  expect(guard(100000121, 100000121)).not.toThrow();
  expect(guard(100000120)).toThrow('Wrong HIP-4 order asset.');
  expect(guard(100000121, 100000120)).toThrow('SDK HIP-4 asset id does not match selection.');
});

// Each row holds the changes to `request` and the expected error, or undefined where the order is
// accepted. The minimum binds buys: one share at 0.01 can still be sold. Where a middle price is
// given it decides: 5 × 0.195 = 0.975 is too little, 2 × 0.56 = 1.12 is enough.
test.each<[Partial<Hip4OrderRequest>, string | undefined]>([
  [{}, undefined],
  [{ size: 1, price: 0.99 }, 'Minimum notional is $1.'],
  [{ size: 1, price: 0.01, isBuy: false }, undefined],
  [{ price: 1 }, 'Enter a valid probability price.'],
  [{ price: 'soon' }, 'Enter a valid probability price.'],
  [{ price: 0.999 }, undefined],
  [{ size: 0 }, 'Order size too small. Minimum is 1 share.'],
  // 5 shares at 19.5¢, though they may cost 20¢ each, and 2 at 56¢, though they wait for 7¢.
  [{ size: 5, price: 0.2, middlePrice: 0.195 }, 'Minimum notional is $1.'],
  [{ size: 2, price: 0.07, middlePrice: 0.56 }, undefined],
  // Binary fractions make 0.9999999999999999 of it.
  [{ size: 10, price: 0.1 }, undefined],
])('an order with %j is refused with %s', (changes, message) => {
  const build = () => buildHip4Order({ ...request, ...changes });
  if (message) expect(build).toThrow(message);
  else expect(build).not.toThrow();
});

test('prices and the value of a position', () => {
  // A price of 1 is refused like blank text or a letter, since a limit has to lie below a full
  // dollar.
  expect(['', ' ', '0.4', '1', 'x'].map(getHip4LimitProbability)).toEqual([null, null, 0.4, null, null]);
  expect([0.515, null].map(formatHip4ProbabilityPrice)).toEqual(['51.5¢', '—']);
  // The unknown NO price does no harm while no NO shares are held: 10 × 0.4 = 4. With one such
  // share the total is null and not the part that is known.
  const held = { yesBalance: 10, yesPrice: 0.4, noBalance: 0, noPrice: Number.NaN };
  expect(getHip4PositionValue(held)).toBe(4);
  expect(getHip4PositionValue({ ...held, noBalance: 1 })).toBeNull();
});

/**
 * Sizes are cut to whole shares and prices of a dollar or more are dropped, which leaves 60 shares
 * at 0.07 and 40 at 0.08001. The cases below rely on that total of 100.
 */
const asks = readHip4Levels(
  {
    levels: [
      [],
      [
        { px: '0.0700000000', sz: '60' },
        { px: '0.08001', sz: '40.9' },
        { px: '1.2', sz: '5' },
      ],
    ],
  },
  'asks',
);
const entry: Hip4TradeEntry = { action: 'buy', amount: '7', limit: null, levels: asks };

// The columns are shares, worst price, value and whether the book runs out. For '5.', 60 shares
// take $4.20, and the remaining $0.80 buys 9 at 0.08001, so 69 shares cost 4.92009. For '7.9' the
// book's 100 shares cost 7.4004, and the remaining 0.4996 is sized at the last price: 6 more
// shares. The worst price is rounded up for a buy and down for a sale.
test.each<[Partial<Hip4TradeEntry>, string, string, string, boolean]>([
  // 7 / 0.07 is 99.99… in floating point.
  [{ limit: 7_000_000n }, '100', '0.07', '7', false],
  [{ amount: '4.20' }, '60', '0.07', '4.2', false],
  // Two prices, and the worst one on the finest step that orders take.
  [{ amount: '5.' }, '69', '0.0801', '4.92009', false],
  [{ amount: '7.9' }, '106', '0.0801', '7.88046', true],
  [{ amount: '0.06' }, '0', '0.07', '0', false],
  [{ levels: [] }, '0', '0', '0', false],
  [{ action: 'sell', amount: '70' }, '70', '0.08', '5.0001', false],
  [{ action: 'sell', amount: '101' }, '101', '0.08', '7.48041', true],
  [{ action: 'sell', amount: '3', limit: 40_000_000n }, '3', '0.4', '1.2', false],
])('%j is sized exactly %#', (changes, shares, reach, value, exceedsBook) => {
  // The accepted limit is left out of this comparison; the next table covers it.
  const size = sizeHip4Trade({ ...entry, ...changes });
  expect([String(size.shares), unitsToText(size.reach), unitsToText(size.value), size.exceedsBook]).toEqual([
    shares,
    reach,
    value,
    exceedsBook,
  ]);
});

// Sales accept 95 % of the bid, cut to four decimals: 0.0831 gives 0.078945 and so 0.0789. At both
// ends the result is held within 0.0001 and 0.9999, because 0.0001 would otherwise be cut to zero.
test.each([
  ['buy', '0.5', null, '0.5101'],
  ['buy', '0.9999', null, '0.9999'],
  ['sell', '0.5', null, '0.475'],
  ['sell', '0.0831', null, '0.0789'],
  ['sell', '0.0001', null, '0.0001'],
  // What somebody names themselves is meant so.
  ['sell', '0.5', 48_000_000n, '0.48'],
] as const)(
  'a %s at %s with the limit %s accepts what the book may come to: %s',
  (action, px, limit, price) => {
    // One level of 100 shares is enough for each row, so the worst price is `px` itself. The
    // sizing does not ask which side the levels came from, so bids serve the buys as well.
    const levels = readHip4Levels({ bids: [{ px, sz: '100' }] }, 'bids');
    expect(unitsToText(sizeHip4Trade({ action, amount: '10', limit, levels }).limit)).toBe(price);
  },
);

test('the most that a buy costs covers every share at the limit and the fee', () => {
  // The fee argument counts tenths of a basis point, so 30 is 0.03 %.
  const costOf = (amount: bigint) =>
    getMostHip4Cost(sizeHip4Trade({ ...entry, amount: unitsToText(amount) }), 30);
  // 69 × 0.0818, and 0.03 % of it.
  expect(unitsToText(costOf(500_000_000n))).toBe('5.64589326');
  // $5 would cost up to 5.64589326, which is 0.64589326 too much. Taking that off and cutting to
  // cents gives 4.35, which buys 61 shares and costs at most 4.99129694, so the search ends there.
  const most = findMostHip4Buy(500_000_000n, costOf);
  expect(costOf(most) <= 500_000_000n).toBe(true);
  expect(unitsToNumber(most)).toBeGreaterThan(4.1);
  // At 0.95 one share is worth less than $1, so it takes two, or $1.90. With a middle price of
  // 0.195 five shares come to 0.975, so it takes six, paid for at 0.20 each.
  expect(getSmallestHip4Buy(95_000_000n, 1)).toEqual({ shares: 2n, amount: 190_000_000n });
  expect(getSmallestHip4Buy(20_000_000n, 1, 19_500_000n)).toEqual({ shares: 6n, amount: 120_000_000n });
});

const sale: Hip4TradePresentationInput = {
  action: 'sell',
  shares: 10,
  price: 0.42,
  priceLimit: 0.4,
  sideLabel: 'Yes',
};
/**
 * 1200 shares at a price of 0.45 make the $540.00 expected further down, and a dollar for each
 * share makes the payout of $1,200.00.
 */
const quote = {
  terms: {
    ...createPolymarketPreparationFixture(600, 'YES').terms,
    platform: 'hyperliquid',
    target: { kind: 'hip4_ioc', shares: '1200', cloid: '0x' },
    maximumPrice: '0.5',
    estimatedVenueFeeUsd: '0',
  },
} satisfies Hip4TradePresentationInput['quote'];

test('a quote shows no more shares than are on offer, however it writes them', () => {
  const sharesOf = (shares: string) => {
    const terms = { ...quote.terms, target: { kind: 'hip4_ioc', shares, cloid: '0x' } as const };
    return getQuotedHip4Shares(
      limitToOffers({ ...quote, terms } as PredictionPurchasePreparation, asks).terms,
    );
  };
  // The book offers 60 + 40 = 100 shares. '41.00' fits and keeps its spelling, while '120.0' is
  // cut to '100'.
  expect(['41.00', '100', '120.0'].map(sharesOf)).toEqual(['41.00', '100', '100']);
});

test('what a trade costs or brings, in words', () => {
  // Puts the supporting text first and the row values after it, so the expected lists also fix the
  // order of the rows.
  const present = (changes: Partial<Hip4TradePresentationInput>) => {
    const { supportingText, rows } = getHip4TradePresentation({ ...sale, ...changes });
    return [supportingText, ...rows.map(({ value }) => value)];
  };
  expect(present({})).toEqual([
    'Receive ~$4.20\nFees are calculated on fill',
    '10 Yes',
    '$4.20',
    'Calculated on fill',
    '40¢',
  ]);
  // A limit of a full dollar restricts nothing and gets no row; without shares the fee is the one
  // row left.
  expect(present({ shares: 0, priceLimit: 1 })).toEqual(['Enter shares to sell', 'Calculated on fill']);
  // At 0.55 the price is above the limit of 0.50, so no estimate is made.
  expect(present({ action: 'buy', price: 0.55, priceLimit: 0.5 })[0]).toBe('Updating price…');
  // 1.5 is not a whole number of shares and counts as none.
  expect(present({ action: 'buy', shares: 1.5 })[0]).toBe('Enter an amount');
  // A quote brings its own shares and limit.
  expect(present({ action: 'buy', quote, price: 0.45 })).toEqual([
    'Potential payout: ≈$1,200.00\nIncludes your stake',
    '$540.00',
    '$0.00',
    'Up to 50¢ / share',
  ]);
});
