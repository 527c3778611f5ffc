import { ChainOperationWriteError } from '@/core/wallet/operations/ChainOperationWriteError';
import { REQUEST_TERMINAL_OUTCOME } from '@/frame/trackers/terminalEvents';
import { t } from '@/ui/language';
import { describeForgottenSend, type PendingSendEnd } from '../../pending/findPendingSendEnd';
import { isSendForgotten } from '../../pending/pendingSendRecord';
import { PENDING_SEND_OPERATION_STATE, type PendingSendOperation } from '../../pending/pendingSendStore';
import { SendConfirmationPendingError } from '../../pending/sendFailures';
import { type SendOperationDetails, useSendFlowStore } from '../../sendFlowStore';
import { SEND_STEP } from '../../sendTypes';
import { prepareTransferForReview } from '../amount/prepareTransfer';

// What the flow's store shows of a send that has not simply arrived.

/** Money may be on its way: until somebody has proven the end, the same must not be sent. */
export function lockSend(message: string, details: Partial<SendOperationDetails> = {}): void {
  const flow = useSendFlowStore.getState();
  flow.setSendSubmissionUnknown(message, { operationState: 'UNKNOWN', safeToRetry: false, ...details });
  flow.setStep(SEND_STEP.RESULT);
}

/** For a send that was found under way. */
export function lockForRecord(record: PendingSendOperation): void {
  const { state, operationId, txHash, relayRequestId } = record;
  const { PREPARING, SUBMITTED } = PENDING_SEND_OPERATION_STATE;
  const isForgotten = isSendForgotten(record);
  const message =
    state === PREPARING
      ? t(
          'send.lock.preparing',
          'A matching transfer is already being prepared or reconciled. Do not send it again.',
        )
      : isForgotten
        ? describeForgottenSend()
        : t(
            'send.lock.unresolved',
            'A matching transfer is still unresolved. Check its status before sending again.',
          );
  const operationState = state === SUBMITTED ? 'SUBMITTED' : 'UNKNOWN';
  lockSend(message, { operationId, operationState, transactionHash: txHash, relayRequestId, isForgotten });
}

/** Only what has surely moved nothing leads back to the review. */
export function applyTerminalFailureToSend({ outcome, message, metadata = {} }: PendingSendEnd): void {
  const read = (value: unknown) => (typeof value === 'string' ? value : undefined);
  const known = {
    operationId: read(metadata.operationId),
    transactionHash: read(metadata.txHash),
    relayRequestId: read(metadata.relayRequestId),
    isForgotten: metadata.isForgotten === true,
  };
  if (outcome !== REQUEST_TERMINAL_OUTCOME.SAFE_FAILURE) {
    const unproven = t(
      'send.end.unproven',
      'The transfer ended without verified retry safety. Do not resend it.',
    );
    lockSend(message || unproven, known);
    return;
  }
  const flow = useSendFlowStore.getState();
  flow.setSendFailed(
    message || t('send.end.transferFailed', 'The network confirmed that the transfer failed.'),
    { operationState: 'FAILED', safeToRetry: true, ...known },
  );
  flow.setStep(SEND_STEP.REVIEW);
  // What was prepared has failed for good: the next slide needs another one.
  flow.clearPreparedSolanaTransfer();
  void prepareTransferForReview();
}

/** What an error knows of money that may have left. */
export function describeUnproven(error: unknown): Partial<SendOperationDetails> {
  if (error instanceof SendConfirmationPendingError) {
    const { transactionHash, relayRequestId } = error;
    return { transactionHash, relayRequestId };
  }
  if (!(error instanceof ChainOperationWriteError)) return {};
  const { operationId, operationState, transactionHash } = error;
  return { operationId, operationState, transactionHash };
}
