import { focusManager, onlineManager } from '@tanstack/react-query';
import { createContext, type ReactNode, useContext, useEffect, useMemo } from 'react';
import { useSession } from '@/core/session';
import { expireMPCSession } from './expireMPCSession';
import { MPCWalletConnector } from './MPCWalletConnector';
import { isMPCAuthExpiredError } from './mpcErrors';
import { selectHasMPCWallet, selectMPCWalletAddresses, useMPCStore } from './mpcStore';
import { ensureMPCReadyForAction, withMPCAuthRetry } from './readiness';
import { syncManagedWallets } from './syncManagedWallets';
import type { WalletChain } from './walletChain';

interface MPCWalletContextValue {
  isConnected: boolean;
  hasWallets: boolean;
  isSettingUp: boolean;
  addresses: Record<WalletChain, string | null>;
  signTransaction(chain: WalletChain, transaction: string): Promise<string>;
  signMessage(chain: WalletChain, message: string | Uint8Array): Promise<string>;
  signHash(chain: WalletChain, hash: string): Promise<string>;
}

const MPCWalletContext = createContext<MPCWalletContextValue | null>(null);

const signing = {
  signTransaction: (chain: WalletChain, transaction: string) =>
    signWithWallet(chain, (connector) => connector.signTransaction(chain, transaction)),
  signMessage: (chain: WalletChain, message: string | Uint8Array) =>
    signWithWallet(chain, (connector) => connector.signMessage(chain, message)),
  signHash: (chain: WalletChain, hash: string) =>
    signWithWallet(chain, (connector) => connector.signHash(chain, hash)),
};

/** Follows the session: loads the wallets of whoever is signed in, and keeps nothing while nobody is. */
export function MPCWalletProvider({ children }: { children: ReactNode }) {
  const { subject, email } = useSession();
  const status = useMPCStore(({ session }) => session.status);
  const hasWallets = useMPCStore(selectHasMPCWallet);
  const addresses = useMPCStore(selectMPCWalletAddresses);

  useEffect(() => {
    if (!subject) {
      MPCWalletConnector.getInstance().resetSession();
      useMPCStore.getState().actions.reset();
      return;
    }
    void syncManagedWallets(email);
    // An app that was opened without a network has no wallets, and would take its person for one with a seed phrase.
    const tryAgain = (isBack: boolean) => {
      const hasFailed = useMPCStore.getState().session.status === 'error';
      if (isBack && hasFailed) void syncManagedWallets(email);
    };
    const stops = [onlineManager.subscribe(tryAgain), focusManager.subscribe(tryAgain)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [subject, email]);

  const isConnected = subject !== null && status === 'connected';
  const isSettingUp = subject !== null && status === 'connecting';
  // Everything below this provider is drawn again whenever the value is another one.
  const value = useMemo(
    () => ({ isConnected, hasWallets, isSettingUp, addresses, ...signing }),
    [isConnected, hasWallets, isSettingUp, addresses],
  );
  return <MPCWalletContext value={value}>{children}</MPCWalletContext>;
}

export function useMPCWallet(): MPCWalletContextValue {
  const context = useMPCWalletSafe();
  if (!context) throw new Error('useMPCWallet must be used within MPCWalletProvider');
  return context;
}

export function useMPCWalletSafe(): MPCWalletContextValue | null {
  return useContext(MPCWalletContext);
}

async function signWithWallet(
  chain: WalletChain,
  sign: (connector: MPCWalletConnector) => Promise<string>,
): Promise<string> {
  try {
    return await withMPCAuthRetry(async () => {
      const readiness = await ensureMPCReadyForAction({ chain });
      if (readiness.type !== 'ready') throw new Error(`MPC ${chain} wallet is not available`);
      return sign(MPCWalletConnector.getInstance());
    });
  } catch (error) {
    if (isMPCAuthExpiredError(error)) expireMPCSession();
    throw error;
  }
}
