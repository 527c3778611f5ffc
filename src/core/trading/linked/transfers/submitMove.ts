import { findRefused } from '@/core/refusals';
import type { PredictionTransfer } from '../linkedAccountRecords';
import { LinkedPredictionAccountApiError } from '../linkedPredictionAccountsApi';
import { getTransferSubmissionErrorDisposition } from './transferRules';

/** By then a move is known that was still under way when a copy of it was refused. */
const LAG_MS = 4000;
const TOO_MANY_REQUESTS = 429;

/**
 * Submits a move for the first time. Its refusal may be for a copy that the network has made of one that works. Sent again,
 * the same never moves the cash twice, and tells how it stands: only what stays refused has moved nothing.
 */
export async function submitMove(send: () => Promise<PredictionTransfer>): Promise<PredictionTransfer> {
  try {
    return await send();
  } catch (refusal) {
    if (!isRefused(refusal)) throw refusal;
    const trace = await findRefused(() => send().catch(readRefusal), LAG_MS);
    if (trace.kind === 'not there') throw refusal;
    // With the refusal as its cause it would read as one.
    if (trace.kind === 'unknown') throw new Error('Nobody says what became of a move');
    if (trace.found instanceof Error) throw trace.found;
    return trace.found;
  }
}

const isRefused = (error: unknown): boolean =>
  ['retryable', 'expired'].includes(getTransferSubmissionErrorDisposition(error));

/** A backend that finds out about a move has it. One that has no time for the request says nothing of it. */
function readRefusal(error: unknown): Error | undefined {
  if (!(error instanceof LinkedPredictionAccountApiError)) throw error;
  if (getTransferSubmissionErrorDisposition(error) === 'ambiguous') return error;
  if (error.status === TOO_MANY_REQUESTS || !isRefused(error)) throw error;
  return undefined;
}
