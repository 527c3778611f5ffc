import type { WorkOwner } from '@/core/session/owner';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { cancelExecution } from './cancelExecution';
import { UNFILLED_TERMINAL_STATUSES } from './comboExecution';
import { endExecution, expectCancellation, releaseLostExecution } from './endExecution';

/**
 * Cancels the draft's pending execution and frees the draft. False when it can no longer be cancelled, because its
 * signature is being worked on. Throws, in words for people, while nobody can say.
 */
export async function cancelPendingCombo(owner: WorkOwner, feature: string): Promise<boolean> {
  const { pendingExecutionId: executionId, pendingLinkedAccountId } = useComboBuilderStore.getState();
  if (executionId === null) return true;
  expectCancellation(executionId);
  const last = await cancelExecution(executionId, pendingLinkedAccountId, owner);
  if (!last) {
    releaseLostExecution(executionId);
    return false;
  }
  if (!UNFILLED_TERMINAL_STATUSES.has(last.status)) return false;
  endExecution(last, { feature });
  return true;
}
