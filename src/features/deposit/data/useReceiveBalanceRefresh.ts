import { useEffect } from 'react';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';

const REFRESH_INTERVAL_MS = 15_000;

/** Keeps the balances fresh while the person waits for money: at once, then regularly, never in the background. */
export function useReceiveBalanceRefresh(isEnabled: boolean): void {
  const { refreshBalances } = useBalanceRefresh();
  const isRefreshing = useIsAppActive() && isEnabled;
  useEffect(() => {
    if (!isRefreshing) return;
    let isBusy = false;
    const refresh = async () => {
      if (isBusy) return;
      isBusy = true;
      await refreshBalances();
      isBusy = false;
    };
    void refresh();
    const timer = setInterval(refresh, REFRESH_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [isRefreshing, refreshBalances]);
}
