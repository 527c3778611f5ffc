import type { GenericSchema } from 'valibot';
import * as v from 'valibot';
import { isRecord, parseJson, readText, type UnknownRecord } from '@/core/records';
import { BACKEND_URL } from '@/core/sdk/environment';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import { type BackendRequest, noteSender, sendToBackend, sessionTokens } from '@/core/sdk/sendToBackend';

/** An answer that is a failure. When no answer came, the platform's own error is thrown, which has no `status`. */
export class SocialRequestError extends Error {
  override name = 'SocialRequestError';
  readonly status: number;
  readonly details: UnknownRecord;

  constructor(message: string, status: number, details: UnknownRecord) {
    super(message);
    this.status = status;
    this.details = details;
  }
}

export type SocialToken = string | null | undefined;
export type SocialRequest = Pick<BackendRequest, 'method' | 'headers' | 'body' | 'signal'>;

/** One call of the social backend. `path` begins with "/api/v1" and is sent as it is. */
export async function requestSocial(
  path: string,
  token: SocialToken,
  options: SocialRequest = {},
): Promise<unknown> {
  const headers = new Headers(options.headers);
  if (!headers.has('Content-Type')) headers.set('Content-Type', 'application/json');
  // Headers that say themselves who is asking win.
  const isSigned = token && !headers.has('Authorization');
  const sender = isSigned ? await noteSender({ ...sessionTokens, getAccessToken: () => token }) : undefined;
  return await sendToBackend(BACKEND_URL + path, { ...options, headers, sender }, readSocial);
}

async function readSocial(response: Response): Promise<unknown> {
  const text = await response.text();
  const parsed = parseJson(text);
  const body = isRecord(parsed) ? parsed : {};
  const fail = (fallback: string) =>
    new SocialRequestError(readText(body.error) ?? readText(body.message) ?? fallback, response.status, body);

  if (!response.ok) throw fail(`Social request failed (${response.status})`);
  // The login page of a public network is a success too, but not the backend's.
  const isForeign = text.trim() !== '' && parsed === undefined;
  if (isForeign || body.success === false) throw fail('Social request was unsuccessful');
  return body.data ?? parsed ?? body;
}

/** Reads one thing. `path` stands below "/api/v1". */
export async function askSocial<Answer>(
  schema: GenericSchema<unknown, Answer>,
  path: string,
  token: SocialToken,
  signal?: AbortSignal,
): Promise<Answer> {
  return v.parse(schema, await requestSocial(`/api/v1${path}`, token, { signal }));
}

export const sendSocial = (
  method: 'POST' | 'PUT' | 'PATCH' | 'DELETE',
  path: string,
  token: SocialToken,
  body: object = {},
): Promise<unknown> => requestSocial(`/api/v1${path}`, token, { method, body: JSON.stringify(body) });

/** The path with its query, in the given order. What is missing or empty is left out. */
export function withQuery(
  path: string,
  query: Readonly<Record<string, string | number | boolean | null | undefined>>,
): string {
  const given = Object.entries(query).flatMap(([name, value]) =>
    value === undefined || value === null || value === '' ? [] : [[name, String(value)]],
  );
  return `${path}?${new URLSearchParams(given)}`;
}

/**
 * Whether a change may have been made all the same: no answer came, or none that could be read. Whoever asked looks at
 * fresh data then, instead of trying again. A refusal has a status in the 400s, or is a success that says otherwise.
 */
export function isSocialAnswerLost(error: unknown): boolean {
  const { status, details } = isRecord(error) ? error : {};
  const isUnsuccessful = Number(status) < 400 && isRecord(details) && details.success === false;
  return !isRefusalStatus(status) && !isUnsuccessful;
}
