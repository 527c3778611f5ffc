import { noteOwner } from '@/core/session/owner';
import { getCurrentPendingChainOperationScope } from '@/core/wallet/operations/pendingOperations';
import { SLOW_SEND_MS } from '@/features/transfers/kit/useIsSendSlow';
import type { RequestTracker } from '@/frame/trackers/RequestTrackerProvider';
import {
  REQUEST_TERMINAL_OUTCOME,
  subscribeToTrackedRequestTerminalEvents,
  TrackedRequestTerminalError,
  type TrackedRequestTerminalEvent,
} from '@/frame/trackers/terminalEvents';
import { t } from '@/ui/language';
import { announcePendingSendEnd } from '../../pending/announceEnd';
import { describeUnsaved } from '../../pending/claimSteps';
import type { PendingSendEnd } from '../../pending/findPendingSendEnd';
import { followAttempt, whileSending } from '../../pending/followedAttempts';
import {
  buildPendingSendRequestCorrelation,
  claimPendingSendOperation,
  clearPendingSendOperationForClaim,
  getPendingSendOperationClaim,
  loadPendingSendOperation,
  PENDING_SEND_OPERATION_KIND,
  type PendingSendClaim,
  type PendingSendOperation,
  updatePendingSendOperationForClaim,
} from '../../pending/pendingSendStore';
import { type PendingSendServices, reconcilePendingSendOperations } from '../../pending/reconcile';
import { isSafeToRetry, SendCancelledError, textOf } from '../../pending/sendFailures';
import { NOT_SENT } from '../../sendFlowState';
import { useSendFlowStore } from '../../sendFlowStore';
import { SEND_DESTINATION_BEHAVIOR, SEND_STATUS, SEND_STEP, type SendStatus } from '../../sendTypes';
import { type ConfirmedTokenSend, readOpenTokenSend } from '../tokenSend';
import { executeWithRetry } from './executeWithRetry';
import { rememberDelivered, rememberWhenDelivered } from './rememberRecipient';
import { applyTerminalFailureToSend, describeUnproven, lockForRecord, lockSend } from './sendOutcomes';
import { describeSendRequest, labelSend } from './sendRequestTexts';

const { SUCCESS, SAFE_FAILURE, RETRY_BLOCKED } = REQUEST_TERMINAL_OUTCOME;
const WAITING: readonly SendStatus[] = [SEND_STATUS.PENDING, SEND_STATUS.SUBMISSION_UNKNOWN];

/** Sends what a review shows, and tells that review of the outcome, also of one that it finds under way. */
export function createTokenSendController() {
  let isActive = false;
  /** The record on which the outcome depends. */
  let current: PendingSendOperation | undefined;
  let stopFollowing = () => {};
  const flow = () => useSendFlowStore.getState();

  function restorePendingSend(record: PendingSendOperation): void {
    current = record;
    stopFollowing();
    stopFollowing = followAttempt(record);
    lockForRecord(record);
  }

  /** Shows the same send where it is under way already. `isLate` says that the review is about another one by now. */
  async function findPendingSend(fingerprint: string, isLate: () => boolean): Promise<void> {
    current = undefined;
    stopFollowing();
    try {
      const record = await loadPendingSendOperation(fingerprint);
      if (record && !isLate()) restorePendingSend(record);
    } catch {
      if (isLate()) return;
      lockSend(
        t(
          'send.lock.unreadable',
          'Transfer safety history is unavailable. Sending is locked until it can be checked.',
        ),
      );
    }
  }

  /** Does nothing when the screen is about another attempt by now. */
  function applyEnd(claim: PendingSendClaim, end: PendingSendEnd): void {
    const isCurrent = current?.attemptNonce === claim.attemptNonce;
    if (!isActive || !isCurrent || !WAITING.includes(flow().sendStatus)) return;
    if (end.outcome !== RETRY_BLOCKED) current = undefined;
    if (end.outcome !== SUCCESS) {
      applyTerminalFailureToSend(end);
      return;
    }
    flow().setSendSuccess(end.result);
    const send = readOpenTokenSend();
    if (send) rememberDelivered(claim, send);
    flow().setStep(SEND_STEP.RESULT);
  }

  async function applyTerminalEventToOpenSend(event: TrackedRequestTerminalEvent): Promise<void> {
    const claim = current && getPendingSendOperationClaim(current);
    if (!claim || event.correlationKey !== buildPendingSendRequestCorrelation(claim)) return;
    const record = await loadPendingSendOperation(claim.fingerprint, claim.accountScope);
    const isKept = record?.attemptNonce === claim.attemptNonce;
    // Only what ended without proof leaves its record behind.
    if (isKept !== (event.outcome === RETRY_BLOCKED)) return;
    const result = typeof event.result === 'string' ? event.result : undefined;
    applyEnd(claim, { ...event, result });
  }

  async function confirm(
    send: ConfirmedTokenSend,
    trackRequest: RequestTracker['trackRequest'],
  ): Promise<void> {
    const owner = noteOwner();
    const scope = getCurrentPendingChainOperationScope();
    const isOpen = () => isActive && owner.isCurrent();
    flow().setSendPending();
    const isConversion = send.behavior === SEND_DESTINATION_BEHAVIOR.CONVERSION;
    const { DIRECT, RELAY } = PENDING_SEND_OPERATION_KIND;
    const kind = isConversion ? RELAY : DIRECT;
    const wanted = { fingerprint: send.fingerprint, kind, label: labelSend(send) };
    const claiming = await claimPendingSendOperation(wanted, scope).catch(() => undefined);
    if (!claiming?.claimed) {
      if (!isOpen()) return;
      if (claiming) restorePendingSend(claiming.existing);
      else flow().setSendFailed(describeUnsaved(), { operationState: 'FAILED', safeToRetry: true });
      return;
    }
    const { claim, record } = claiming;
    const release = () => clearPendingSendOperationForClaim(claim).catch(() => false);
    if (!owner.isCurrent()) {
      await release();
      return;
    }
    current = record;
    rememberWhenDelivered(claim, send);
    const correlationKey = buildPendingSendRequestCorrelation(claim);
    const settle = async (end: PendingSendEnd) => {
      if (!owner.isCurrent()) {
        // The record tells them when they are back. One that has sent nothing needs no more time.
        if (end.outcome !== SUCCESS) await updatePendingSendOperationForClaim(claim, {}, 0).catch(release);
        return;
      }
      await release();
      if (isOpen()) applyEnd(claim, end);
      announcePendingSendEnd({ correlationKey, ...end });
    };
    const showProgress = () => {
      if (isOpen() && current === record) flow().setStep(SEND_STEP.RESULT);
    };
    const slow = setTimeout(showProgress, SLOW_SEND_MS);
    try {
      const txHash = await trackRequest({
        ...describeSendRequest(send),
        correlationKey,
        action: () => whileSending(claim, () => executeWithRetry(send, claim, showProgress)),
        isPendingError: (error) => !isSafeToRetry(error),
      });
      await settle({ outcome: SUCCESS, result: txHash });
    } catch (error) {
      // Whoever proved it has told this screen, too.
      if (error instanceof TrackedRequestTerminalError) return;
      if (!isSafeToRetry(error)) {
        if (isOpen() && current === record) lockSend(textOf(error), describeUnproven(error));
        return;
      }
      if (error instanceof SendCancelledError && isOpen()) {
        current = undefined;
        useSendFlowStore.setState({ ...NOT_SENT, step: SEND_STEP.REVIEW });
      }
      await settle({ outcome: SAFE_FAILURE, message: textOf(error) });
    } finally {
      clearTimeout(slow);
    }
  }

  /** Asks at once what the app otherwise asks every few seconds. */
  async function checkStatus(services: PendingSendServices): Promise<void> {
    const record = current;
    await reconcilePendingSendOperations(services).catch(() => undefined);
    if (!isActive || current !== record || flow().sendStatus !== SEND_STATUS.SUBMISSION_UNKNOWN) return;
    // The records could not be read before. The review looks for one like it by itself.
    // biome-ignore lint/plugin/ownerAfterWait: the review is still open, and it closes with its person's session
    if (!record) useSendFlowStore.setState({ ...NOT_SENT, step: SEND_STEP.REVIEW });
  }

  return {
    findPendingSend,
    confirm,
    checkStatus,
    /** Until the returned function is called, the flow's store hears what becomes of the send. */
    open(): () => void {
      isActive = true;
      const unsubscribe = subscribeToTrackedRequestTerminalEvents((event) => {
        applyTerminalEventToOpenSend(event).catch(() => undefined);
      });
      return () => {
        isActive = false;
        stopFollowing();
        unsubscribe();
      };
    },
  };
}
