import { HIDDEN } from '@/core/assets/formatters/hidden';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { tradeSignedUsd, tradeUsd } from './tradeTexts';

/** Writes what somebody holds or has won, unless they have hidden their balances. */
export function useHeldMoneyTexts() {
  const isHidden = usePortfolioStore(selectIsBalanceHidden);
  return {
    isHidden,
    heldUsd: (amount: number) => (isHidden ? HIDDEN : tradeUsd(amount)),
    heldSignedUsd: (amount: number) => (isHidden ? HIDDEN : tradeSignedUsd(amount)),
  };
}
