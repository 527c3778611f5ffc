import { APPROVALS } from '@sandbox/world/venue/approvals.ts';
import {
  hashSafeTransaction,
  safeTransactionOf,
  type VenueCall,
} from '@sandbox/world/venue/safeTransactions.ts';
import { findUnnoticed } from '@test/alterFields';
import type { Hex } from 'viem';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { venueApprovals } from '@/core/chains/venue/walletReviews';
import type { KnownAccount } from './knownAccounts';
import { reviewHash } from './linkedReviews';
import { bytesOfHash } from './signer/linkedPredictionAccountSigner';

/** The Safe's node answers at once, and nobody waits before asking it again: thousands of answers are compared here. */
jest.mock('@/core/chains/delay', () => ({ delay: async () => undefined }));
beforeEach(() => {
  jest
    .spyOn(polygonService, 'getOwnNode')
    .mockReturnValue({ call: async () => `0x${'0'.repeat(64)}` } as never);
});
afterEach(() => jest.restoreAllMocks());

const SAFE: Hex = '0x1111111111111111111111111111111111111111';
const known = { wallet: SAFE, ownsSafe: true, account: { walletType: 'safe' } } as KnownAccount;

/** One of cash and one of shares. */
const calls = [APPROVALS[0], APPROVALS[7]] as VenueCall[];
const { data: _, ...terms } = safeTransactionOf(calls, 0);
const ANSWER = { calls, terms };

test('of the approvals that set a linked Safe up, nothing that costs anything may differ', async () => {
  async function isSigned(change: (answer: unknown) => unknown) {
    const altered = change(ANSWER) as typeof ANSWER;
    const { data } = safeTransactionOf(altered.calls, 0);
    const transaction = { ...altered.terms, data };
    // Whoever alters the transaction alters its hash, too.
    const hash = bytesOfHash(hashSafeTransaction(SAFE, transaction));
    const review = await reviewHash(known, venueApprovals(SAFE), { safeTransaction: transaction });
    return review.pass(hash).then(
      () => true,
      () => false,
    );
  }
  expect(await findUnnoticed(ANSWER, isSigned)).toEqual([
    // The venue may do less.
    'less calls.0.data.2',
    'less calls.1.data.2',
    // A delegated call sends no coins, and there is no third kind of call.
    'more terms.value',
    'more terms.operation',
    // Without a price for gas, nobody is paid for it.
    'more terms.safeTxGas',
    'more terms.baseGas',
    'other terms.gasToken',
    'other terms.refundReceiver',
    'other terms.gasToken and terms.refundReceiver',
  ]);
});
