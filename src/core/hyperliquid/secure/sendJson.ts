import { API_TIMEOUT } from '@/core/sdk/environment';
import { startTimeLimit } from '@/platform/timeLimit';

export interface TextAnswer {
  ok: boolean;
  status: number;
  text: string;
}

/** One request without credentials, never repeated. Rejects when no whole answer comes in time. */
export async function sendJson(url: string, method: string, body?: unknown): Promise<TextAnswer> {
  const limit = startTimeLimit(API_TIMEOUT, undefined);
  try {
    const response = await fetch(url, {
      method,
      headers: { 'Content-Type': 'application/json' },
      body: body === undefined ? undefined : JSON.stringify(body),
      signal: limit.signal,
    });
    return { ok: response.ok, status: response.status, text: await response.text() };
  } finally {
    limit.release();
  }
}
