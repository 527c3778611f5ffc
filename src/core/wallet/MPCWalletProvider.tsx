import { focusManager, onlineManager } from '@tanstack/react-query';
import { createContext, type ReactNode, useContext, useEffect, useMemo } from 'react';
import { useSession } from '@/core/session';
import { expireMPCSession } from './expireMPCSession';
import { MPCWalletConnector } from './MPCWalletConnector';
import { isMPCAuthExpiredError } from './mpcErrors';
import { selectHasMPCWallet, selectMPCWalletAddresses, useMPCStore } from './mpcStore';
import { ensureMPCReadyForAction, withMPCAuthRetry } from './readiness';
import type { Review } from './signing/review';
import { syncManagedWallets } from './syncManagedWallets';
import type { WalletChain } from './walletChain';

interface MPCWalletContextValue {
  isConnected: boolean;
  hasWallets: boolean;
  isSettingUp: boolean;
  addresses: Record<WalletChain, string | null>;
  signTransaction(chain: WalletChain, transaction: string, review: Review<string>): Promise<string>;
  signMessage(
    chain: WalletChain,
    message: string | Uint8Array,
    review: Review<string | Uint8Array>,
  ): Promise<string>;
  signHash(chain: WalletChain, hash: string, review: Review<string>): Promise<string>;
}

const MPCWalletContext = createContext<MPCWalletContextValue | null>(null);

const signing: Pick<MPCWalletContextValue, 'signTransaction' | 'signMessage' | 'signHash'> = {
  async signTransaction(chain, transaction, review) {
    const reviewed = await review.pass(transaction);
    return signWithWallet(chain, (connector) => connector.signTransaction(chain, reviewed));
  },
  async signMessage(chain, message, review) {
    const reviewed = await review.pass(message);
    return signWithWallet(chain, (connector) => connector.signMessage(chain, reviewed));
  },
  async signHash(chain, hash, review) {
    const reviewed = await review.pass(hash);
    return signWithWallet(chain, (connector) => connector.signHash(chain, reviewed));
  },
};

const TRY_AGAIN_MS = 15_000;

/** Follows the session: loads the wallets of whoever is signed in, and keeps nothing while nobody is. */
export function MPCWalletProvider({ children }: { children: ReactNode }) {
  const { subject, email, isRestoring } = useSession();
  const status = useMPCStore(({ session }) => session.status);
  const hasWallets = useMPCStore(selectHasMPCWallet);
  const addresses = useMPCStore(selectMPCWalletAddresses);

  useEffect(() => {
    if (subject) void syncManagedWallets(email);
    // Until it is known who is signed in, the wallets stay that the device has kept: they may be all that can be read.
    else if (!isRestoring) {
      MPCWalletConnector.getInstance().resetSession();
      useMPCStore.getState().actions.reset();
    }
  }, [subject, email, isRestoring]);

  // An app that was opened without a network has no wallets, and would take its person for one with a seed phrase.
  const isUnconnected = subject !== null && (status === 'error' || status === 'disconnected');
  useEffect(() => {
    if (!isUnconnected) return;
    const tryAgain = (isBack: boolean) => {
      if (isBack) void syncManagedWallets(email);
    };
    // The service may have been away, or the network back before the request had failed. Wallets that are known from
    // before will do, and every try would make the screens wait for it.
    const timer = hasWallets
      ? undefined
      : setInterval(() => tryAgain(focusManager.isFocused()), TRY_AGAIN_MS);
    const stops = [onlineManager.subscribe(tryAgain), focusManager.subscribe(tryAgain)];
    return () => {
      clearInterval(timer);
      for (const stop of stops) stop();
    };
  }, [isUnconnected, hasWallets, email]);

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
