import { readSafeNonce, reviewSafeHash } from '@/core/chains/venue/safeTransactions';
import type { ReviewedCalls } from '@/core/chains/venue/walletReviews';
import { readRecord } from '@/core/records';
import { Review } from '@/core/wallet/signing/review';
import { compareDomain } from '@/core/wallet/signing/typedDomain';
import { type KnownAccount, keyWanted } from './knownAccounts';
import type { LinkedPredictionAccount, LinkedTypedData } from './linkedAccountRecords';

/** For the proof that somebody owns a wallet. Its words are the backend's; no contract may hear them. */
export const reviewOwnershipProof = new Review<LinkedTypedData>(
  'ownership of accounts',
  ({ domain, types }) => {
    const { name, version, chainId } = domain as { name?: string; version?: string; chainId?: string };
    const ownWords = { name, version, ...(chainId && { chainId: Number(chainId) }) };
    return compareDomain({ domain, types }, ownWords);
  },
);

/**
 * Wallets that the venue made for an email address sign a hash over terms of its relay, which nobody tells the app. So
 * there is nothing to compare it with.
 */
export const signsRelayedHash = ({ walletType }: Pick<LinkedPredictionAccount, 'walletType'>): boolean =>
  walletType === 'magic_proxy';

/** For the hash of calls that the wallet of an account makes. `told` is what the backend says of the transaction. */
export async function reviewHash(
  { account, wallet, isLinkedHere, ownsSafe }: KnownAccount,
  reviewed: ReviewedCalls,
  told?: unknown,
): Promise<Review<string | Uint8Array>> {
  const nonce = await readSafeNonce(wallet);
  // A Safe stays one, whatever it is called.
  const isRelayed = nonce === undefined && !ownsSafe && signsRelayedHash(account);
  if (!isRelayed) return reviewSafeHash(reviewed, { nonce, ...readRecord(told) });
  if (!isLinkedHere) throw keyWanted(account);
  return relayedHash;
}

const relayedHash = new Review<string | Uint8Array>('relayed transaction', (message) => [
  (typeof message === 'string' || message.length !== 32) && 'no hash',
]);
