import { clearPolymarketApiCreds } from '@/core/sdk/caches/polymarketCredentials';
import { signOut } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { onLogout, onSignedOut, removeAfterLogout } from '@/core/signOut';
import { personHome } from '@/core/stores/homes';
import { MPCWalletConnector } from '@/core/wallet/MPCWalletConnector';
import { fastStore } from '@/platform/storage';
import { selectBnbWallet, useAuthStore } from './authStore';
import { runMutation } from './runMutation';

const SEED_CONFIRMED_KEY = 'isSeedConfirmed';
/** The EVM address of whoever is logging out, empty without one: noted until nothing secret of theirs is left. */
const LEAVING_KEY = 'nuvra_logout_unfinished';
/** The same in memory, for a device whose store is full. */
let leaving: string | undefined;

// Also runs at the next start when the app was closed during the logout.
onSignedOut('secrets', removeSecrets);
onLogout('wallet secrets', () => MPCWalletConnector.getInstance().logout());
onLogout('trading credentials', clearPolymarketApiCreds);

/** Signs out for good: also the wallet's secrets leave this device. Never fails. */
export async function logout(): Promise<void> {
  // Noted now, because the sign-out empties the profile.
  leaving = selectBnbWallet(useAuthStore.getState()) ?? '';
  try {
    fastStore.set(LEAVING_KEY, leaving);
  } catch {
    // A full store: the secrets still go now, unless the app is closed meanwhile.
  }
  await signOut('user_logout').catch(() => undefined);
}

/** A session that was ended by the service leaves them: the same person is likely to come back. */
async function removeSecrets(): Promise<void> {
  const evmAddress = leaving ?? fastStore.getString(LEAVING_KEY);
  if (evmAddress === undefined) return;
  // Only the removal is tried again, never the sign-out: by then somebody else may be signed in.
  await runMutation(async () => {
    const failed = await removeAfterLogout(evmAddress || null);
    if (failed.length > 0) throw new Error(`Not removed at logout: ${failed.join(', ')}`);
  }).catch(() => undefined);
  leaving = undefined;
  fastStore.remove(LEAVING_KEY);
}

/** Remembers that the person has written down their seed phrase. A failure leaves it as it was. */
export async function confirmSeed(): Promise<void> {
  const owner = noteOwner();
  try {
    await personHome.async.setItem(SEED_CONFIRMED_KEY, 'true');
    if (owner.isCurrent()) useAuthStore.getState().setSeedConfirmed(true);
  } catch {
    // Nothing was confirmed.
  }
}
