import * as v from 'valibot';
import { useAuthStore } from '@/core/auth/authStore';
import { delay } from '@/core/chains/delay';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { ComboRfqRequest } from '@/core/predictions/trading/combos';
import { isRecord } from '@/core/records';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { createLinkedPredictionAccountsApi } from '@/core/trading/linked/linkedPredictionAccountsApi';
import { assertPredictionPurchaseAllowed } from '@/core/trading/selfExclusion';
import { type ComboExecution, Execution } from './comboExecution';

export type { ComboRfqRequest } from '@/core/predictions/trading/combos';

// The four calls of a request for quote. With a linked account's id they go out for that account, otherwise for the
// managed one. Each asks once; a repeated call takes a fresh key.

export const comboExecutionQueryKey = (executionId: string, linkedAccountId?: string | null) =>
  ['prediction-combos', 'execution', linkedAccountId || 'managed', executionId] as const;

/** A fresh key for each call that changes something. */
export const createComboKey = (): string =>
  `combo-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 11)}`;

const linkedApi = () => createLinkedPredictionAccountsApi(getAccessToken);

export async function createComboRfq(
  request: ComboRfqRequest,
  idempotencyKey?: string,
  linkedAccountId?: string | null,
): Promise<ComboExecution> {
  if (request.direction === 'BUY') assertPredictionPurchaseAllowed(useAuthStore.getState().user);
  return readExecution(
    await (linkedAccountId
      ? linkedApi().createComboRfq(linkedAccountId, request, idempotencyKey ?? request.idempotencyKey)
      : getPredictionsClient().createComboRfq(request, idempotencyKey)),
  );
}

export async function submitComboSignature(
  executionId: string,
  body: { signature: string },
  idempotencyKey?: string,
  linkedAccountId?: string | null,
): Promise<ComboExecution> {
  return readExecution(
    await (linkedAccountId
      ? linkedApi().submitComboSignature(linkedAccountId, executionId, body, needKey(idempotencyKey))
      : getPredictionsClient().submitComboSignature(executionId, body, idempotencyKey)),
  );
}

/** Fails with status 404 when the backend knows no such execution (any more). */
export async function getComboExecution(
  executionId: string,
  linkedAccountId?: string | null,
): Promise<ComboExecution> {
  const owner = noteOwner();
  const since = noteExecution(executionId);
  while (true) {
    try {
      return readExecution(
        await (linkedAccountId
          ? linkedApi().getComboExecution(linkedAccountId, executionId)
          : getPredictionsClient().getComboExecution(executionId)),
      );
    } catch (error) {
      const isNew = Date.now() - since < FOUND_WITHIN_MS;
      if (!isNew || !isRecord(error) || error.status !== 404) throw error;
    }
    await owner.settle(delay(PAUSE_MS));
  }
}

/** So long after it was made, an execution may not be found yet. */
const FOUND_WITHIN_MS = 10_000;
const PAUSE_MS = 1000;

/** Since when this run of the app knows each execution: one of an earlier run may have been made just before. */
const knownSince = new Map<string, number>();

function noteExecution(executionId: string): number {
  const since = knownSince.get(executionId) ?? Date.now();
  knownSince.set(executionId, since);
  return since;
}

/** `success` says whether the backend cancelled it. Read the execution again to learn where it stands. */
export async function cancelComboExecution(
  executionId: string,
  idempotencyKey?: string,
  linkedAccountId?: string | null,
): Promise<{ success: boolean }> {
  const answer: unknown = await (linkedAccountId
    ? linkedApi().cancelComboExecution(linkedAccountId, executionId, needKey(idempotencyKey))
    : getPredictionsClient().cancelComboExecution(executionId, idempotencyKey));
  return { success: isRecord(answer) && answer.success === true };
}

function needKey(key: string | undefined): string {
  if (!key) throw new Error('Missing Combo idempotency key');
  return key;
}

/** An answer that cannot be read says nothing about what was done. */
class UnreadableExecutionError extends Error {
  override name = 'UnreadableExecutionError';
  readonly code = 'INVALID_RESPONSE';
  readonly status = 502;
}

function readExecution(answer: unknown): ComboExecution {
  const read = v.safeParse(Execution, answer);
  if (!read.success) throw new UnreadableExecutionError('The Combo answer could not be read.');
  noteExecution(read.output.executionId);
  return read.output;
}
