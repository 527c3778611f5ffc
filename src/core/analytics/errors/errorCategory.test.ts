import { analyticsErrorCategory } from './errorCategory';

test.each([
  [new Error('User rejected the transfer of funds'), 'cancelled_or_rejected'],
  ['Request timeout', 'timeout'],
  ['Network timed out', 'timeout'],
  ['Network request failed', 'network'],
  ['Insufficient balance', 'insufficient_funds'],
  ['Session expired', 'authentication'],
  ['Unauthorised', 'authentication'],
  ['rate-limit reached', 'rate_limited'],
  ['Status 429', 'rate_limited'],
  ['Below the minimum', 'validation'],
  ['Something else', 'unknown'],
  [{ message: 'Request timeout' }, 'unknown'],
  [undefined, 'unknown'],
])('%s is of the kind %s', (error, category) => {
  expect(analyticsErrorCategory(error)).toBe(category);
});
