import { act, renderHook } from '@testing-library/react';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import { type PurchaseWish, preparePurchase } from './preparePurchase';
import { attemptWith } from './purchase.fixture';
import { usePurchaseQuote } from './usePurchaseQuote';

jest.mock('./preparePurchase', () => ({
  ...jest.requireActual('./preparePurchase'),
  preparePurchase: jest.fn(),
}));
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const WISH: PurchaseWish = { platform: 'polymarket', marketId: '0xmarket', outcomeTokenId: '71' };
const LOST = new Error('Network request failed');

/** Each answer is a quote for this long, or a failure. */
async function open(...answers: (number | Error)[]) {
  const prepare = jest.mocked(preparePurchase).mockReset();
  prepare.mockImplementation(async () => {
    const answer = answers.shift() ?? LOST;
    if (answer instanceof Error) throw answer;
    const expiresAt = new Date(Date.now() + answer).toISOString();
    const attempt = attemptWith({ executionExpiresAt: expiresAt });
    return { ...attempt, expiresAt } as PredictionPurchasePreparation;
  });
  const { result } = renderHook(() => usePurchaseQuote('key', WISH, '0xowner'));
  return {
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
