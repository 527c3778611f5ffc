import { TransactionOutcomeError } from '@/core/chains/outcome';
import { OwnerChangedError } from '@/core/session/owner';
import { failureRecord } from './failureRecord';

test.each([
  ['a refused request', new Error('Refused'), false],
  ['a sign-out while it was running', new OwnerChangedError(), true],
])('after %s, the record says whether something may have left', (_, failure, broadcast) => {
  expect(failureRecord(failure, 'Sorry')).toEqual({ success: false, error: 'Sorry', broadcast });
});

test('a transaction without a proven end keeps its hash', () => {
  const failure = new TransactionOutcomeError('Not confirmed', { txHash: '0xabc', outcome: 'unknown' });
  expect(failureRecord(failure, 'Sorry')).toMatchObject({ txHash: '0xabc', broadcast: true });
});
