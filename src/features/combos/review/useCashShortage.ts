import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { formatSpendableUsd } from '@/core/figures';
import { getVenueCash } from '@/core/predictions/accounts/positionsAndCash';
import { nameCashElsewhere } from '@/core/trading/cash/useCashElsewhere';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { useLinkedPredictionTradingAccount } from '@/core/trading/linked/linkedAccountStore';
import { openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';

/**
 * What there is instead, for a stake that the managed account can't pay: combos cost cash on Polymarket, and the dock also
 * counts what lies on Hyperliquid.
 */
export function useCashShortage(stake: string): string | undefined {
  const { t } = useTranslation();
  const isManaged = useLinkedPredictionTradingAccount() === null;
  const { data, isError } = usePredictionCashBalance(isManaged);
  const isHidden = usePortfolioStore(selectIsBalanceHidden);
  const cash = isManaged && !isError ? getVenueCash(data) : undefined;
  if (cash === undefined || !(Number(stake) > Number(cash))) return undefined;
  const has = t('upOrDown.trade.short', 'You have {{balance}}', {
    balance: formatSpendableUsd(Number(cash)),
  });
  return [has, !isHidden && nameCashElsewhere(data)].filter(Boolean).join(' · ');
}

/** The way on. It also offers to bring over what lies on Hyperliquid. */
export const addComboFunds = () =>
  runGuarded(DOUBLE_TAP_MS, () => openPredictionDeposit({ platform: 'polymarket' }));
