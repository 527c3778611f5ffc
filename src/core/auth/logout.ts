import { captureHandledError } from '@/core/analytics';
import { delay } from '@/core/chains/delay';
import { clearPolymarketApiCreds } from '@/core/sdk/caches/polymarketCredentials';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { signOut } from '@/core/session';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { setSignOutAsked } from '@/core/session/signOutSteps';
import { onLogout, onSignedOut, removeAfterLogout } from '@/core/signOut';
import { personHome } from '@/core/stores/homes';
import { MPCWalletConnector } from '@/core/wallet/MPCWalletConnector';
import { fastStore } from '@/platform/storage';
import { withTimeLimit } from '@/platform/timeLimit';
import { selectBnbWallet, useAuthStore } from './authStore';

const SEED_CONFIRMED_KEY = 'isSeedConfirmed';
/** The EVM address of whoever is logging out, empty without one: noted until nothing secret of theirs is left. */
const LEAVING_KEY = 'nuvra_logout_unfinished';
/** The same in memory, for a device whose store is full. */
let leaving: string | undefined;

// Also runs at the next start when the app was closed during the logout.
onSignedOut('secrets', removeSecrets);
onLogout('wallet secrets', () => MPCWalletConnector.getInstance().logout());
onLogout('trading credentials', clearPolymarketApiCreds);

/** Returns a promise only when there is something to wait for. */
type LastRequest = (sdk: NuvraSDK, owner: WorkOwner) => Promise<unknown> | undefined;

const lastRequests = new Map<string, LastRequest>();
/** Nobody is kept signed in by a backend that doesn't answer. */
const LAST_REQUESTS_MS = 2500;
const SECOND_TRY_MS = 1000;

/** What a chosen logout tells the backend while the session still lives. It is tried once, and briefly. */
export function onBeforeLogout(name: string, request: LastRequest): void {
  lastRequests.set(name, request);
}

/** Signs out for good: also the wallet's secrets leave this device. Never fails. */
export async function logout(sdk: NuvraSDK | null = null): Promise<void> {
  const owner = noteOwner();
  // Noted now, because the sign-out empties the profile.
  leaving = selectBnbWallet(useAuthStore.getState()) ?? '';
  try {
    fastStore.set(LEAVING_KEY, leaving);
  } catch {
    // A full store: the secrets still go now, unless the app is closed meanwhile.
  }
  setSignOutAsked(true);
  const requests = sdk ? [...lastRequests.values()].flatMap((request) => request(sdk, owner) ?? []) : [];
  if (requests.length > 0) {
    await withTimeLimit(LAST_REQUESTS_MS, (signal) =>
      Promise.race([
        Promise.allSettled(requests),
        new Promise((end) => signal.addEventListener('abort', end)),
      ]),
    );
    // The session has ended meanwhile, and took the secrets along.
    if (!owner.isCurrent()) return;
  }
  await signOut('user_logout').catch(() => undefined);
}

/** A session that was ended by the service leaves them: the same person is likely to come back. */
async function removeSecrets(): Promise<void> {
  const evmAddress = leaving ?? fastStore.getString(LEAVING_KEY);
  if (evmAddress === undefined) return;
  // Only the removal is tried again, never the sign-out: by then somebody else may be signed in. Every sign-in waits for
  // it, so it must not wait for the app to be in front, as a query or mutation does before it tries again.
  let failed = await removeAfterLogout(evmAddress || null);
  if (failed.length > 0) {
    await delay(SECOND_TRY_MS);
    failed = await removeAfterLogout(evmAddress || null);
  }
  if (failed.length > 0) {
    const error = new Error(`Not removed at logout: ${failed.join(', ')}`);
    captureHandledError(error, { location: 'auth.logout' });
    // The mark stays: the sign-out is then finished at the next start or sign-in.
    throw error;
  }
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
