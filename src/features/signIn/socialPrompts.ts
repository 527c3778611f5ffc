import type { SignInResult } from '@/core/session';
import { askApple, askGoogle } from './socialAccounts';
import type { LoginWithSocial } from './useMPCAuth';

export type PromptResult =
  { success: true; data: SignInResult } | { success: false; error: string; cancelled?: boolean };

/** Lets the person pick a Google account and opens a session with it. */
export async function performGoogleSignIn(
  login: LoginWithSocial,
  noTokenText: string,
): Promise<PromptResult> {
  const answer = await askGoogle();
  if (answer.type === 'cancelled') return { success: false, error: '', cancelled: true };
  if (!answer.idToken) return { success: false, error: noTokenText };
  return { success: true, data: await login('google', answer.idToken) };
}

/** The same with an Apple account. */
export async function performAppleSignIn(login: LoginWithSocial, noTokenText: string): Promise<PromptResult> {
  const idToken = await askApple();
  if (!idToken) return { success: false, error: noTokenText };
  return { success: true, data: await login('apple', idToken) };
}
