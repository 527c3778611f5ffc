import { isRecord, readText } from '@/core/records';
import { NuvraError } from '@/core/sdk/NuvraError';
import { withTimeLimit } from '@/platform/timeLimit';
import { fetchFromNode } from '../fetchFromNode';

const PATIENCE = 10_000;

/** One JSON-RPC question to a Solana node, for which no Solana library has to be loaded. */
export async function askNode(
  url: string,
  method: string,
  params: readonly unknown[],
  id: string = method,
): Promise<unknown> {
  return withTimeLimit(PATIENCE, async (signal) => {
    const response = await fetchFromNode(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ jsonrpc: '2.0', id, method, params }),
      signal,
    });
    const answer: unknown = await response.json().catch(() => undefined);
    const error = isRecord(answer) ? answer.error : 'unreadable';
    if (!error && isRecord(answer) && answer.result !== undefined) return answer.result;
    const message = (isRecord(error) && readText(error.message)) || `${method} failed`;
    throw new NuvraError(message, 'RPC_ERROR', response.status);
  });
}

/**
 * For what others than our own clients ask a node, such as the Solana library: a failure then says that no answer came, in
 * the way of our clients, whatever it is called there.
 */
export const answerOf = <Answer>(question: Promise<Answer>): Promise<Answer> =>
  question.catch(() => {
    throw new NuvraError('Network request failed', 'NETWORK_ERROR', 0);
  });
