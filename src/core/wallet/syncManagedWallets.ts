import { useAuthStore } from '@/core/auth/authStore';
import { getAccessToken } from '@/core/session';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { expireMPCSession } from './expireMPCSession';
import { MPCWalletConnector } from './MPCWalletConnector';
import { isMPCAuthExpiredError } from './mpcErrors';
import { useMPCStore } from './mpcStore';
import { withMPCAuthRetry } from './readiness';
import { sameEvmAddress } from './signing/sameEvmAddress';

/**
 * Loads the signed-in person's wallets, and makes them on the first sign-in. An answer that comes after
 * somebody else has signed in is dropped: money sent to a wrong address would be lost.
 */
export async function syncManagedWallets(email: string | null): Promise<void> {
  const owner = noteOwner();
  const { setStatus, setProgress, setError, setWallets } = useMPCStore.getState().actions;
  setStatus('connecting');
  keepOwnAddresses(owner);
  try {
    const connector = MPCWalletConnector.getInstance();
    const { evm, solana, areNew } = await owner.settle(
      withMPCAuthRetry(async () => {
        await owner.settle(connector.init(getAccessToken));
        const found = await owner.settle(connector.syncWallets());
        if (found.evm || found.solana) return { ...found, areNew: false };
        setProgress('Setting up your wallet');
        return { ...(await connector.createWallets(email ?? '')), areNew: true };
      }),
    );
    setWallets({ evm, solana });
    setProgress(null);
    setError(null);
    if (areNew) useAuthStore.getState().requestProfileRefresh();
  } catch (error) {
    if (!owner.isCurrent()) return;
    setProgress(null);
    setStatus('error');
    setError(error instanceof Error ? error.message : 'Wallet setup failed');
    if (isMPCAuthExpiredError(error)) expireMPCSession();
  }
}

let kept: { owner: WorkOwner; stop: () => void } | undefined;

/**
 * Gives the person's profile the addresses of their own wallets, whenever it is loaded: it may come before there are any, lack
 * them, or name somebody else's.
 */
function keepOwnAddresses(owner: WorkOwner): void {
  if (kept?.owner.isCurrent()) return;
  kept?.stop();
  let named = '';
  let isWriting = false;
  const keep = () => {
    const { user, profileSubject, applyWalletAddresses } = useAuthStore.getState();
    if (isWriting || !user || !owner.isCurrent() || profileSubject !== owner.subject) return;
    const { wallets, actions } = useMPCStore.getState();
    const { evm, solana } = wallets;
    if (user.bnbWallet && !sameEvmAddress(user.bnbWallet, evm?.address)) named = user.bnbWallet;
    // Some people have several wallets: which of them the app uses, the profile says.
    const chosen = (evm && MPCWalletConnector.getInstance().findListedEvmWallet(named)) ?? evm;
    isWriting = true;
    if (chosen?.walletId !== evm?.walletId) actions.setWallets({ evm: chosen, solana });
    applyWalletAddresses({ bnbWallet: chosen?.address, solWallet: solana?.address });
    isWriting = false;
  };
  const stops = [useAuthStore.subscribe(keep), useMPCStore.subscribe(keep)];
  kept = {
    owner,
    stop() {
      for (const stop of stops) stop();
    },
  };
  keep();
}
