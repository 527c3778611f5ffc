import { readText } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import {
  getCurrentPendingChainOperationScope,
  refreshChainOperationEffects,
} from '@/core/wallet/operations/pendingOperations';
import {
  clearBridge,
  untilBridgeTold,
  updateBridgeStatusForTransaction,
} from '@/features/transfers/bridge/bridgeStatusStore';
import { confirmSubmittedTransaction } from '@/features/transfers/relay/confirmTransaction';
import { isNonterminalRelayBridgeStatus } from '@/features/transfers/relay/relayQuoteSteps';
import {
  isTerminalEventHeld,
  REQUEST_TERMINAL_OUTCOME,
  type TrackedRequestTerminalEvent,
} from '@/frame/trackers/terminalEvents';
import { announcePendingSendEnd } from './announceEnd';
import { giveUpTransaction, whySendNeverPaid as lookForPayment } from './chainMemory';
import {
  describeNeverSent,
  findPendingSendEnd,
  hasComeBack,
  isCashSend,
  type PendingSendWitnesses,
} from './findPendingSendEnd';
import { isBeingSent, isFollowed } from './followedAttempts';
import {
  buildPendingSendRequestCorrelation,
  clearPendingSendOperationForClaim,
  clearPendingSendOperationIfCurrent,
  getPendingSendOperationClaim,
  loadPendingSendOperations,
  PENDING_SEND_OPERATION_STATE,
  type PendingSendClaim,
  type PendingSendOperation,
  releaseAbandonedPendingSendClaim,
  updatePendingSendOperationForClaim,
} from './pendingSendStore';
import { tellOfEarlierSend } from './tellOfEarlierSend';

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
    giveUp = giveUpTransaction,
    whyNeverPaid = lookForPayment,
    publishBridgeStatus = updateBridgeStatusForTransaction,
    publishTerminalEvent = announcePendingSendEnd,
    refreshEffects = refreshChainOperationEffects,
    ...services
  }: PendingSendServices = {},
  scope = getCurrentPendingChainOperationScope(),
  now = serverNow(),
): Promise<PendingSendReconciliation> {
  const owner = noteOwner();

  /** A toast waits for a screen to close. If the app is closed before, the next start has to tell. */
  async function clearOnceTold(
    claim: PendingSendClaim,
    relayRequestId = '',
    hasReturned = false,
  ): Promise<void> {
    await untilBridgeTold(relayRequestId);
    if (owner.isCurrent()) await clearPendingSendOperationForClaim(claim, hasReturned).catch(() => false);
  }

  async function reconcile(record: PendingSendOperation): Promise<'confirmed' | 'cleared' | 'retained'> {
    let hasBridgeToast = false;
    const isPreparing = record.state === PENDING_SEND_OPERATION_STATE.PREPARING;
    const end = isPreparing
      ? describeNeverSent()
      : await findPendingSendEnd(record, {
          ...services,
          confirmTransaction,
          giveUp,
          whyNeverPaid,
          publishBridgeStatus(requestId, status) {
            const isShown = publishBridgeStatus(requestId, status) === true;
            hasBridgeToast = isShown && !isNonterminalRelayBridgeStatus(status);
          },
        });
    // Whoever signs in next hears nothing of it; its owner will, when they are back.
    if (!end || !owner.isCurrent()) return 'retained';
    // The try that has come to nothing may be followed by another.
    if (end.outcome === REQUEST_TERMINAL_OUTCOME.SAFE_FAILURE && isBeingSent(record)) return 'retained';
    const claim = getPendingSendOperationClaim(record);
    const isSuccess = end.outcome === REQUEST_TERMINAL_OUTCOME.SUCCESS;
    // Its screen still says that it is on its way, and frees it once it has told of the end.
    if (isCashSend(record) && isFollowed(record)) return isSuccess ? 'confirmed' : 'retained';
    const correlationKey = claim && buildPendingSendRequestCorrelation(claim);
    const publish = () => {
      if (correlationKey) publishTerminalEvent({ correlationKey, ...end });
    };
    const tell = () => {
      // The request that has made it in this run of the app takes its first end, and tells it.
      const isUntold = !correlationKey || isTerminalEventHeld(correlationKey) || record.isTold;
      if (isUntold && !hasBridgeToast && owner.isCurrent()) tellOfEarlierSend(record, end);
    };
    if (end.outcome === REQUEST_TERMINAL_OUTCOME.RETRY_BLOCKED) {
      publish();
      // With the hash, people can look the payment up by themselves.
      const news = { isTold: true, txHash: readText(end.metadata?.txHash) };
      // A device that can't note it would tell it again in each pass.
      if (claim && !record.isTold && (await updatePendingSendOperationForClaim(claim, news))) tell();
      return 'retained';
    }
    // Of conversions, the request's own toast tells.
    if (hasBridgeToast && claim && isCashSend(record)) {
      publish();
      void clearOnceTold(claim, record.relayRequestId, hasComeBack(end));
      return isSuccess ? 'confirmed' : 'cleared';
    }
    const isFree = isPreparing
      ? releaseAbandonedPendingSendClaim(record, scope, now, publish)
      : clearPendingSendOperationIfCurrent(record, scope, publish, hasComeBack(end));
    if (!(await isFree)) return 'retained';
    // One that was never paid has no last status that would end its toast.
    if (record.relayRequestId && !hasBridgeToast) clearBridge(record.relayRequestId);
    tell();
    return isSuccess ? 'confirmed' : 'cleared';
  }

  const records = await loadPendingSendOperations(scope);
  const verdicts = [];
  // What cannot be asked now is asked in the next pass.
  for (const record of records) verdicts.push(await reconcile(record).catch(() => 'retained'));
  if (verdicts.includes('confirmed')) await refreshEffects().catch(() => undefined);
  const retained = verdicts.filter((verdict) => verdict === 'retained').length;
  return { scanned: records.length, cleared: records.length - retained, retained };
}
