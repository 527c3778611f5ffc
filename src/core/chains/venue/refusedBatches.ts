import { findRefused } from '@/core/refusals';
import { translate } from '@/core/translate';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { closeNonces, openNonce, readOpenNonces } from '../evm/openNonces';
import { readTokenCall } from '../evm/readTokenCall';
import { hasTokenPayment, type TokenPayment } from '../evm/tokenPayments';
import { POLYMARKET_CHAIN_ID } from './polymarket';
import { readSafeNonce } from './safeTransactions';
import type { VenueWalletCall } from './walletCalls';
import { isOwnConversion } from './walletReviews';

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

interface RefusedBatch {
  nonce: string;
  /** In seconds since the epoch. What an older wallet signs never runs out. */
  deadline?: number;
  calls: readonly VenueWalletCall[];
}

/** True when a transaction that was refused has not been made. From now on it can't count beside the next one. */
export async function isSurelyRefused(
  wallet: string | undefined,
  { nonce, ...batch }: RefusedBatch,
  askBackend: AskBackend,
): Promise<boolean> {
  const payment = await describePayment(wallet, batch).catch(() => undefined);
  if ((await findUse(wallet, nonce, askBackend)) !== 'not there') return false;
  // What only changes the kind of their own cash costs nobody anything, however late.
  const isPayment = !batch.calls.every((call) => isOwnConversion(call, wallet));
  if (isPayment) openNonce(senderOf(wallet), { nonce: Number(nonce), payment });
  return true;
}

/** The selector of a token's call, and its two arguments. Relay may add the name of its request. */
const CALL_LENGTH = 10 + 2 * 64;

/** By this the payment is found if it is made after all. Undefined where nobody can tell what the calls pay. */
async function describePayment(
  from: string | undefined,
  { calls, deadline }: Pick<RefusedBatch, 'calls' | 'deadline'>,
): Promise<TokenPayment | undefined> {
  const paying = calls.findLast(({ data }) => readTokenCall(data.slice(0, CALL_LENGTH)));
  const call = paying && readTokenCall(paying.data.slice(0, CALL_LENGTH));
  if (!from || !call) return undefined;
  const { number: fromBlock, timestamp } = await (await getOwnNode()).getLatestBlock();
  return {
    token: paying.to,
    from,
    ...(call.does === 'transfer' && { to: call.to, amount: String(call.amount) }),
    fromBlock,
    // Polygon makes no more than one block each second.
    ...(deadline !== undefined && { toBlock: fromBlock + Math.max(deadline - timestamp, 0) }),
  };
}

const getOwnNode = async () => (await import('../evm/PolygonService')).polygonService.getOwnNode();

/** False where another use of the wallet has had the number: then nothing was paid, and nobody has to hear of it. */
async function mayBePaid(payment: TokenPayment | undefined): Promise<boolean> {
  if (!payment) return true;
  const node = await getOwnNode();
  const { kind } = await findRefused(async () => (await hasTokenPayment(node, payment)) || undefined, LAG_MS);
  return kind !== 'not there';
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
  const isLate = await mayBePaid(refused.payment);
  closeNonces(sender, refused.nonce + 1);
  if (isLate) throw new LateArrivalError();
}

/** For a number that was signed again: whatever was refused with it can't count any more. */
export const endTurn = (wallet: string | undefined, nonce: string): void =>
  closeNonces(senderOf(wallet), Number(nonce) + 1);
