import type { WorkOwner } from '@/core/session/owner';
import { isAmbiguousSubmitTransportError } from '@/core/trading/orders/errorReading';
import type { ComboExecution } from './comboExecution';
import { createIdempotencyKey, submitComboSignature } from './comboRfq';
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
  try {
    const sent = submitComboSignature(executionId, { signature }, createIdempotencyKey(), linkedAccountId);
    const accepted = await owner.settle(sent);
    await keepExecution(accepted, linkedAccountId);
    owner.assertCurrent();
    return accepted;
  } catch (error) {
    owner.assertCurrent();
    void forgetExecution(executionId, linkedAccountId);
    if (!isAmbiguousSubmitTransportError(error)) throw error;
    return undefined;
  }
}
