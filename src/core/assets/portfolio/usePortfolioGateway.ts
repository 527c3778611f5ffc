import { useMemo } from 'react';
import type { BalanceReader } from '../prices/priceHooks';
import type { QuantityToken } from './holdings';
import type { AssetQuantity, BalanceMap, PortfolioToken } from './portfolioToken';
import { type PortfolioOptions, usePortfolio } from './usePortfolio';

/** What flows see of the portfolio. A getter that is called after a wait gives the figures of that moment. */
export interface PortfolioGateway {
  /** Hidden holdings, suspected spam and prediction cash are among the rows. */
  getPortfolio(): readonly PortfolioToken[];
  /** For display and comparison. Of pUSD it gives what the person's own wallet holds, never their prediction cash. */
  getTokenBalance: BalanceReader;
  /** For anything that is signed. */
  getTokenQuantity(token: QuantityToken): AssetQuantity | null;
  getTotalBalance(): number;
  getBalances(): BalanceMap;
  /** Never fails; after a failed read the last figures stay. */
  reloadPortfolioInStealth(): Promise<void>;
  /** Loading, with nothing to show yet. */
  isLoading: boolean;
  /** The backend's portfolio is there, and no other source is still on its first read. */
  isReady: boolean;
  /** Every source has answered: what is not among the rows is not held, and a sum of them is the whole sum. */
  isComplete: boolean;
  /** A source could not be read, and is missing in the rows. */
  hasFailed: boolean;
}

/** The record keeps its identity while nothing that it hands out changes. */
export function usePortfolioGateway(options: PortfolioOptions = {}): PortfolioGateway {
  const {
    getHoldings,
    getTokenBalance,
    getTokenQuantity,
    reloadPortfolioInStealth,
    isLoading,
    isReady,
    readState,
    // A flow that sends or converts cannot spend what lies on Hyperliquid, and should not wait for it.
  } = usePortfolio({ ...options, includeHyperliquid: options.includeHyperliquid ?? false });
  const getters = useMemo(
    () => ({
      getPortfolio: () => getHoldings().portfolio,
      getTotalBalance: () => getHoldings().totalBalance,
      getBalances: () => getHoldings().balances,
    }),
    [getHoldings],
  );
  return useMemo(
    () => ({
      ...getters,
      getTokenBalance,
      getTokenQuantity,
      reloadPortfolioInStealth,
      isLoading,
      isReady,
      isComplete: readState === 'complete',
      hasFailed: readState === 'failed',
    }),
    [getters, getTokenBalance, getTokenQuantity, reloadPortfolioInStealth, isLoading, isReady, readState],
  );
}

/** The same hook under its second name. */
export const createPortfolioGateway = usePortfolioGateway;
