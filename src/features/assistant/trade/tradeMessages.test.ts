import { TradingSetupRequiredError } from '@/core/trading/orders/orderErrors';
import {
  assistantOrderMinimumMessage,
  assistantPreviewUnavailableMessage,
  getAssistantTradeErrorMessage,
  humanizeTradeMissingFields,
  requiresQuoteRefresh,
} from './tradeMessages';

test.each([
  [undefined, 'the missing details'],
  [['colour'], 'the missing details'],
  [['sizeUnit', 'amount'], 'the amount (Value or Shares)'],
  [['side', 'limitPrice'], 'Buy direction and the limit price'],
  [
    ['amount', 'orderStrategy', 'limitPrice'],
    'the amount (Value or Shares), Buy now or Set a price and the limit price',
  ],
])('%j is missing', (fields, words) => {
  expect(humanizeTradeMissingFields(fields)).toBe(words);
});

test.each([
  ['market', 'value', 0.9999999995, 0.5, null],
  ['market', 'value', 0.99, 0.5, 'Market orders start at $1.'],
  ['market', 'shares', 3, 0.5, null],
  ['market', 'shares', 1, 0.5, 'Market orders start at $1.'],
  ['limit', 'shares', 5, 0.5, null],
  ['limit', 'value', 2, 0.5, 'Limit orders require at least 5 shares, about $2.50 at this price.'],
  ['limit', 'value', Number.NaN, 0.5, null],
  // At a price that nobody asks for yet, it waits.
  ['limit', 'shares', 5, 0.1, null],
  ['limit', 'shares', 5, 0.15, 'Orders that fill at once start at $1.'],
  ['limit', 'shares', 7, 0.15, null],
] as const)('%s order of %s %d at %d', (mode, unit, amount, price, message) => {
  expect(
    assistantOrderMinimumMessage({ mode, unit, amount, price, minimumLimitShares: 5, bestAsk: 0.12 }),
  ).toBe(message);
});

const nested = (depth: number, text: string): unknown =>
  depth === 0 ? text : new Error('', { cause: nested(depth - 1, text) });

test.each([
  [nested(3, 'Quote expired'), 'The live quote changed. Refresh the review before signing.'],
  [nested(5, 'Quote expired'), 'Fallback'],
  [{ error: { code: 'PLATFORM_CREDS_MISSING' } }, /one-time secure authorization/],
  [{ data: 'Trading restricted in your region' }, /current region/],
  [new Error(' Insufficient balance. You need $5. '), 'Insufficient balance. You need $5.'],
  [new TradingSetupRequiredError(new Error('Re-import this wallet')), 'Re-import this wallet'],
  [{ status: 500, ok: false }, 'Fallback'],
  [undefined, 'Fallback'],
])('an error is told in words', (error, message) => {
  const told = getAssistantTradeErrorMessage(error, 'Fallback');
  if (typeof message === 'string') expect(told).toBe(message);
  else expect(told).toMatch(message);
});

test('only an old quote asks for a new review', () => {
  expect(requiresQuoteRefresh({ code: 'REFRESH_EXECUTION_PREVIEW' })).toBe(true);
  expect(requiresQuoteRefresh(new Error('The quote has changed'))).toBe(true);
  expect(requiresQuoteRefresh(new Error('Le prix a expiré', { cause: 'refresh_execution_preview' }))).toBe(
    true,
  );
  expect(requiresQuoteRefresh(new Error('Your plans have changed'))).toBe(false);
});

test('a preview that cannot be executed says why', () => {
  const say = (reason: string | null, minimumShares?: number, minimumCost?: number) =>
    assistantPreviewUnavailableMessage({ reason, minimumShares, minimumCost });
  expect(say('BELOW_MIN_ORDER_SIZE', 5, 2.5)).toBe(
    'This market requires at least 5 shares (about $2.50 at the current ask).',
  );
  expect(say('BELOW_MIN_ORDER_SIZE')).toBe('This amount is below the market’s minimum order size.');
  expect(say('ORDERBOOK_STALE')).toMatch(/orderbook is not ready/);
  expect(say(null)).toBe('An executable quote is not available for this order.');
});
