import { TransactionOutcomeError } from '@/core/chains/outcome';
import { GaslessExecutionError } from '@/core/chains/sponsorship/gaslessErrors';
import { OwnerChangedError } from '@/core/session/owner';
import { MPCAuthExpiredError } from '../mpcErrors';
import { resolveSecurityError } from './securityErrors';

/** A failure as callers get it. They must not send the same again when something may have left the device. */
export interface FailureRecord {
  success: false;
  error: string;
  /** As soon as it is known, whatever became of the transaction. */
  txHash?: string;
  /** False only when surely nothing has been sent. */
  broadcast: boolean;
}

export const notSent = (error: string): FailureRecord => ({ success: false, error, broadcast: false });

export function failureRecord(failure: unknown, error: string): FailureRecord {
  if (failure instanceof TransactionOutcomeError) {
    return { success: false, error, txHash: failure.txHash, broadcast: true };
  }
  if (failure instanceof GaslessExecutionError) {
    const { txHash, safeToFallback } = failure;
    return { success: false, error, ...(txHash && { txHash }), broadcast: !safeToFallback };
  }
  // Somebody signed out while this was running, perhaps after it had left.
  if (failure instanceof OwnerChangedError) return { success: false, error, broadcast: true };
  return notSent(error);
}

/** In words for the person. An expired session is thrown on: whoever called has to end it. */
export function securityFailure(failure: unknown): FailureRecord {
  if (failure instanceof MPCAuthExpiredError) throw failure;
  return failureRecord(failure, resolveSecurityError(failure));
}
