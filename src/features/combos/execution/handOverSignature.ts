import { findRefused } from '@/core/refusals';
import type { WorkOwner } from '@/core/session/owner';
import { isAmbiguousSubmitTransportError } from '@/core/trading/orders/errorReading';
import { type ComboExecution, UNSIGNED_STATUSES } from './comboExecution';
import { createComboKey, getComboExecution, submitComboSignature } from './comboRfq';
import { forgetExecution, keepExecution } from './useComboExecution';

/** By then the backend tells of a signature that it has taken. */
const TOLD_WITHIN_MS = 3000;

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
    // An earlier signature, whose answer was lost, may have arrived after all.
    const findSigned = async () => {
      const execution = await getComboExecution(executionId, linkedAccountId);
      return UNSIGNED_STATUSES.has(execution.status) ? undefined : execution;
    };
    const trace = await owner.settle(findRefused(findSigned, TOLD_WITHIN_MS));
    if (trace.kind === 'unknown') return undefined;
    if (trace.kind === 'not there') throw refusal;
    accepted = trace.found;
  }
  await keepExecution(accepted, linkedAccountId);
  owner.assertCurrent();
  return accepted;
}
