import { messageOf } from '@/core/errorMessage';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { ChainOperationWriteError } from '@/core/wallet/operations/ChainOperationWriteError';
import { t } from '@/ui/language';
import { PendingSendClaimOwnershipError } from './pendingSendStore';

/** Something was or may have been sent, and nobody knows yet what became of it. Its message says not to resend. */
export class SendConfirmationPendingError extends Error {
  override name = 'SendConfirmationPendingError';
  readonly transactionHash: string | undefined;
  readonly relayRequestId: string | undefined;

  constructor(message: string, known: { transactionHash?: string; relayRequestId?: string } = {}) {
    super(message);
    this.transactionHash = known.transactionHash;
    this.relayRequestId = known.relayRequestId;
  }
}

/** The network itself says that the transaction had no effect. */
export class SendConfirmedFailureError extends Error {
  override name = 'SendConfirmedFailureError';
}

/** Surely nothing has left the device. */
export class SendNotBroadcastError extends Error {
  override name = 'SendNotBroadcastError';
}

/** The person changed their mind while they were asked to unlock their wallet. */
export class SendCancelledError extends SendNotBroadcastError {
  override name = 'SendCancelledError';
  constructor() {
    super(t('send.cancelled', 'Authentication cancelled'));
  }
}

/** Whether the same may be sent again. Everything else counts as possibly on its way. */
export function isSafeToRetry(error: unknown): boolean {
  if (error instanceof SendConfirmationPendingError) return false;
  if (error instanceof ChainOperationWriteError) return error.safeToRetry;
  return (
    error instanceof SendNotBroadcastError ||
    error instanceof SendConfirmedFailureError ||
    error instanceof PendingSendClaimOwnershipError ||
    error instanceof MPCAuthExpiredError
  );
}

/** A failure in the form in which everybody gets it. What nobody has proven to be harmless is pending. */
export function toSendFailure(failure: unknown, relayRequestId?: string): Error {
  const message = textOf(failure);
  if (isSafeToRetry(failure)) {
    if (/authentication (was )?cancell?ed/i.test(message)) return new SendCancelledError();
    return failure instanceof Error ? failure : new SendNotBroadcastError(message);
  }
  if (failure instanceof SendConfirmationPendingError || failure instanceof ChainOperationWriteError) {
    return failure;
  }
  const warning = t('send.pending.notRuledOut', 'Submission could not be ruled out; do not resend it yet.');
  const reason = messageOf(failure);
  return new SendConfirmationPendingError(reason ? `${reason} ${warning}` : warning, { relayRequestId });
}

export function textOf(failure: unknown): string {
  return messageOf(failure) ?? t('send.failedToSend', 'Failed to send transaction');
}
