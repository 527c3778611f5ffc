import { NuvraPredictionsClient } from '@/core/predictions/NuvraPredictionsClient';
import type { PreparedOrder } from '@/core/predictions/trading/orders';
import { collectErrorText } from '@/core/refusals';
import { API_TIMEOUT, BACKEND_URL } from '@/core/sdk/environment';
import { createLinkedPredictionAccountsApi } from '../linked/linkedPredictionAccountsApi';
import {
  getDisplayErrorMessage,
  isAmbiguousSubmitTransportError,
  isMakerAddressBlockedForDepositFlow,
} from './errorReading';
import { createPreparedOrderPreviewKey, getUsablePreparedOrderPreview } from './orderPreview';
import { readCashInOrders, readFinalOrderStatus, readRestingOrders } from './orderRows';
import { startOrderRun, submitOrder } from './submission';
import { getOrderOutcome, readSubmitAnswer, type UnifiedOrderRequest } from './unifiedOrder';

const request: UnifiedOrderRequest = {
  marketId: '0xabc',
  outcomeTokenId: '7',
  side: 0,
  size: 10,
  price: 0.55,
  strategy: 'MARKET',
};

afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

type GetToken = () => Promise<string>;

test.each([
  [
    'managed',
    (getAccessToken: GetToken) => {
      const client = new NuvraPredictionsClient({
        baseUrl: BACKEND_URL,
        timeout: API_TIMEOUT,
        getAccessToken,
      });
      return client.submitOrder({ hash: '0xhash' } as never);
    },
  ],
  [
    'linked',
    (getToken: GetToken) =>
      createLinkedPredictionAccountsApi(getToken).submitOrder('account', 'preparation', '0x', 'key'),
  ],
])('an order of a %s account does not leave once nobody waits for it any more', async (_, submit) => {
  jest.useFakeTimers();
  const leave = jest.fn();
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (_address, init) => {
    init?.signal?.throwIfAborted();
    leave();
    return Response.json({ status: 'MATCHED' });
  });
  // As on a phone that was laid aside while the session was renewed.
  const submitted = submit(() => new Promise((resolve) => setTimeout(resolve, 45_000, 'token'))).catch(
    (error: unknown) => error,
  );
  await jest.advanceTimersByTimeAsync(45_000);
  expect(isAmbiguousSubmitTransportError(await submitted)).toBe(true);
  expect(leave).not.toHaveBeenCalled();
});

test('a submit is unknown after 30 seconds, and when its answer cannot be read', async () => {
  jest.useFakeTimers();
  const run = startOrderRun({ platform: 'polymarket', request, sdk: null, user: null });
  const submission = { orderId: '0xhash', idempotencyKey: 'my-key' };
  const answerAfter = (ms: number, answer: unknown) =>
    submitOrder(
      run,
      { ...submission, accountId: 'mpc' },
      () => new Promise((resolve) => setTimeout(resolve, ms, answer)),
    ).catch((error) => error);
  const results = Promise.all([
    answerAfter(29_999, { status: 'MATCHED', orderId: '' }),
    answerAfter(30_001, { status: 'MATCHED' }),
    answerAfter(1, null),
  ]);
  await jest.advanceTimersByTimeAsync(31_000);
  const unknown = { name: 'OrderSubmissionUnknownError', ...submission };
  expect(await results).toMatchObject([
    { orderId: '0xhash', orderHash: '0xhash', status: 'MATCHED' },
    unknown,
    unknown,
  ]);
});

test.each([
  [new TypeError('Failed to fetch'), true],
  ['gone', true],
  [{ status: 0, code: 'NETWORK_UNAVAILABLE' }, true],
  [{ status: 502, code: 'INVALID_RESPONSE' }, true],
  [{ status: 424, error: { code: 'upstream_error' } }, true],
  [{ status: 400, error: { message: 'The exchange timed out' } }, true],
  [{ code: 'ORDER_REJECTED_RETRYABLE', message: 'timeout' }, false],
  [{ status: 429 }, false],
])('a submit that fails with %j may have gone through: %s', (error, expected) => {
  expect(isAmbiguousSubmitTransportError(error)).toBe(expected);
});

test.each([
  ['MARKET', 'matched', undefined, 'filled'],
  ['MARKET', 'MATCHED', 'UNFILLED', 'unfilled'],
  ['MARKET', 'UNMATCHED', undefined, 'unfilled'],
  ['MARKET', 'DELAYED', 'UNFILLED', 'pending'],
  ['MARKET', undefined, undefined, 'pending'],
  ['MARKET', 'CANCELLED', 'PARTIALLY_FILLED', 'partially_filled'],
  ['LIMIT', 'LIVE', undefined, 'resting'],
  ['LIMIT', 'CANCELLED', 'UNFILLED', 'unfilled'],
  ['LIMIT', 'ORDER_STATUS_LIVE', 'UNFILLED', 'resting'],
  ['LIMIT', 'ORDER_STATUS_CANCELED_MARKET_RESOLVED', undefined, 'unfilled'],
  ['LIMIT', 'INVALID', 'PARTIALLY_FILLED', 'partially_filled'],
  ['MARKET', 'FAILED', undefined, 'rejected'],
  ['MARKET', 'FAILED', 'UNFILLED', 'rejected'],
  // Its trade can still be confirmed.
  ['LIMIT', 'FAILED', 'FILLED', 'pending'],
] as const)('a %s order with status %s and receipt %s is %s', (strategy, status, state, outcome) => {
  const result = readSubmitAnswer({ status, fillReceipt: state && { state } }, '0xhash');
  expect(getOrderOutcome(result, strategy)).toBe(outcome);
});

test('errors are read through their causes, five deep', () => {
  const chain = [5, 4, 3, 2, 1].reduce((cause, level) => new Error(`e${level}`, { cause }), new Error('e6'));
  expect(collectErrorText(chain)).toBe('e1 e2 e3 e4 e5');
  const nested = {
    error: { details: { upstream: 'Maker address not allowed, use the deposit wallet flow' } },
  };
  expect(isMakerAddressBlockedForDepositFlow(nested)).toBe(true);
  expect(
    [{ message: ' ', error: { message: ' No match ' } }, { status: 500 }].map(getDisplayErrorMessage),
  ).toEqual(['No match', 'Failed to place order.']);
});

test('a held preparation serves only the same order and quote, until it expires', () => {
  const key = createPreparedOrderPreviewKey(request);
  expect(key).toBe('["0xabc",0,null,10,0.55,null,"MARKET",null,null]');
  const preparedOrder = { hash: '0xhash' } as PreparedOrder;
  const held = { key, quoteId: 'q', quotedAtMs: 0, expiresAtMs: 1000, preparedOrder };
  expect([
    getUsablePreparedOrderPreview(held, request, 'q', 999),
    getUsablePreparedOrderPreview(held, request, 'q', 1000),
    getUsablePreparedOrderPreview(held, request, 'other', 0),
    getUsablePreparedOrderPreview(held, { ...request, slippageBps: 500 }, 'q', 0),
  ]).toEqual([preparedOrder, null, null, null]);
});

test.each([
  ['CANCELLED', 'cancelled'],
  ['ORDER_STATUS_CANCELED', 'cancelled'],
  ['CANCELED_MARKET_RESOLVED', 'cancelled'],
  ['INVALID', 'cancelled'],
  ['ORDER_STATUS_MATCHED', 'filled'],
  ['ORDER_STATUS_LIVE', undefined],
])('an order that is %s stands as %s', async (status, end) => {
  const standing = { orderId: 'a', status, originalShares: 10, matchedShares: end === 'filled' ? 10 : 4 };
  expect(readFinalOrderStatus(standing, 'a')?.status).toBe(end);
  const listed = { ...standing, side: 'BUY', price: 0.4, tokenId: '1' };
  expect(readRestingOrders([listed])).toHaveLength(end ? 0 : 1);
  // What has ended holds no cash back.
  expect(readCashInOrders([listed])).toBe(end ? 0n : 2_400_000n);
});

test('an order is filled only when all its shares are, and only its own status counts', () => {
  const read = (originalShares: number, matchedShares: number, orderId = 'a') =>
    readFinalOrderStatus({ orderId, status: 'MATCHED', originalShares, matchedShares }, 'a');
  expect([read(10, 6), read(0, 0), read(10, 10)]).toEqual([null, null, { status: 'filled', filledSize: 10 }]);
  expect(() => read(10, 10, 'b')).toThrow('Order status identity mismatch');
});
