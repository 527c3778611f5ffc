import { useEffect } from 'react';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { TERMINAL_STATUSES } from './comboExecution';
import { type EndWitness, endExecution, releaseLostExecution } from './endExecution';
import { isExecutionGone, useComboExecution } from './useComboExecution';

/** Reads the draft's pending execution, and deals with its end unless somebody else is to. */
export function useFollowedExecution(
  { feature, isOutsideReview }: EndWitness,
  { isTracking = true, leavesEnd = false } = {},
) {
  const pendingId = useComboBuilderStore((draft) => draft.pendingExecutionId);
  const linkedAccountId = useComboBuilderStore((draft) => draft.pendingLinkedAccountId);
  const executionId = isTracking ? pendingId : null;
  const { data, error, refetch } = useComboExecution(executionId, linkedAccountId);
  const execution = data?.executionId === executionId ? data : undefined;
  const isGone = isExecutionGone(error);

  useEffect(() => {
    if (!executionId || leavesEnd) return;
    if (isGone) releaseLostExecution(executionId);
    else if (execution && TERMINAL_STATUSES.has(execution.status)) {
      endExecution(execution, { feature, isOutsideReview });
    }
  }, [executionId, execution, isGone, leavesEnd, feature, isOutsideReview]);

  return { executionId, execution, refetch };
}
