import { mayBeForgotten } from '@/core/chains/mayBeForgotten';
import { serverNow } from '@/core/serverClock';
import { findChainKey } from '@/features/deposit/entry/depositDestinations';
import { t } from '@/ui/language';
import { BRIDGE_FAILURE } from '../bridge/readBridgeStatus';
import { noteUndone } from './checkRelayQuote';
import { confirmSubmittedTransaction, findTransactionTrace } from './confirmTransaction';
import { followRelayTransfer } from './followRelayTransfer';
import type { SentRelayTransfer } from './relayOutcome';

/** Relay gives back what reaches it this late, so that the same transfer can be sent anew. */
const ABANDONED_MS = 15 * 60_000;
/** By then Relay has seen what the chain had taken. */
const NOTICED_MS = 60_000;

type Sending = Pick<SentRelayTransfer, 'startedAt'>;

const isOlderThan = ({ startedAt }: Sending, ms: number, now = serverNow()): boolean =>
  startedAt !== undefined && now - startedAt >= ms;

/** By then it takes longer than it should. */
const LATE_MS = 3 * 60_000;

export const isLate = (sending: Sending, now: number): boolean => isOlderThan(sending, LATE_MS, now);

/** By then, what has not left by itself can't arrive any more. */
export const isOverdue = (sending: Sending, now?: number): boolean => isOlderThan(sending, ABANDONED_MS, now);

interface Payment extends SentRelayTransfer {
  originChainId: number;
  /** Relay's latest. */
  status?: string;
}

/**
 * Why a transfer was surely never paid, if that is so. Relay may be late to notice a payment, so its word alone is not
 * enough: what the network has taken has left. Nor is the chain's: of a payment that was sent twice by the network, the
 * app may know only the copy that was undone.
 */
export async function whyNeverPaid(payment: Payment): Promise<string | undefined> {
  const { originChainId, requestId, txHashes, status } = payment;
  // What the network has undone before it reached Relay can be called a failure, too.
  const isFailure = status === BRIDGE_FAILURE;
  const isWaitedFor = requestId ? status === 'waiting' || isFailure : txHashes.length > 0;
  if (!isWaitedFor) return undefined;
  const chain = findChainKey(originChainId) ?? '';
  // Nobody asks again about what has failed, so one answer that got lost must not decide.
  const timeoutMs = isFailure ? 5000 : 0;
  const outcomes = await Promise.all(
    txHashes.map((hash) => confirmSubmittedTransaction(chain, hash, { timeoutMs })),
  );
  const isUndone = outcomes.length > 0 && outcomes.every((outcome) => outcome === 'failed');
  if (isFailure) {
    if (!isUndone) return undefined;
    if (requestId) noteUndone(requestId);
    return describeReverted();
  }
  if (isUndone) {
    const isSure = !requestId || (isOlderThan(payment, NOTICED_MS) && (await isStillWaitedFor(payment)));
    return isSure ? describeReverted() : undefined;
  }
  if (!isOverdue(payment) || outcomes.includes('confirmed')) return undefined;
  const open = txHashes.filter((_, index) => outcomes[index] === 'unknown');
  const traces = await Promise.all(open.map((hash) => findTransactionTrace(chain, hash)));
  if (traces.some((trace) => trace !== 'not there')) return undefined;
  // Without Relay, nobody tells a payment that was never made from one that the chain has forgotten.
  const isSure = requestId ? await isStillWaitedFor(payment) : !mayBeForgotten(payment.startedAt ?? 0);
  return isSure ? describeNeverPaid() : undefined;
}

export const describeNeverPaid = () =>
  t('relay.neverPaid', 'The payment never went out. Your money has not left.');

/** Relay's latest word may be from before the phone lost its network. */
async function isStillWaitedFor(payment: SentRelayTransfer): Promise<boolean> {
  return (await followRelayTransfer(payment, { timeoutMs: 0 })).status === 'waiting';
}

const describeReverted = () =>
  t('relay.reverted', 'The network rejected the payment. Your money has not left.');
