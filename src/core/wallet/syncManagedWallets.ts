import { useAuthStore, type WalletAddresses } from '@/core/auth/authStore';
import { getAccessToken } from '@/core/session';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { expireMPCSession } from './expireMPCSession';
import { MPCWalletConnector } from './MPCWalletConnector';
import { isMPCAuthExpiredError } from './mpcErrors';
import { useMPCStore } from './mpcStore';
import { withMPCAuthRetry } from './readiness';

/**
 * Loads the signed-in person's wallets, and makes them on the first sign-in. An answer that comes after
 * somebody else has signed in is dropped: money sent to a wrong address would be lost.
 */
export async function syncManagedWallets(email: string | null): Promise<void> {
  const owner = noteOwner();
  const { setStatus, setProgress, setError, setWallets } = useMPCStore.getState().actions;
  setStatus('connecting');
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
    fillInProfile(owner, { bnbWallet: evm?.address ?? null, solWallet: solana?.address ?? null });
    if (areNew) useAuthStore.getState().requestProfileRefresh();
  } catch (error) {
    if (!owner.isCurrent()) return;
    setProgress(null);
    setStatus('error');
    setError(error instanceof Error ? error.message : 'Wallet setup failed');
    if (isMPCAuthExpiredError(error)) expireMPCSession();
  }
}

let stopFillingIn = () => {};

/**
 * Gives the person's profile the addresses it lacks. One that was asked for before there were wallets may arrive
 * only after them: it gets them, too.
 */
function fillInProfile(owner: WorkOwner, addresses: WalletAddresses): void {
  const fillIn = () => {
    const { profileSubject, applyWalletAddresses } = useAuthStore.getState();
    if (owner.isCurrent() && profileSubject === owner.subject) applyWalletAddresses(addresses);
  };
  stopFillingIn();
  stopFillingIn = useAuthStore.subscribe(fillIn);
  fillIn();
}
