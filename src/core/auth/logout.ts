import { clearPolymarketApiCreds } from '@/core/sdk/caches/polymarketCredentials';
import { signOut } from '@/core/session';
import { onLogout, onSignedOut, removeAfterLogout } from '@/core/signOut';
import { MPCWalletConnector } from '@/core/wallet/MPCWalletConnector';
import { asyncStorage } from '@/platform/asyncStorage';
import { selectBnbWallet, useAuthStore } from './authStore';
import { runMutation } from './runMutation';

const SEED_CONFIRMED_KEY = 'isSeedConfirmed';

onSignedOut('seed confirmation', () => asyncStorage.removeItem(SEED_CONFIRMED_KEY));
onLogout('wallet secrets', () => MPCWalletConnector.getInstance().logout());
onLogout('trading credentials', clearPolymarketApiCreds);

/** Signs out for good: also the wallet's secrets leave this device. Never fails. */
export async function logout(): Promise<void> {
  // Noted now, because the sign-out empties the profile.
  const evmAddress = selectBnbWallet(useAuthStore.getState());
  // Only the removal is tried again, never the sign-out: by then somebody else may be signed in.
  await signOut('user_logout', () =>
    runMutation(async () => {
      const failed = await removeAfterLogout(evmAddress);
      if (failed.length > 0) throw new Error(`Not removed at logout: ${failed.join(', ')}`);
    }),
  ).catch(() => undefined);
}

/** Remembers that the person has written down their seed phrase. A failure leaves it as it was. */
export async function confirmSeed(): Promise<void> {
  try {
    await asyncStorage.setItem(SEED_CONFIRMED_KEY, 'true');
    useAuthStore.getState().setSeedConfirmed(true);
  } catch {
    // Nothing was confirmed.
  }
}
