import { noteOwner } from '@/core/session/owner';
import {
  getCurrentPendingChainOperationScope,
  refreshChainOperationEffects,
} from '@/core/wallet/operations/pendingOperations';
import { updateBridgeStatusForTransaction } from '@/features/transfers/bridge/bridgeStatusStore';
import { REQUEST_TERMINAL_OUTCOME, type TrackedRequestTerminalEvent } from '@/frame/trackers/terminalEvents';
import { announcePendingSendEnd } from './announceEnd';
import { confirmSubmittedTransaction } from './confirmTransaction';
import { findPendingSendEnd, type PendingSendWitnesses } from './findPendingSendEnd';
import {
  buildPendingSendRequestCorrelation,
  clearPendingSendOperationIfCurrent,
  getPendingSendOperationClaim,
  loadPendingSendOperations,
  PENDING_SEND_OPERATION_STATE,
  type PendingSendOperation,
  releaseAbandonedPendingSendClaim,
} from './pendingSendStore';

export interface PendingSendServices extends Partial<PendingSendWitnesses> {
  publishTerminalEvent?(event: TrackedRequestTerminalEvent): unknown;
  refreshEffects?(): Promise<unknown>;
}

/** What became of the records in one pass. */
interface PendingSendReconciliation {
  scanned: number;
  cleared: number;
  retained: number;
}

/**
 * Finds out how the sends of an account have ended, tells whoever waits for them, and frees those that may be made
 * again. Fails only when the records cannot be read.
 */
export async function reconcilePendingSendOperations(
  {
    confirmTransaction = confirmSubmittedTransaction,
    publishBridgeStatus = updateBridgeStatusForTransaction,
    publishTerminalEvent = announcePendingSendEnd,
    refreshEffects = refreshChainOperationEffects,
    ...services
  }: PendingSendServices = {},
  scope = getCurrentPendingChainOperationScope(),
  now = Date.now(),
): Promise<PendingSendReconciliation> {
  const owner = noteOwner();
  const witnesses = { ...services, confirmTransaction, publishBridgeStatus };

  async function reconcile(record: PendingSendOperation): Promise<'confirmed' | 'cleared' | 'retained'> {
    if (record.state === PENDING_SEND_OPERATION_STATE.PREPARING) {
      return (await releaseAbandonedPendingSendClaim(record, scope, now)) ? 'cleared' : 'retained';
    }
    const end = await findPendingSendEnd(record, witnesses);
    // Whoever signs in next hears nothing of it; its owner will, when they are back.
    if (!end || !owner.isCurrent()) return 'retained';
    const publish = () => {
      const claim = getPendingSendOperationClaim(record);
      if (!claim) return;
      publishTerminalEvent({ correlationKey: buildPendingSendRequestCorrelation(claim), ...end });
    };
    if (end.outcome === REQUEST_TERMINAL_OUTCOME.RETRY_BLOCKED) {
      publish();
      return 'retained';
    }
    if (!(await clearPendingSendOperationIfCurrent(record, scope, publish))) return 'retained';
    return end.outcome === REQUEST_TERMINAL_OUTCOME.SUCCESS ? 'confirmed' : 'cleared';
  }

  const records = await loadPendingSendOperations(scope);
  const verdicts = [];
  // What cannot be asked now is asked in the next pass.
  for (const record of records) verdicts.push(await reconcile(record).catch(() => 'retained'));
  if (verdicts.includes('confirmed')) await refreshEffects().catch(() => undefined);
  const retained = verdicts.filter((verdict) => verdict === 'retained').length;
  return { scanned: records.length, cleared: records.length - retained, retained };
}
