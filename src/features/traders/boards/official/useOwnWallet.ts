import { useAuth } from '@/core/auth/AuthProvider';
import { useLinkedPredictionTradingAccount } from '@/core/trading/linked/linkedAccountStore';

/** The wallet with which the viewer trades on Polymarket. Missing for guests and before the first trade. */
export function useOwnWallet(): string | undefined {
  const { user } = useAuth();
  const linked = useLinkedPredictionTradingAccount();
  return linked?.accountAddress || user?.polymarketProxyAddress || undefined;
}
