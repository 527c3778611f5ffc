import { useMutation, useQuery } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { isRecord } from '@/core/records';
import { noteOwner } from '@/core/session/owner';
import { type ComboExecution, TERMINAL_STATUSES } from './comboExecution';
import {
  type ComboRfqRequest,
  cancelComboExecution,
  comboExecutionQueryKey,
  createComboRfq,
  getComboExecution,
  submitComboSignature,
} from './comboRfq';
import { refreshComboPositions } from './refreshAfterCombo';

const POLL_MS = 2000;

/** The backend knows no such execution (any more). */
export const isExecutionGone = (error: unknown): boolean => isRecord(error) && error.status === 404;

/** An execution, read every two seconds until it has ended. */
export function useComboExecution(executionId: string | null | undefined, linkedAccountId?: string | null) {
  return useQuery({
    queryKey: comboExecutionQueryKey(executionId ?? '', linkedAccountId),
    queryFn: () => getComboExecution(executionId ?? '', linkedAccountId),
    enabled: Boolean(executionId),
    staleTime: 1000,
    refetchInterval: ({ state: { data, error } }) =>
      TERMINAL_STATUSES.has(data?.status ?? '') || isExecutionGone(error) ? false : POLL_MS,
    refetchIntervalInBackground: false,
  });
}

/** Keeps what a write has answered. A read that began before it must not bring back the older record. */
export async function keepExecution(
  execution: ComboExecution,
  linkedAccountId?: string | null,
): Promise<void> {
  const queryKey = comboExecutionQueryKey(execution.executionId, linkedAccountId);
  await noteOwner().settle(queryClient.cancelQueries({ queryKey }));
  queryClient.setQueryData(queryKey, execution);
}

/**
 * After a write whose answer was lost, all that is known of the execution is from before it. Drops that, and has
 * whoever follows the execution read it anew.
 */
export async function forgetExecution(executionId: string, linkedAccountId?: string | null): Promise<void> {
  await queryClient.resetQueries({ queryKey: comboExecutionQueryKey(executionId, linkedAccountId) });
}

export function useCreateComboRfq(linkedAccountId?: string | null) {
  return useMutation({
    mutationFn: (request: ComboRfqRequest) =>
      createComboRfq(request, request.idempotencyKey, linkedAccountId),
  });
}

export function useSubmitComboSignature(
  executionId: string | null | undefined,
  linkedAccountId?: string | null,
) {
  return useMutation({
    mutationFn: ({ signature, idempotencyKey }: { signature: string; idempotencyKey: string }) =>
      submitComboSignature(needId(executionId), { signature }, idempotencyKey, linkedAccountId),
    async onSuccess(execution) {
      await keepExecution(execution, linkedAccountId);
      refreshComboPositions();
    },
  });
}

export function useCancelComboExecution(
  executionId: string | null | undefined,
  linkedAccountId?: string | null,
) {
  return useMutation({
    mutationFn: (idempotencyKey: string) =>
      cancelComboExecution(needId(executionId), idempotencyKey, linkedAccountId),
    onSuccess: () =>
      queryClient.invalidateQueries({ queryKey: comboExecutionQueryKey(executionId ?? '', linkedAccountId) }),
  });
}

function needId(executionId: string | null | undefined): string {
  if (!executionId) throw new Error('Missing Combo execution ID');
  return executionId;
}
