import { isRecord, parseJson, type UnknownRecord } from '@/core/records';
import { env } from '@/core/sdk/environment';
import { withTimeLimit } from '@/platform/timeLimit';

/** The identity service's answer. A refusal is an answer, too: `success` false with a text for the person. */
export interface AuthEnvelope {
  success?: boolean;
  data?: UnknownRecord;
  error?: string;
}

type RefreshEnvelope = AuthEnvelope & { statusCode: number };
export type SocialProvider = 'google' | 'apple';

const REFRESH_TIMEOUT_MS = 20000;
const REVOKE_TIMEOUT_MS = 10000;
const JSON_BODY = { 'Content-Type': 'application/json' };
const RENEWABLE = { 'X-Nuvra-Session-Protocol': 'renewable' };

const endpoint = (name: string) => `${env.MPC_API_URL}/api/v1/auth/${name}`;

function readEnvelope(answer: unknown): AuthEnvelope {
  if (!isRecord(answer)) return {};
  return {
    success: answer.success === true,
    data: isRecord(answer.data) ? answer.data : undefined,
    error: typeof answer.error === 'string' ? answer.error : undefined,
  };
}

async function open(name: string, body: UnknownRecord): Promise<AuthEnvelope> {
  const response = await fetch(endpoint(name), {
    method: 'POST',
    headers: { ...JSON_BODY, ...RENEWABLE },
    body: JSON.stringify(body),
  });
  return readEnvelope(await response.json());
}

/** Has a one-time code sent to this address. */
export const requestOTP = (email: string) => open('otp/request', { email });

export const verifyOTP = (email: string, code: string) => open('otp/verify', { email, code });

export const verifySocialToken = (provider: SocialProvider, idToken: string) =>
  open('social/verify', { provider, idToken });

/** Renews the access token. An answer that can't be read counts as a refusal with its status. */
export function refreshMPCToken(
  accessToken: string | null,
  refreshToken: string | null,
  requestId?: string | null,
): Promise<RefreshEnvelope> {
  return withTimeLimit(REFRESH_TIMEOUT_MS, async (signal) => {
    const response = await fetch(endpoint('refresh'), {
      method: 'POST',
      headers: {
        ...JSON_BODY,
        ...(accessToken ? { Authorization: `Bearer ${accessToken}` } : {}),
        ...RENEWABLE,
      },
      body: refreshToken ? JSON.stringify({ refreshToken, requestId: requestId ?? undefined }) : undefined,
      signal,
    });
    const answer = parseJson(await response.text());
    const unreadable = { success: false, error: response.statusText || 'Failed to refresh MPC token' };
    return { ...(answer === undefined ? unreadable : readEnvelope(answer)), statusCode: response.status };
  });
}

export async function getMPCUser(accessToken: string): Promise<AuthEnvelope> {
  const response = await fetch(endpoint('me'), { headers: { Authorization: `Bearer ${accessToken}` } });
  return readEnvelope(await response.json());
}

/** Ends a session at the service. Fails unless it is over: done now, or of no use to anybody before. */
export function revokeMPCSession(refreshToken: string): Promise<void> {
  return withTimeLimit(REVOKE_TIMEOUT_MS, async (signal) => {
    const response = await fetch(endpoint('logout'), {
      method: 'POST',
      headers: JSON_BODY,
      body: JSON.stringify({ refreshToken }),
      signal,
    });
    // A token that has run out is refused for good: there is nothing left to end.
    const isOver = response.ok || [400, 401, 403, 404, 410, 422].includes(response.status);
    if (!isOver) throw new Error('Wallet session revocation unavailable');
  });
}
