import { isTooLate } from '@/core/chains/venue/walletReviews';
import { getDefaultAgentName } from '@/core/hyperliquid/agent/keys/agentWallet';
import { compareNonce, nextNonce } from '@/core/hyperliquid/nonces';
import { nameOrder, ORDER_EXPIRES_IN_MS } from '@/core/hyperliquid/orders/sentOrder';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import { isOrderBookFresh } from '@/core/realtime/orderBook/orderBookFreshness';
import { BACKEND_URL } from '@/core/sdk/environment';
import { isTransferPreparationExpired } from '@/core/trading/linked/transfers/transferRules';
import { timeLeftOf } from '@/core/trading/purchases/purchaseChecks';
import { getDraftProblem, needsFreshQuote } from '@/features/assistant/trade/reviewTrade';
import type { TradeReview } from '@/features/assistant/trade/tradeOrder';
import { shouldRefreshComboQuote } from '@/features/combos/execution/comboExecution';
import { hasUsableRampQuoteLifetime } from '@/features/ramp/quotes/rampQuote';
import { learnFromAnswer, learnServerTime, serverNow, signingNow } from './serverClock';

const PHONE = Date.parse('2026-05-04T12:00:00.000Z');
const MINUTE = 60_000;

beforeEach(() => jest.useFakeTimers({ now: PHONE }));
afterEach(() => {
  learnServerTime({ toldAt: Date.now(), askedAt: Date.now() });
  jest.useRealTimers();
});

const answer = (
  method: string,
  time: number,
  { url = `${BACKEND_URL}/api/x`, ...headers }: Record<string, string> = {},
) =>
  learnFromAnswer({
    url,
    method,
    askedAt: Date.now(),
    headers: new Headers({ date: new Date(time).toUTCString(), ...headers }),
  });

test('every answer of our own servers tells the time, to the second', () => {
  answer('POST', PHONE - 10 * MINUTE);
  expect(serverNow()).toBe(PHONE - 10 * MINUTE + 999);
  answer('GET', PHONE + 10 * MINUTE);
  expect(serverNow()).toBe(PHONE + 10 * MINUTE);
  answer('GET', PHONE - 10 * MINUTE, { 'cache-control': 'no-cache, max-age=0' });
  expect(serverNow()).toBe(PHONE - 10 * MINUTE + 999);
  answer('GET', PHONE + 10 * MINUTE);
  // It agrees with the clock: nothing moves.
  jest.setSystemTime(PHONE + 400);
  answer('POST', PHONE + 10 * MINUTE);
  expect(serverNow()).toBe(PHONE + 10 * MINUTE + 400);
});

test('an answer that was kept on the way, or is from elsewhere, does not set it back', () => {
  answer('GET', PHONE - 10 * MINUTE, { 'cache-control': 'private, max-age=900' });
  answer('GET', PHONE - 10 * MINUTE, { 'last-modified': new Date(0).toUTCString() });
  answer('POST', PHONE - 10 * MINUTE, { url: 'https://node.test/rpc' });
  answer('POST', PHONE - MINUTE, { age: '60' });
  expect(serverNow()).toBe(PHONE);
});

test('a false time of the server does not make signatures valid for years', () => {
  answer('POST', Date.parse('2099-01-01T00:00:00.000Z'));
  expect(signingNow()).toBe(PHONE + 24 * 60 * MINUTE);
  const seconds = Date.parse('2098-12-31T00:00:00.000Z') / 1000;
  expect(compareNonce(seconds * 1000)).toBeTruthy();
  expect(isTooLate(seconds)).toBe(true);
  // Phones may be wrong, too.
  for (const ahead of [-10 * MINUTE, 10 * MINUTE, -365 * 24 * 60 * MINUTE]) {
    answer('POST', PHONE + ahead);
    expect(Math.abs(signingNow() - PHONE - ahead)).toBeLessThan(1000);
  }
});

test('the app dates its own orders and actions by the server, however far behind the phone’s date is', () => {
  const ahead = 40 * 24 * 60 * MINUTE;
  answer('POST', PHONE + ahead);
  const dates = [
    nextNonce(),
    nameOrder('0x1').expiresAfter - ORDER_EXPIRES_IN_MS,
    Number(getDefaultAgentName().split(' ').at(-1)) - (180 * 24 - 1) * 60 * MINUTE,
  ];
  for (const date of dates) expect(Math.abs(date - PHONE - ahead)).toBeLessThan(1000);
  // One false answer does not spoil the actions after it.
  answer('POST', PHONE);
  expect(Math.abs(nextNonce() - PHONE)).toBeLessThan(1000);
  expect(nextNonce()).not.toBe(nextNonce());
});

const PURCHASE = {} as PredictionPurchasePreparation;
const reviewUntil = (expiresAtMs: number) =>
  ({ order: { strategy: 'MARKET' }, preview: { quoteId: 'quote', expiresAtMs } }) as TradeReview;

/** Whether something that the server made just now, and that it lets live for a minute, is still good. */
const judges: [what: string, isGood: (madeAt: number, endsAt: string) => boolean][] = [
  ['a purchase', (_, expiresAt) => timeLeftOf({ ...PURCHASE, expiresAt, executionExpiresAt: expiresAt }) > 0],
  ['a quote of the assistant', (madeAt) => !needsFreshQuote(reviewUntil(madeAt + MINUTE))],
  ['a draft of the assistant', (_, expiresAt) => getDraftProblem({ expiresAt }) === null],
  ['a quote for a combo', (_, expiresAt) => !shouldRefreshComboQuote({ expiresAt }, 'quote_ready')],
  ['an offer to buy crypto', (madeAt) => hasUsableRampQuoteLifetime(madeAt + MINUTE)],
  ['a transfer between accounts', (_, expiresAt) => !isTransferPreparationExpired({ expiresAt })],
  ['an order book', (madeAt) => isOrderBookFresh(madeAt)],
];

test.each(judges)('%s lives as long as the server says, whatever the phone’s clock', (_, isGood) => {
  for (const ahead of [10 * MINUTE, -10 * MINUTE]) {
    jest.setSystemTime(PHONE);
    const madeAt = PHONE + ahead;
    learnServerTime({ toldAt: madeAt, askedAt: PHONE });
    const endsAt = new Date(madeAt + MINUTE).toISOString();
    expect(isGood(madeAt, endsAt)).toBe(true);
    jest.setSystemTime(PHONE + MINUTE);
    expect(isGood(madeAt, endsAt)).toBe(false);
  }
});
