import { act, renderHook } from '@testing-library/react';
import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import { type PurchaseQuote, type PurchaseWish, preparePurchase } from './preparePurchase';
import { attemptWith, termsWith } from './purchase.fixture';
import { usePurchaseQuote } from './usePurchaseQuote';

jest.mock('./preparePurchase', () => ({
  ...jest.requireActual('./preparePurchase'),
  preparePurchase: jest.fn(),
}));
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const WISH: PurchaseWish = { platform: 'polymarket', marketId: '0xmarket', outcomeTokenId: '71' };
const LOST = new Error('Network request failed');

const SIGNATURE = { kind: 'hip4_account_setup' };

/** Each answer is a quote for this long, or a failure. */
async function open(...answers: (number | Error)[]) {
  const authorizations: object[] = [];
  const prepare = jest.mocked(preparePurchase).mockReset();
  prepare.mockImplementation(async () => {
    const answer = answers.shift() ?? LOST;
    if (answer instanceof Error) throw answer;
    const expiresAt = new Date(Date.now() + answer).toISOString();
    const attempt = attemptWith({ executionExpiresAt: expiresAt });
    return { ...attempt, expiresAt, authorizations } as PurchaseQuote;
  });
  const { result } = renderHook(() => usePurchaseQuote('key', WISH, '0xowner'));
  return {
    authorizations,
    now: () => result.current,
    asked: () => prepare.mock.calls.length,
    pass: (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms)),
  };
}

test('a failed renewal leaves the quote until it lapses, and is tried once more', async () => {
  const { now, asked, pass } = await open(20_000, LOST, 20_000);
  await pass(250);
  const first = now().quote;
  await pass(14_100);
  expect([asked(), now()]).toEqual([2, { quote: first, error: undefined, isQuoting: false }]);
  await pass(1500);
  expect(asked()).toBe(3);
  expect(now().quote).toBeDefined();
  expect(now().quote).not.toBe(first);
});

test('the quote on screen always leaves the time for all its signatures', async () => {
  const { asked, authorizations, pass } = await open(15_000, 15_000);
  authorizations.push(SIGNATURE, SIGNATURE, SIGNATURE, SIGNATURE, { kind: 'hip4_target_order' });
  await pass(250);
  await pass(3900);
  expect(asked()).toBe(1);
  await pass(200);
  expect(asked()).toBe(2);
});

test('with no further quote to be had, the failure is told when the last one has lapsed', async () => {
  const { now, asked, pass } = await open(20_000);
  await pass(250);
  await pass(18_900);
  expect(now()).toMatchObject({ quote: { preparationId: 'preparation-a' }, error: undefined });
  await pass(200);
  expect(now()).toEqual({ quote: undefined, error: LOST, isQuoting: false });
  await pass(60_000);
  expect(asked()).toBe(3);
});

/** Ten dollars at a price, as the backend quotes them. */
const termsAt = (price: number) =>
  termsWith({
    expectedShares: String(10 / price),
    maximumPrice: String(Math.min(price * 1.04 + 0.01, 0.99)),
  });
const offeredAt = (price: number) => [
  { price, size: 500 },
  { price: price + 0.01, size: 500 },
];

/** The book and the backend hear of a goal at different times. Both prices change when the test says so. */
async function openLive(price: number, changes: Partial<PredictionPurchaseTerms> = {}) {
  const market = { quoted: price, answersAfterMs: 300 };
  const prepare = jest.mocked(preparePurchase).mockReset();
  prepare.mockImplementation(async () => {
    const terms = { ...termsAt(market.quoted), ...changes };
    await new Promise((resolve) => setTimeout(resolve, market.answersAfterMs));
    const expiresAt = new Date(Date.now() + 60_000).toISOString();
    const attempt = attemptWith({ executionExpiresAt: expiresAt, terms });
    return { ...attempt, expiresAt, authorizations: [] } as never;
  });
  const { result, rerender } = renderHook(
    (live: number) => usePurchaseQuote('key', WISH, '0xowner', offeredAt(live)),
    { initialProps: price },
  );
  return {
    market,
    prepare,
    book: (live: number) => rerender(live),
    asked: () => prepare.mock.calls.length,
    pass: (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms)),
    error: () => result.current.error,
    /** Cents for a share; nothing while no quote can be bought. */
    served() {
      const { quote, isQuoting, error } = result.current;
      expect(isQuoting).toBe(quote === undefined && error === undefined);
      return quote && Math.round(1000 / Number(quote.terms.expectedShares));
    },
  };
}

describe('a goal takes a price from 87¢ to 9¢, and the old one is never offered again', () => {
  test('when it falls after the quote', async () => {
    const { market, book, pass, served, asked } = await openLive(0.87);
    await pass(600);
    expect(served()).toBe(87);
    await pass(20_000);
    market.quoted = 0.09;
    book(0.09);
    expect([served(), asked()]).toEqual([undefined, 1]);
    await pass(350);
    expect([served(), asked()]).toEqual([9, 2]);
  });

  test('when it falls while the quote is on its way', async () => {
    const { market, book, pass, served } = await openLive(0.87);
    await pass(300);
    market.quoted = 0.09;
    book(0.09);
    await pass(300);
    expect(served()).toBeUndefined();
    await pass(1100);
    expect(served()).toBe(9);
  });

  test('when the backend hears of it late', async () => {
    const { market, book, pass, served } = await openLive(0.87);
    await pass(600);
    book(0.09);
    for (let second = 0; second < 4; second++) {
      await pass(1000);
      expect(served()).toBeUndefined();
    }
    market.quoted = 0.09;
    await pass(2000);
    expect(served()).toBe(9);
  });

  test('unless the backend never hears of it: after a while the person decides', async () => {
    const { book, pass, served, asked } = await openLive(0.87);
    await pass(600);
    book(0.09);
    const perSecond: (number | undefined)[] = [];
    for (let second = 0; second < 20; second++) {
      await pass(1000);
      perSecond.push(served());
    }
    expect(perSecond.indexOf(87)).toBeGreaterThan(8);
    expect(served()).toBe(87);
    expect(asked()).toBeLessThan(15);
  });

  test('when the book hears of it late', async () => {
    const { market, book, pass, served } = await openLive(0.87);
    market.quoted = 0.09;
    await pass(2000);
    expect(served()).toBeUndefined();
    book(0.09);
    expect(served()).toBe(9);
  });
});

test('a quote whose limit reaches no offer is never offered, which is said after a while', async () => {
  const { book, pass, served, asked, error } = await openLive(0.09);
  await pass(600);
  book(0.87);
  for (let second = 0; second < 40; second++) {
    await pass(1000);
    expect(served()).toBeUndefined();
  }
  expect(error()).toMatchObject({ code: 'PREDICTION_PRICE_BOUND_INVALID' });
  expect(asked()).toBeLessThan(15);
});

const HIP4_TARGET = { kind: 'hip4_ioc', cloid: `0x${'1'.repeat(32)}`, shares: '11' } as const;

test.each<[string, Partial<PredictionPurchaseTerms>]>([
  ['whose shares are counted at a wide limit', { maximumPrice: '0.7', expectedShares: '14.28' }],
  ['of what is on offer, a part of the amount', { expectedShares: '4' }],
  ['with a wide limit on the exchange', { maximumPrice: '0.9', expectedShares: '19', target: HIP4_TARGET }],
  ['sized by that limit', { maximumPrice: '0.9', expectedShares: '11', target: HIP4_TARGET }],
])('a quote %s is a good one', async (_, terms) => {
  const { book, pass, served } = await openLive(0.5, terms);
  await pass(600);
  expect(served()).toBeDefined();
  book(0.49);
  expect(served()).toBeDefined();
});

test('without offers within the limit another quote is asked for when the book has others', async () => {
  const { prepare, book, pass, served, error } = await openLive(0.5);
  const refusal = Object.assign(new Error('Nobody sells'), { code: 'PREDICTION_LIQUIDITY_UNAVAILABLE' });
  prepare.mockRejectedValueOnce(refusal).mockRejectedValueOnce(refusal);
  await pass(600);
  expect(served()).toBeUndefined();
  await pass(1000);
  expect(error()).toBe(refusal);
  book(0.51);
  await pass(4500);
  expect(served()).toBe(50);
});

test('a price that moves a little renews the quote, which can be bought meanwhile', async () => {
  const { market, book, pass, served, asked } = await openLive(0.5);
  await pass(600);
  market.quoted = 0.51;
  book(0.51);
  expect(served()).toBe(50);
  await pass(4100);
  expect([served(), asked()]).toEqual([51, 2]);
  await pass(20_000);
  expect(asked()).toBe(2);
});
