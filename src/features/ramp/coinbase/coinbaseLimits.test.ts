import * as v from 'valibot';
import { CoinbaseEligibilitySchema } from '@/core/sdk/funding/rampRecords';
import { t } from '@/ui/language';
import { getCoinbaseAmountLimitState } from './coinbaseLimits';

test.each<[string, object, number, string[], string | undefined]>([
  ['nothing known', {}, 20, [], undefined],
  [
    'below the minimum',
    { amountLimits: { currency: 'USD', min: '25.5', max: 500 } },
    20,
    ['Coinbase range $25.50 - $500'],
    'Coinbase minimum is $25.50',
  ],
  [
    'above the maximum',
    { amountLimits: { max: 500 } },
    501,
    ['Coinbase range No minimum - $500'],
    'Coinbase maximum is $500',
  ],
  [
    'above what the week leaves',
    { limits: [{ currency: 'EUR' }, { remaining: '100', limit: 500, currency: 'USD' }] },
    150,
    ['Weekly remaining $100'],
    'Your Coinbase weekly remaining limit is $100',
  ],
  [
    'null is no limit',
    { amountLimits: { min: null, max: null, userRemaining: null }, limits: [{ remaining: null, limit: 5 }] },
    20,
    ['Coinbase range $0 - No maximum'],
    undefined,
  ],
  [
    'Coinbase’s own word',
    { amountLimits: { min: 10 }, requiredSteps: ['adjust_amount'] },
    20,
    ['Coinbase range $10 - No maximum'],
    'This amount is outside Coinbase limits',
  ],
])('%s', (_name, answer, amount, lines, blockingMessage) => {
  const eligibility = v.parse(CoinbaseEligibilitySchema, answer);
  expect(getCoinbaseAmountLimitState(eligibility, amount, 'USD', t)).toEqual({ lines, blockingMessage });
});
