import { sendToBackend } from '@/core/sdk/sendToBackend';
import { buildAddress, type Query } from '../transport/address';
import { asLostRead, isAbort, networkError, readJson, readThrownBody } from '../transport/errors';

/** Public reads of the backend: no bearer, the platform's cookies, and the time limit that all requests have. */

export interface ReadOptions {
  signal?: AbortSignal;
}

export async function sendRead(
  address: string,
  query: Query | undefined,
  { signal }: ReadOptions = {},
  headers: Record<string, string> = {},
): Promise<Response> {
  const request = {
    method: 'GET',
    headers: { 'Content-Type': 'application/json', ...headers },
    credentials: 'include',
    signal,
  } as const;
  try {
    return await sendToBackend(buildAddress(address, query), request, (response) => response);
  } catch (failure) {
    throw asLostRead(failure, signal);
  }
}

/** Sends a read; a lost connection becomes a `PredictionsApiError`, a cancellation stays what it is. */
export async function sendCheckedRead(
  address: string,
  query: Query | undefined,
  options: ReadOptions,
  lostMessage: string,
  headers?: Record<string, string>,
): Promise<Response> {
  try {
    return await sendRead(address, query, options, headers);
  } catch (failure) {
    if (options.signal?.aborted || isAbort(failure)) throw failure;
    throw networkError(lostMessage, failure);
  }
}

/** The JSON body of a good answer; a refusal is thrown as the body that the server sent. */
export async function readPlainAnswer(response: Response): Promise<unknown> {
  if (response.ok) return readJson(response);
  throw await readThrownBody(response, { error: response.statusText });
}
