import { serverNow } from '@/core/serverClock';
import { chainIdMap } from '@/features/deposit/entry/depositDestinations';
import { t } from '@/ui/language';
import { confirmSubmittedTransaction, findTransactionTrace } from './confirmTransaction';
import type { SentRelayTransfer } from './relayOutcome';

/** Relay gives back what reaches it this late, so that the same transfer can be sent anew. */
const ABANDONED_MS = 15 * 60_000;

/** By then, what has not left by itself can't arrive any more. */
export const isOverdue = ({ startedAt }: Pick<SentRelayTransfer, 'startedAt'>): boolean =>
  startedAt !== undefined && serverNow() - startedAt >= ABANDONED_MS;

interface Payment extends SentRelayTransfer {
  originChainId: number;
  /** Relay's latest. */
  status?: string;
}

/**
 * Why a transfer was surely never paid, if that is so. Relay may be late to notice a payment, so its word alone is not
 * enough: what the network has taken has left.
 */
export async function whyNeverPaid(payment: Payment): Promise<string | undefined> {
  const { originChainId, requestId, txHashes, status } = payment;
  const chain = Object.keys(chainIdMap).find((key) => chainIdMap[key] === originChainId) ?? '';
  const outcomes = await Promise.all(
    txHashes.map((hash) => confirmSubmittedTransaction(chain, hash, { timeoutMs: 0 })),
  );
  if (outcomes.length > 0 && outcomes.every((outcome) => outcome === 'failed')) return describeReverted();
  const isUnpaid = requestId ? status === 'waiting' : txHashes.length > 0;
  if (!isUnpaid || !isOverdue(payment) || outcomes.includes('confirmed')) return undefined;
  const open = txHashes.filter((_, index) => outcomes[index] === 'unknown');
  const traces = await Promise.all(open.map((hash) => findTransactionTrace(chain, hash)));
  if (traces.some((trace) => trace !== 'not there')) return undefined;
  return t('relay.neverPaid', 'The payment never went out. Your money has not left.');
}

const describeReverted = () =>
  t('relay.reverted', 'The network rejected the payment. Your money has not left.');
