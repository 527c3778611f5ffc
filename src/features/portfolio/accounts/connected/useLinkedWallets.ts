import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useOnReconnect } from '@/core/query/useOnReconnect';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { loadLinkedAccounts } from '@/core/trading/linked/loadLinkedAccounts';
import { createLinkedWalletApi, type WalletLink } from '../walletLinks';

/**
 * The person's linked accounts, which of their keys are on this device, and the wallets that were imported.
 * `onFirstLoad` is told the accounts once.
 */
export function useLinkedWallets(
  userId: string,
  onFirstLoad: (accounts: readonly LinkedPredictionAccount[]) => void,
) {
  const { userId: listedFor, accounts, signerAvailability } = useLinkedAccounts();
  const [wallets, setWallets] = useState<readonly WalletLink[]>([]);
  const [isLoading, setLoading] = useState(true);
  const [hasFailed, setFailed] = useState(false);
  const isFirstLoad = useRef(true);
  /** Counts what this screen has changed: a list that was asked for before a change is out of date. */
  const changes = useRef(0);

  async function load(): Promise<void> {
    setLoading(true);
    setFailed(false);
    const owner = noteOwner();
    const noted = changes.current;
    // One of them failing keeps nobody from the other.
    const [accountList, walletList] = await Promise.allSettled([
      loadLinkedAccounts(userId),
      createLinkedWalletApi(getAccessToken).list(),
    ]);
    if (!owner.isCurrent()) return;
    if (changes.current !== noted) return load();
    if (walletList.status === 'fulfilled') setWallets(walletList.value);
    setFailed(accountList.status === 'rejected' || walletList.status === 'rejected');
    setLoading(false);
    if (accountList.status === 'fulfilled' && isFirstLoad.current) {
      isFirstLoad.current = false;
      onFirstLoad(accountList.value);
    }
  }

  const loadOnce = useEffectEvent(load);
  useEffect(() => {
    void loadOnce();
  }, []);

  useOnReconnect(() => hasFailed && load());

  function changeWallets(change: (wallets: readonly WalletLink[]) => readonly WalletLink[]): void {
    changes.current += 1;
    setWallets(change);
  }

  return {
    accounts,
    /** False until the accounts have been read once: there may be more than `accounts` tells. */
    isListed: listedFor !== undefined,
    signerAvailability,
    wallets,
    isLoading,
    hasFailed,
    load,
    addWallet: (wallet: WalletLink) =>
      changeWallets((known) => [...known.filter(({ accountId }) => accountId !== wallet.accountId), wallet]),
    dropWallet: ({ accountId: gone }: WalletLink) =>
      changeWallets((known) => known.filter(({ accountId }) => accountId !== gone)),
  };
}

export type LinkedWallets = ReturnType<typeof useLinkedWallets>;
