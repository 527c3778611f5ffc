import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import {
  MANAGED_ACCOUNT_ID,
  useLinkedPredictionAccountStore,
  useLinkedPredictionPortfolioAccount,
} from '@/core/trading/linked/linkedAccountStore';
import { shouldIncludeHip4Portfolio } from '../hip4History/portfolioGates';

/** What the portfolio shows. */
export interface PortfolioScope {
  /** "all", "mpc" or the id of a linked account. */
  selection: string;
  /** The one linked account that is shown, if it is one. */
  linked: LinkedPredictionAccount | null;
  hasPolymarket: boolean;
  hasHip4: boolean;
}

/** `platform` "hyperliquid" narrows the portfolio to that venue. */
export function usePortfolioScope(platform: 'all' | 'hyperliquid'): PortfolioScope {
  const shown = useLinkedPredictionPortfolioAccount();
  const stored = useLinkedPredictionAccountStore(({ portfolioSelection }) => portfolioSelection);
  const hasPolymarket = platform === 'all';
  // Only the managed account trades on Hyperliquid: beside those shares, the cash of another would be wrong.
  const linked = hasPolymarket ? shown : null;
  // The chosen account may have been unlinked.
  const selection =
    linked?.accountId ?? (hasPolymarket && stored !== MANAGED_ACCOUNT_ID ? 'all' : MANAGED_ACCOUNT_ID);
  return {
    selection,
    linked,
    hasPolymarket,
    hasHip4: shouldIncludeHip4Portfolio({ initialPlatform: platform, portfolioSelection: selection }),
  };
}
