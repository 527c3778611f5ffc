import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAuthStore } from '@/core/auth/authStore';
import { messageOf } from '@/core/errorMessage';
import { useOnReconnect } from '@/core/query/useOnReconnect';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { openLinkedPredictionAccountRecovery } from '@/core/trading/linked/linkedAccountRecovery';
import { getLinkedAccountSelectionIntent } from '@/core/trading/linked/linkedAccountStatus';
import {
  useLinkedAccounts,
  useLinkedPredictionTradingAccount,
} from '@/core/trading/linked/linkedAccountStore';
import { loadLinkedAccounts } from '@/core/trading/linked/loadLinkedAccounts';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { chooseLinkedAccount, chooseManagedAccount } from './chooseAccount';

/** The picker's accounts, read anew whenever it opens, and what a press on one does. */
export function useAccountPicker(close: () => void) {
  const { t } = useTranslation();
  const userId = useAuthStore(({ user }) => (user ? String(user.id) : null));
  const { accounts, signerAvailability } = useLinkedAccounts();
  const tradingAccount = useLinkedPredictionTradingAccount();
  const [running, setRunning] = useState(0);
  const [error, setError] = useState<string | null>(null);
  const [hasFailedToLoad, setFailedToLoad] = useState(false);
  const isOpen = useRef(true);

  async function run(work: Promise<unknown>, otherwise: string) {
    setRunning((count) => count + 1);
    setError(null);
    await work.catch((failure) => setError(messageOf(failure) ?? otherwise));
    setRunning((count) => count - 1);
  }

  async function loadAccounts() {
    if (!userId) return;
    setRunning((count) => count + 1);
    setFailedToLoad(false);
    await loadLinkedAccounts(userId).catch(() => setFailedToLoad(true));
    setRunning((count) => count - 1);
  }

  const load = useEffectEvent(loadAccounts);
  useEffect(() => {
    isOpen.current = true;
    void load();
    return () => {
      isOpen.current = false;
    };
  }, []);

  useOnReconnect(() => hasFailedToLoad && loadAccounts());

  function chooseMpc() {
    chooseManagedAccount();
    haptics.select();
    close();
  }

  function chooseLinked(account: LinkedPredictionAccount) {
    const hasKey = signerAvailability[account.accountId] === true;
    if (getLinkedAccountSelectionIntent(account, hasKey) !== 'trade') {
      haptics.select();
      close();
      openLinkedPredictionAccountRecovery(account.accountId);
      return;
    }
    if (!userId || !account.signerAddress) {
      setError(t('accountPicker.reimportFirst', 'Re-import this account before trading.'));
      return;
    }
    const choosing = chooseLinkedAccount(userId, account).then((isChosen) => {
      if (!isChosen || !isOpen.current) return;
      haptics.success();
      close();
    });
    void run(choosing, t('accountPicker.authorizeFailed', 'This account could not be authorized.'));
  }

  const isBusy = running > 0;
  return {
    accounts,
    signerAvailability,
    tradingAccount,
    isBusy,
    error,
    hasFailedToLoad,
    loadAccounts,
    chooseMpc,
    chooseLinked,
  };
}
