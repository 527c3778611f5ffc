import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import type { RampQuote } from '@/features/ramp/quotes/rampQuote';
import {
  formatCashOutAmount,
  formatCashOutDestination,
  formatCashOutFiat,
  formatCashOutLimits,
} from './cashOutFormatters';
import {
  buildCashOutBreakdown,
  readCashOutPayoutQuote,
  validateCashOutAmount,
  withCosts,
} from './cashOutModel';
import {
  addBusinessDays,
  buildCashOutTimeline,
  cashOutProgress,
  getCashOutExpectedArrival,
} from './cashOutProgress';

test.each([
  [20, 20, 'ok'],
  [19.99, 50, 'below-minimum'],
  [5000, 9000, 'ok'],
  [5000.01, 9000, 'above-maximum'],
  [10, 5, 'insufficient'],
  [0, 5, 'empty'],
  [-1, 5, 'empty'],
  [Number.NaN, 5, 'empty'],
])('%s of %s available is %s', (amount, available, status) => {
  expect(validateCashOutAmount(amount, available)).toBe(status);
});

test('of cash there has to be a little more than reaches the bank', () => {
  expect([0, 20, 25, 100].map(withCosts)).toEqual([1, 21, 26, 102]);
});

test('amounts, limits and accounts are written for people', () => {
  expect([formatCashOutLimits(), formatCashOutLimits(20.5)]).toEqual([
    'Min $20 · Max $5,000 a day',
    'Min $20.50 · Max $5,000 a day',
  ]);
  expect([formatCashOutAmount(25.5, 'wallet_usdc'), formatCashOutAmount(2500, 'cash')]).toEqual([
    '25.50 USDC',
    '$2,500.00',
  ]);
  expect([formatCashOutAmount(Number.NaN, 'cash'), formatCashOutLimits(Number.NaN)]).toEqual([
    '$0.00',
    'Min $0 · Max $5,000 a day',
  ]);
  expect([formatCashOutFiat(12.5, 'EUR'), formatCashOutFiat(Number.NaN)]).toEqual(['€12.50', '$0.00']);
  expect([
    formatCashOutDestination('****6789', null),
    formatCashOutDestination('89', ' ACH '),
    formatCashOutDestination(null, null),
  ]).toEqual(['Bank …6789', 'ACH', 'Your bank']);
});

test('a quote prices a payout in its own currency only', () => {
  const quote = (breakdown: object, more: object = {}) =>
    ({ fiatCurrency: 'usd', fiatAmount: 48, breakdown, ...more }) as RampQuote;
  const receive = { amount: '47.5', currency: 'USD' };
  expect(
    readCashOutPayoutQuote(quote({ receive, totalFees: { amount: '0.5', currency: 'USD' } }), 'USD'),
  ).toEqual({
    payoutAmount: 47.5,
    payoutCurrency: 'USD',
    payoutFeeAmount: 0.5,
  });
  expect(readCashOutPayoutQuote(quote({ totalFees: { amount: '0.5', currency: 'EUR' } }), 'USD')).toEqual({
    payoutAmount: 48,
    payoutCurrency: 'USD',
    payoutFeeAmount: null,
  });
  for (const other of [
    quote({ receive: { ...receive, currency: 'EUR' } }),
    quote({ receive: { ...receive, amount: '0' } }),
    quote({ receive }, { fiatCurrency: 'EUR' }),
    undefined,
  ]) {
    expect(readCashOutPayoutQuote(other, 'USD')).toBeNull();
  }
});

test('the money of a cash-out adds up', () => {
  expect(buildCashOutBreakdown({ source: 'wallet_usdc', amountUsd: 50, payoutAmount: 48 })).toMatchObject({
    usdcAmount: 50,
    relayFeeUsd: null,
    payoutFeeAmount: 2,
    payoutUsd: 48,
  });
  expect(
    buildCashOutBreakdown({ amountUsd: 50, usdcAmount: 49.5, payoutAmount: 41, payoutCurrency: 'EUR' }),
  ).toMatchObject({ relayFeeUsd: 0.5, payoutFeeAmount: null, moonPayFeeUsd: null, payoutUsd: null });
});

const record = (more: object): CashOutStatus =>
  ({ state: 'owed', request: { source: 'cash' }, legs: {}, ...more }) as CashOutStatus;

test.each<[number, object]>([
  [0, { legs: { consolidation: {} } }],
  [1, { legs: { consolidation: { creditedAt: 'now' } } }],
  [2, { legs: { transfer: { sourceTxHash: '0x1' } } }],
  [3, { request: { source: 'wallet_usdc' } }],
  [4, { legs: { payout: { providerOrderId: 'order' } } }],
  [5, { legs: { payout: { depositTxHash: '0x1' } } }],
  [5, { state: 'sent' }],
  [6, { state: 'settled' }],
])('level %s', (level, fields) => {
  expect(cashOutProgress(record(fields))).toBe(level);
});

test('a failed cash-out shows where it stopped', () => {
  const steps = buildCashOutTimeline({
    stage: 'failed',
    progress: 2,
    hasConsolidation: true,
    reason: 'Closed',
  });
  expect(steps.map(({ key, state, detail }) => [key, state, detail])).toEqual([
    ['consolidating', 'done', 'Your cash is together'],
    ['prepared', 'failed', 'Closed'],
    ['sent', 'pending', 'Not started'],
    ['paid', 'pending', 'Not started'],
  ]);
  const fromWallet = buildCashOutTimeline({ stage: 'sent', progress: 5, source: 'wallet_usdc' });
  expect(fromWallet.map(({ key, state }) => [key, state])).toEqual([
    ['sent', 'done'],
    ['paid', 'pending'],
  ]);
});

test('banks rest at weekends', () => {
  // From Monday on.
  const arrivals = [2, 3, 4, 5, 6, 7, 8].map((day) => addBusinessDays(new Date(2026, 2, day), 3).getDate());
  expect(arrivals).toEqual([5, 6, 9, 10, 11, 11, 11]);
  expect(getCashOutExpectedArrival(new Date(2026, 1, 27))).toBe('Mar 4');
});
