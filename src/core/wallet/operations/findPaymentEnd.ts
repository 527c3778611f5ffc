import type { GaslessService } from '@/core/sdk/chainPlatform/GaslessService';
import { serverNow } from '@/core/serverClock';

/**
 * By this a payment of the wallet can be found on an EVM chain. It is noted on the device before anything can leave
 * (`NoteTrace`): where there is none, nothing has left.
 */
interface PaymentTrace {
  txHash?: string;
  /** Of a transaction that the wallet itself sends. */
  nonce?: number;
  sponsorshipIntentId?: string;
  /** When the latest of this was noted, by the server's clock. */
  notedAt: number;
}

/** Those who know what became of it. */
interface PaymentWitnesses {
  gasless?: Pick<GaslessService, 'getEvmSponsorshipIntent'>;
  /** What the chain says of a transaction at this moment. */
  confirm(txHash: string): Promise<'confirmed' | 'failed' | 'unknown'>;
  /**
   * True when the chain has no trace of the wallet's own transaction. From then on it can't count beside another. Never true
   * of a sponsor's: the sponsor numbers its transactions itself, and may send one again. Undefined when the chain no longer
   * tells what became of a transaction.
   */
  giveUp(txHash: string): Promise<boolean | undefined>;
}

type PaymentEnd =
  { state: 'arrived' | 'reverted'; txHash: string } | { state: 'never sent'; txHash?: string };

/** By then no other tab, and no earlier run of the app, works on a payment of which nothing has been noted. */
export const ABANDONED_MS = 5 * 60_000;
/** What was signed, and then never sent, stays unknown to the chain. By now nothing of it is on its way any more. */
const FORGOTTEN_MS = 15 * 60_000;

/**
 * How a payment has ended that this run of the app is not working on; undefined while nobody can prove it. Only one that
 * has arrived keeps the same from being paid again.
 */
export async function findPaymentEnd(
  { txHash: known, sponsorshipIntentId, notedAt }: PaymentTrace,
  { gasless, confirm, giveUp }: PaymentWitnesses,
): Promise<PaymentEnd | undefined> {
  const age = serverNow() - notedAt;
  // The sponsor knows which transaction it is by now. What became of that, the chain knows best.
  const intent = sponsorshipIntentId
    ? await gasless?.getEvmSponsorshipIntent(sponsorshipIntentId).catch(() => undefined)
    : undefined;
  const txHash = intent?.txHash ?? known;
  if (!txHash) {
    const isOver = sponsorshipIntentId
      ? intent?.status === 'FAILED' || intent?.status === 'EXPIRED'
      : age >= ABANDONED_MS;
    return isOver ? { state: 'never sent' } : undefined;
  }
  const outcome = await confirm(txHash);
  if (outcome !== 'unknown') return { state: outcome === 'confirmed' ? 'arrived' : 'reverted', txHash };
  if (age < FORGOTTEN_MS || !(await giveUp(txHash))) return undefined;
  return { state: 'never sent', txHash };
}
