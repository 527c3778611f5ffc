import type { WorkOwner } from '@/core/session/owner';
import { isAmbiguousSubmitTransportError } from '@/core/trading/orders/errorReading';
import { type ComboExecution, UNSIGNED_STATUSES } from './comboExecution';
import { createComboKey, getComboExecution, submitComboSignature } from './comboRfq';
import { forgetExecution, keepExecution } from './useComboExecution';

/**
 * Sends a signature, once. Without an answer nobody knows whether the combo is changing hands: then it gives
 * undefined, and whoever follows the execution reads what became of it. Throws for a clear refusal.
 */
export async function handOverSignature(
  executionId: string,
  signature: string,
  linkedAccountId: string | null,
  owner: WorkOwner,
): Promise<ComboExecution | undefined> {
  let accepted: ComboExecution;
  try {
    const sent = submitComboSignature(executionId, { signature }, createComboKey(), linkedAccountId);
    accepted = await owner.settle(sent);
  } catch (refusal) {
    owner.assertCurrent();
    void forgetExecution(executionId, linkedAccountId);
    if (isAmbiguousSubmitTransportError(refusal)) return undefined;
    try {
      accepted = await owner.settle(getComboExecution(executionId, linkedAccountId));
    } catch {
      owner.assertCurrent();
      return undefined;
    }
    // Otherwise an earlier signature, whose answer was lost, has arrived after all.
    if (UNSIGNED_STATUSES.has(accepted.status)) throw refusal;
  }
  await keepExecution(accepted, linkedAccountId);
  owner.assertCurrent();
  return accepted;
}
