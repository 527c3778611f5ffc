import * as v from 'valibot';
import type { SendTrace } from '@/core/chains/sendTrace';
import { FilledText, maybe } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';

/**
 * Says that the USDC of a cash-out is being sent from this device, or has been. It outlives restarts and sign-outs:
 * while it stands, nothing is sent a second time.
 */
interface DepositMark {
  /** Once it has surely left. */
  txHash?: string;
  /** By this it is found before that. Without it nothing has left yet. */
  trace?: SendTrace;
  /** Until then: what it has drawn on the budget. */
  draw?: string;
  /** When the latest of this was written, by the server's clock. */
  notedAt?: number;
}

const Trace = v.union([
  v.object({ txHash: FilledText, nonce: v.number() }),
  v.object({ sponsorshipIntentId: FilledText }),
]);

const stored = createFastPendingMoneyStore<DepositMark>({
  name: 'cash-out deposit',
  key: (cashOutId) => `nuvra-cash-out-deposit:${cashOutId}`,
  schema: v.object({
    txHash: v.optional(FilledText),
    trace: maybe(Trace),
    draw: maybe(v.string()),
    notedAt: maybe(v.number()),
  }),
  // There may have been a trace in it: no time frees it.
  whenDamaged: { notedAt: Number.POSITIVE_INFINITY },
});

export const readDepositMark = (cashOutId: string): DepositMark | undefined => stored.read(cashOutId);

/** Throws when the device cannot keep it. Then nothing may be sent. */
export function writeDepositMark(cashOutId: string, mark: DepositMark): void {
  stored.write(cashOutId, { ...mark, notedAt: serverNow() });
}

export const clearDepositMark = (cashOutId: string): void => stored.remove(cashOutId);

/** "unclear": it may have left, and nobody can tell. */
export type DepositState = 'unsent' | 'unclear' | 'sent';

export function useDepositState(cashOutId: string | undefined): DepositState {
  const mark = stored.useStored(cashOutId ?? '');
  if (!mark) return 'unsent';
  return mark.txHash ? 'sent' : 'unclear';
}
