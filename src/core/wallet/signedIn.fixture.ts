import { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { secureStorage } from '@/core/sdk/secureStorage';
import { getAccessToken, onUnauthorized, signInWithOtp } from '@/core/session';
import { requestOTP } from '@/core/session/authService';
import type { ConnectedSandbox } from '../../../jest/sandbox';
import { useMPCStore } from './mpcStore';
import { syncManagedWallets } from './syncManagedWallets';

/** Signs somebody in as on the phone, with the code from their mail. */
export async function signInAs(sandbox: ConnectedSandbox, email: string) {
  await requestOTP(email);
  return signInWithOtp(email, sandbox.told.at(-1)?.slice(-6) ?? '');
}

/** Signs somebody in who can send at once: the addresses of their wallets, and an SDK that asks in their name. */
export async function signInWithWallets(sandbox: ConnectedSandbox, email = 'ada@example.com') {
  await signInAs(sandbox, email);
  await syncManagedWallets(email);
  const { evm, solana } = useMPCStore.getState().wallets;
  if (!evm || !solana) throw new Error(`${email} has no wallets`);
  const auth = { getAccessToken, onUnauthorized };
  const sdk = new NuvraSDK({ baseUrl: 'http://localhost:8787/api', auth }, secureStorage);
  // Its first question is answered here, so that tests may count what is asked from now on.
  await sdk.xpReady;
  return { evm: evm.address as `0x${string}`, solana: solana.address, sdk };
}
