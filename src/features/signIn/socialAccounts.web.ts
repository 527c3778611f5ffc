import { isRecord, readText } from '@/core/records';
import { env, IS_LOCAL_BACKEND } from '@/core/sdk/environment';
import type { SocialProvider } from '@/core/session/authService';

type GoogleAnswer = { type: 'success'; idToken: string | null } | { type: 'cancelled' };
type GoogleObstacle = 'dismissed' | 'play_services';

/** Beside a local sandbox, which stands in for Google and Apple, both can be walked. Elsewhere a browser has neither yet. */
export const SOCIAL_PROVIDERS: readonly SocialProvider[] = IS_LOCAL_BACKEND ? ['apple', 'google'] : [];

export function configureGoogle(): void {}

export async function askGoogle(): Promise<GoogleAnswer> {
  const email = window.prompt('Google account', 'ada@example.com');
  return email
    ? { type: 'success', idToken: await requestIdentityToken('google', email) }
    : { type: 'cancelled' };
}

export const readGoogleObstacle = (_error: unknown): GoogleObstacle | null => null;

class AppleDismissedError extends Error {}

export async function askApple(): Promise<string | null> {
  const email = window.prompt('Apple account', 'ada@example.com');
  if (!email) throw new AppleDismissedError();
  return requestIdentityToken('apple', email);
}

export const isAppleDismissal = (error: unknown): boolean => error instanceof AppleDismissedError;

async function requestIdentityToken(provider: SocialProvider, email: string): Promise<string | null> {
  const response = await fetch(`${env.MPC_API_URL}/sandbox/identity-token`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ provider, email }),
  });
  const answer: unknown = await response.json();
  const data = isRecord(answer) && isRecord(answer.data) ? answer.data : {};
  return readText(data.idToken) ?? null;
}
