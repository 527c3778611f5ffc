import type { GenericSchema } from 'valibot';
import * as v from 'valibot';
import { useAuth } from '@/core/auth/AuthProvider';
import { socialPaths } from '@/core/backendPaths';
import { isRecord, parseJson, readText, type UnknownRecord } from '@/core/records';
import { SERVER_URL } from '@/core/sdk/environment';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { getAccessToken, useSession } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import {
  type DigestPreferenceUpdate,
  type DigestValueSignal,
  type DigestWatchSet,
  SocialDigestDeliveryAnswer,
  SocialDigestPreferences,
} from './digestRecords';
import { SocialMe, type SocialSettingsPatch } from './socialMeRecords';

const SOCIAL_BASE_URL = SERVER_URL.replace(/\/api$/, '');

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

/** One call of the social backend. `path` begins with "/api/v1" and is sent as it is. */
export async function requestSocial(
  path: string,
  token: string | null | undefined,
  { headers, ...options }: RequestInit = {},
): Promise<unknown> {
  const allHeaders = new Headers({ 'Content-Type': 'application/json' });
  if (token) allHeaders.set('Authorization', `Bearer ${token}`);
  new Headers(headers).forEach((value, name) => {
    allHeaders.set(name, value);
  });
  const response = await fetch(SOCIAL_BASE_URL + path, { ...options, headers: allHeaders });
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

/**
 * The token of whoever is asking, or null for those who are not signed in. Renewing it can take a while: when somebody
 * else has signed in by then, it throws, so that no request goes out in their name.
 */
export const getSocialAccessToken = (): Promise<string | null> => noteOwner().settle(getAccessToken());

/** Who is looking. Whatever is kept for them carries their `viewerKey`. */
export function useSocialToken() {
  const { isSignedIn } = useSession();
  const { sdk } = useNuvraSDK();
  const { user } = useAuth();
  return { hasToken: isSignedIn, sdkReady: sdk !== null, viewerKey: user ? String(user.id) : 'guest' };
}

type Token = string | null | undefined;

async function ask<Answer>(
  schema: GenericSchema<unknown, Answer>,
  path: string,
  token: Token,
  options?: RequestInit,
): Promise<Answer> {
  return v.parse(schema, await requestSocial(`/api/v1${path}`, token, options));
}

const send = (method: string, path: string, token: Token, body: object = {}) =>
  requestSocial(`/api/v1${path}`, token, { method, body: JSON.stringify(body) });

/** Every operation of the social backend. The token comes first. */
export const socialApi = {
  getMe: (token: Token, signal?: AbortSignal) => ask(SocialMe, socialPaths.me, token, { signal }),

  updateSettings: async (token: Token, patch: SocialSettingsPatch) =>
    v.parse(SocialMe, await send('PATCH', socialPaths.settings, token, patch)),

  getDigestPreferences: (token: Token, timeZone: string, signal?: AbortSignal) =>
    ask(
      SocialDigestPreferences,
      `${socialPaths.digestPreferences}?${new URLSearchParams({ timeZone })}`,
      token,
      { signal },
    ),

  updateDigestPreferences: async (token: Token, update: DigestPreferenceUpdate) =>
    v.parse(SocialDigestPreferences, await send('PATCH', socialPaths.digestPreferences, token, update)),

  recordDigestValueSignal: (token: Token, signal: DigestValueSignal) =>
    send('POST', socialPaths.digestValueSignals, token, signal),

  replaceDigestWatches: (token: Token, watches: DigestWatchSet) =>
    send('PUT', socialPaths.digestWatches, token, watches),

  getDigestDelivery: (token: Token, id: string, signal?: AbortSignal) =>
    ask(SocialDigestDeliveryAnswer, socialPaths.digestDelivery(id), token, { signal }),

  markDigestOpened: (token: Token, id: string) => send('POST', socialPaths.digestOpened(id), token),
};
