import { getAccessToken, getSessionState, onUnauthorized } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { MPCWalletConnector } from './MPCWalletConnector';
import {
  MPCAuthExpiredError,
  MPCSessionRefreshUnavailableError,
  MPCWalletUnavailableError,
} from './mpcErrors';
import { type MPCWalletInfo, useMPCStore } from './mpcStore';
import type { WalletChain } from './walletChain';
import { getCurrentWalletType } from './walletType';

export type MPCReadiness =
  | { type: 'not_mpc' }
  | {
      type: 'ready';
      chain: WalletChain;
      wallet: MPCWalletInfo;
      wallets: Record<WalletChain, MPCWalletInfo>;
    };

/** Makes sure, before anything is signed, that the session lives and both wallets are known. */
export async function ensureMPCReadyForAction({ chain }: { chain: WalletChain }): Promise<MPCReadiness> {
  if (getCurrentWalletType() !== 'mpc') return { type: 'not_mpc' };
  if (getSessionState().status !== 'signed_in') throw new MPCAuthExpiredError();
  const owner = noteOwner();
  const connector = MPCWalletConnector.getInstance();
  if (!connector.isInitialized()) await owner.settle(connector.init(getAccessToken));
  let { evm, solana } = useMPCStore.getState().wallets;
  if (!evm || !solana) {
    ({ evm, solana } = await owner.settle(connector.syncWallets()));
    useMPCStore.getState().actions.setWallets({ evm, solana });
  }
  if (!evm || !solana) throw new MPCWalletUnavailableError(evm ? 'solana' : 'evm');
  await owner.settle(connector.setWalletId('evm', evm.walletId));
  await owner.settle(connector.setWalletId('solana', solana.walletId));
  const wallets = { evm, solana };
  return { type: 'ready', chain, wallet: wallets[chain], wallets };
}

/** Runs the operation, and once more with a renewed session when the service had refused the token. */
export async function withMPCAuthRetry<Result>(operation: () => Promise<Result>): Promise<Result> {
  const owner = noteOwner();
  try {
    return await operation();
  } catch (error) {
    if (!(error instanceof MPCAuthExpiredError)) throw error;
  }
  const refusedToken = MPCWalletConnector.getInstance().getLastToken();
  const renewedToken = refusedToken && (await onUnauthorized(refusedToken));
  if (getSessionState().status !== 'signed_in') throw new MPCAuthExpiredError();
  // Whoever signed in meanwhile must not sign what somebody else had begun.
  owner.assertCurrent();
  if (!renewedToken) throw new MPCSessionRefreshUnavailableError();
  // Nor may a refusal that comes later end the next person's session.
  return owner.settle(operation());
}

/** The same, for whoever asks outside `withMPCAuthRetry`: one refused token must not end a session that can be renewed. */
export const getReadyForAction = (action: { chain: WalletChain }): Promise<MPCReadiness> =>
  withMPCAuthRetry(() => ensureMPCReadyForAction(action));
