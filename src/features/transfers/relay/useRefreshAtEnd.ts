import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import type { HearProgress } from './transferTeller';

/** Reads the balances anew when money has arrived, or is back. */
export function useRefreshAtEnd(): HearProgress {
  const { scheduleBalanceRefresh } = useBalanceRefresh();
  return ({ state }) => {
    if (state !== 'delivered' && state !== 'refunded') return;
    scheduleBalanceRefresh(undefined, { includePrediction: true, includePortfolio: true });
  };
}
