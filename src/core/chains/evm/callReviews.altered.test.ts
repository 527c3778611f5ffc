/*
 * Checks that a review notices when a transaction differs from what was agreed. Each row pairs a
 * review with a transaction that fits it; findUnnoticed gets the transaction and a yes-or-no check
 * built on review.pass, and its result must equal the row's list.
 */
import { findUnnoticed } from '@test/alterFields';
import type { EvmTransactionRequest } from '@/core/wallet/mpc/evm/transaction';
import { encodeApprove, encodeTransfer } from './abi';
import { type EvmReview, onlyApproval, onlyCall, onlyTokenTransfer } from './callReviews';

const [TOKEN, FRIEND] = ['1', '2'].map((digit) => `0x${digit.repeat(40)}`) as [string, string];

// The last column lists the changes that still pass. Only the approval has one: onlyApproval
// refuses amounts above the agreed one, so a smaller allowance gets through.
test.each<[string, EvmReview, () => unknown, string[]]>([
  [
    'a call',
    onlyCall({ to: FRIEND, value: '25', data: '0x12345678', chainId: 56 }),
    () => ({ to: FRIEND, value: '25', data: '0x12345678', chainId: 56 }),
    [],
  ],
  [
    'a transfer of a token',
    onlyTokenTransfer(TOKEN, FRIEND, 25n),
    async () => ({ to: TOKEN, value: '0', data: await encodeTransfer(FRIEND, 25n) }),
    [],
  ],
  [
    'an approval of a token',
    onlyApproval(TOKEN, FRIEND, 25n),
    async () => ({ to: TOKEN, value: '0', data: await encodeApprove(FRIEND, 25n) }),
    ['less data.2'],
  ],
])('of %s, nothing else may differ', async (_, review, write, unnoticed) => {
  const transaction = await write();
  const isSigned = (change: (transaction: unknown) => unknown) =>
    review.pass(change(transaction) as EvmTransactionRequest).then(
      () => true,
      () => false,
    );
  expect(await findUnnoticed(transaction, isSigned)).toEqual(unnoticed);
});
