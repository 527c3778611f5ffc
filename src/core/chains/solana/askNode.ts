import { isRecord, readText } from '@/core/records';
import { NuvraError } from '@/core/sdk/NuvraError';

const PATIENCE = 10_000;

/** One JSON-RPC question to a Solana node, for which no Solana library has to be loaded. */
export async function askNode(
  url: string,
  method: string,
  params: readonly unknown[],
  id: string = method,
): Promise<unknown> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), PATIENCE);
  try {
    const response = await fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ jsonrpc: '2.0', id, method, params }),
      signal: abort.signal,
    });
    const answer: unknown = await response.json().catch(() => undefined);
    const error = isRecord(answer) ? answer.error : 'unreadable';
    if (!error && isRecord(answer) && answer.result !== undefined) return answer.result;
    const message = (isRecord(error) && readText(error.message)) || `${method} failed`;
    throw new NuvraError(message, 'RPC_ERROR', response.status);
  } finally {
    clearTimeout(timer);
  }
}
