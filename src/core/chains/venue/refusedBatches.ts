import { findRefused } from '@/core/refusals';
import { translate } from '@/core/translate';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { closeNonces, openNonce, readOpenNonces } from '../evm/openNonces';
import { POLYMARKET_CHAIN_ID } from './polymarket';
import { readSafeNonce } from './safeTransactions';

/**
 * Whoever refuses a signed transaction of a wallet on the venue may have kept it. So the next one has to take its number,
 * until the app's own node shows that it is used: then only one of the two can ever count.
 */
const senderOf = (wallet = '') => ({ chainId: POLYMARKET_CHAIN_ID, address: wallet });

/** Five blocks of Polygon. */
const LAG_MS = 10_000;

/** A payment that was called refused may have been made. Nothing has been signed since. */
export class LateArrivalError extends Error {
  override name = 'LateArrivalError';
  constructor() {
    super(
      translate(
        'wallet.mayHaveArrived',
        'An earlier payment that was refused may have gone out after all. Nothing was sent now. Check your balance before you send again.',
      ),
    );
  }
}

type AskBackend = () => Promise<string>;

/** Whether a number is used by now. Of a wallet that doesn't tell its next one, the backend has to. */
async function findUse(wallet: string | undefined, nonce: string, askBackend: AskBackend) {
  const { kind } = await findRefused(async () => {
    const next = (wallet && (await readSafeNonce(wallet))) || (await askBackend());
    return BigInt(next) > BigInt(nonce) || undefined;
  }, LAG_MS);
  return kind;
}

/** True when a transaction that was refused has not been made. From now on it can't count beside the next one. */
export async function isSurelyRefused(
  wallet: string | undefined,
  nonce: string,
  askBackend: AskBackend,
): Promise<boolean> {
  if ((await findUse(wallet, nonce, askBackend)) !== 'not there') return false;
  openNonce(senderOf(wallet), { nonce: Number(nonce) });
  return true;
}

/**
 * Lets a transaction with this number be signed. Fails, once, when an earlier one may have counted: the person may be about
 * to pay again.
 */
export async function takeTurn(
  wallet: string | undefined,
  nonce: string,
  askBackend: AskBackend,
): Promise<void> {
  const sender = senderOf(wallet);
  const [refused] = readOpenNonces(sender);
  if (!refused || String(refused.nonce) === nonce) return;
  if ((await findUse(wallet, String(refused.nonce), askBackend)) !== 'there') {
    throw new NotReviewedError('turn of a venue wallet', [`nonce ${nonce} instead of ${refused.nonce}`]);
  }
  closeNonces(sender, refused.nonce + 1);
  throw new LateArrivalError();
}

/** For a number that was signed again: whatever was refused with it can't count any more. */
export const endTurn = (wallet: string | undefined, nonce: string): void =>
  closeNonces(senderOf(wallet), Number(nonce) + 1);
