import { useMemo } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSpotMarkets } from '@/core/hyperliquid/marketData/spotQueries';
import { useOutcomeMeta } from '@/core/hyperliquid/outcomes/outcomeQueries';
import { useUserSpotState } from '@/core/hyperliquid/userState/queries';
import { holdFailure, type Read } from '@/core/query/readState';
import { deriveHyperliquidSpotBalances, type HyperliquidSpotBalances } from './spotBalances';

interface Options {
  enabled?: boolean;
  /** While disabled, go on showing what is cached. */
  retainCachedData?: boolean;
}

/** The signed-in person's spot account. It is live while some screen holds their spot session. */
export function useHyperliquidSpotBalances({
  enabled = true,
  retainCachedData = false,
}: Options = {}): HyperliquidSpotBalances & { isLoading: boolean; reads: readonly Read[] } {
  const { isAuthenticated, walletInfo } = useAuth();
  const address = isAuthenticated && (enabled || retainCachedData) ? walletInfo?.bnbAddress : undefined;
  const options = { enabled: enabled && Boolean(address) };
  const spot = useUserSpotState(address, options);
  const markets = useSpotMarkets(options);
  const outcomes = useOutcomeMeta(options);

  const spotState = spot.data?.spotState;
  const balances = useMemo(
    () => deriveHyperliquidSpotBalances(spotState, markets.data, outcomes.data),
    [spotState, markets.data, outcomes.data],
  );
  // While the exchange stays away, every refresh would count as loading again.
  const isLoading = [spot, markets, outcomes].some((query) => query.isLoading && !query.isFetched);
  // Without the outcomes' names the balances are there all the same.
  return { ...balances, isLoading, reads: [holdFailure(spot), holdFailure(markets)] };
}
