import { signInWithOtp } from '@/core/session';
import { requestOTP } from '@/core/session/authService';
import type { ConnectedSandbox } from '../../../jest/sandbox';

/** Signs somebody in as on the phone, with the code from their mail. */
export async function signInAs(sandbox: ConnectedSandbox, email: string) {
  await requestOTP(email);
  return signInWithOtp(email, sandbox.told.at(-1)?.slice(-6) ?? '');
}
