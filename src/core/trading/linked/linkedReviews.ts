import { isEvmAddress } from '@/core/chains/evm/address';
import { readSafeNonce, reviewSafeHash } from '@/core/chains/venue/safeTransactions';
import type { ReviewedCalls } from '@/core/chains/venue/walletReviews';
import { readRecord } from '@/core/records';
import { Review } from '@/core/wallet/signing/review';
import { compareDomain } from '@/core/wallet/signing/typedDomain';
import { type KnownAccount, keyWanted } from './knownAccounts';
import type { LinkedPredictionAccount, LinkedTypedData } from './linkedAccountRecords';
import { areTermsTold, reviewRelayedHash } from './relayedTransactions';

/** For the proof that somebody owns a wallet. Its words are the backend's; no contract may hear them. */
export const reviewOwnershipProof = new Review<LinkedTypedData>(
  'ownership of accounts',
  ({ domain, types }) => {
    const { name, version, chainId } = domain as { name?: string; version?: string; chainId?: string };
    const ownWords = { name, version, ...(chainId && { chainId: Number(chainId) }) };
    return compareDomain({ domain, types }, ownWords);
  },
);

/** Wallets that the venue made for an email address sign the hash of what its relay may do. */
export const signsRelayedHash = ({ walletType }: Pick<LinkedPredictionAccount, 'walletType'>): boolean =>
  walletType === 'magic_proxy';

/** What the backend says of a transaction, beside the hash that is to be signed. */
interface ToldTerms {
  safeTransaction?: unknown;
  relayedTransaction?: unknown;
}

/** For the hash of calls that the wallet of an account makes. */
export async function reviewHash(
  { account, wallet, isLinkedHere, ownsSafe }: KnownAccount,
  reviewed: ReviewedCalls,
  { safeTransaction, relayedTransaction }: ToldTerms,
): Promise<Review<string | Uint8Array>> {
  const isRelayed = signsRelayedHash(account);
  const terms = readRecord(relayedTransaction);
  if (isRelayed && terms) return reviewRelayedHash(reviewed, account.signerAddress, terms);
  const nonce = await readSafeNonce(wallet);
  // A Safe stays one, whatever it is called, and obeys any hash that its owner signs.
  const isSafe = nonce !== undefined || ownsSafe;
  if (!isRelayed || isSafe || areTermsTold() || (await ownsVenueSafe(account.signerAddress))) {
    // About a hash that nobody can read, only the owner of what is called a Safe may decide.
    const { compareHash: _, ...strictly } = reviewed;
    return reviewSafeHash(isRelayed ? strictly : reviewed, { nonce, ...readRecord(safeTransaction) });
  }
  if (!isLinkedHere) throw keyWanted(account);
  return untoldHash;
}

/** There is nothing to compare it with. */
const untoldHash = new Review<string | Uint8Array>('relayed transaction', (message) => [
  (typeof message === 'string' || message.length !== 32) && 'no hash',
]);

/** Makes the venue's Safes, and says where somebody's is, or would be. */
const SAFE_FACTORY = '0xaacFeEa03eb1561C4e67d661e40682Bd20E3541b';

/** A key that owns a Safe signs no hash of which nothing is known: it could be the Safe's. */
async function ownsVenueSafe(owner = ''): Promise<boolean> {
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const data = `0xd600539a${owner.slice(2).toLowerCase().padStart(64, '0')}`;
  const safe = `0x${(await polygonService.getOwnNode().call({ to: SAFE_FACTORY, data })).slice(-40)}`;
  return !isEvmAddress(safe) || (await readSafeNonce(safe)) !== undefined;
}
