import { HIDDEN } from '@/core/assets/formatters/hidden';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';

/** The amount as a dock shows it: it stands on every tab, also on the one where the balances were hidden. */
export const useShownAmount = (amount: string): string =>
  usePortfolioStore(selectIsBalanceHidden) ? HIDDEN : amount;
