import { useAuth } from '@/core/auth/AuthProvider';
import { formatSpendableUsd } from '@/core/figures';
import { getVenueCash } from '@/core/predictions/accounts/positionsAndCash';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';

export interface CashSendContext {
  /** Dollars that can leave the account, exactly; "0" as long as they are unknown. */
  balance: string;
  balanceFormatted: string;
  isBalanceReady: boolean;
  hasBalanceFailed: boolean;
  proxyAddress: string | null;
  /** The account pays into an address that a quote names, in place of making calls. */
  useDepositAddress: boolean;
  /** Cash can be sent at all. */
  isCashAvailable: boolean;
}

/** What there is to send, and how it leaves. Cash on Hyperliquid is no part of it. */
export function useCashSendContext(enabled = true): CashSendContext {
  const { user } = useAuth();
  const cash = usePredictionCashBalance(enabled);
  const setup = useUnifiedTradingSetup('polymarket', { enabled });
  const known = [getVenueCash(cash.data), setup.isBalanceLoaded ? setup.balance : null].find(isAmount);
  const balance = known ?? '0';
  const proxyAddress = user?.polymarketProxyAddress?.trim() ? user.polymarketProxyAddress : null;
  return {
    balance,
    balanceFormatted: formatSpendableUsd(Number(balance)),
    isBalanceReady: known !== undefined,
    // Either may tell it.
    hasBalanceFailed: known === undefined && cash.isFetched && !setup.isBalanceLoading,
    proxyAddress,
    useDepositAddress: user?.polymarketWalletType === 'deposit',
    isCashAvailable: proxyAddress !== null,
  };
}

const isAmount = (text: string | null | undefined): text is string =>
  Boolean(text) && Number.isFinite(Number(text));
