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
  /** Combos are held by the managed account only. */
  hasCombos: boolean;
  hasHip4: boolean;
}

/** `platform` "hyperliquid" narrows the portfolio to that venue. */
export function usePortfolioScope(platform: 'all' | 'hyperliquid'): PortfolioScope {
  const linked = useLinkedPredictionPortfolioAccount();
  const stored = useLinkedPredictionAccountStore(({ portfolioSelection }) => portfolioSelection);
  // The chosen account may have been unlinked.
  const selection = linked?.accountId ?? (stored === MANAGED_ACCOUNT_ID ? stored : 'all');
  const hasPolymarket = platform === 'all';
  return {
    selection,
    linked,
    hasPolymarket,
    hasCombos: hasPolymarket && !linked,
    hasHip4: shouldIncludeHip4Portfolio({ initialPlatform: platform, portfolioSelection: selection }),
  };
}
