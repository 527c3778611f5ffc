/*
 * Alters the calls and the terms of a relayed transaction and collects the changes that its review
 * lets through. Each altered answer is encoded and hashed anew before reviewRelayedHash sees it,
 * so a refusal has to come from the content and not from a stale hash. What still passes must
 * match a pattern in HARMLESS.
 */
import { APPROVALS } from '@sandbox/world/venue/approvals.ts';
import { hashRelayedTransaction, relayedTransactionOf } from '@sandbox/world/venue/relayedTransactions.ts';
import { findUnnoticed } from '@test/alterFields';
import type { Hex } from 'viem';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { cashPayment, venueApprovals } from '@/core/chains/venue/walletReviews';
import { callOf } from './linked.fixture';
import { reviewRelayedHash } from './relayedTransactions';
import { bytesOfHash } from './signer/linkedPredictionAccountSigner';

/** The node answers at once, and nobody waits before asking it again: hundreds of answers are compared here. */
jest.mock('@/core/chains/delay', () => ({ delay: async () => undefined }));
beforeEach(() => {
  // Every call gets one zero word, which readNonce turns into '0', the same 0 that the
  // transactions below are built with.
  jest
    .spyOn(polygonService, 'getOwnNode')
    .mockReturnValue({ call: async () => `0x${'0'.repeat(64)}` } as never);
});
afterEach(() => jest.restoreAllMocks());

const OWNER: Hex = '0x1111111111111111111111111111111111111111';
const WALLET: Hex = '0x2222222222222222222222222222222222222222';
const RECIPIENT: Hex = '0x4444444444444444444444444444444444444444';
const payment = cashPayment({ subject: 'move', wallet: WALLET, recipient: RECIPIENT, most: 2_500_000n });

const HARMLESS = [
  // Less than was reviewed.
  /^less calls\.\d\.data\.2$/,
  // The venue pays its relay. Another's has no power over its wallets.
  /^\w+ terms\.(transactionFee|gasPrice|gasLimit|relayHub|relay)$/,
];

test.each([
  ['approvals', venueApprovals(WALLET), APPROVALS.slice(6, 8)],
  ['a payment', payment, [callOf('transfer', RECIPIENT, 2_500_000n)]],
])('of %s that a relay is to send, nothing that costs anything may differ', async (_, reviewed, calls) => {
  // The encoded data is left out of the terms because isSigned builds it again from the altered
  // calls.
  const { data: __, ...terms } = relayedTransactionOf(OWNER, calls, 0);
  const answer = { calls, terms };
  async function isSigned(change: (answer: unknown) => unknown) {
    const altered = change(answer) as typeof answer;
    // Encoding stands inside the try as well: a change that cannot even be encoded counts as
    // refused.
    try {
      const { data } = relayedTransactionOf(OWNER, altered.calls, 0);
      const told = { ...altered.terms, data };
      // Whoever alters the transaction alters its hash, too.
      await reviewRelayedHash(reviewed, OWNER, told).pass(bytesOfHash(hashRelayedTransaction(told)));
      return true;
    } catch {
      return false;
    }
  }
  const unnoticed = await findUnnoticed(answer, isSigned);
  // Shows that changes were really tried and passed, since an empty list would satisfy the next
  // line by itself.
  expect(unnoticed).toContain('more terms.gasLimit');
  expect(unnoticed.filter((name) => !HARMLESS.some((like) => like.test(name)))).toEqual([]);
});
