/*
 * Joins four balance sources (the backend's snapshot, Polygon, the wallet-only EVM chains and
 * Hyperliquid spot) into one set of holdings through `composeHoldings`. Callers get plain values
 * to draw and readers that look the holdings up when called. Both come from the same memoised
 * object, so a row and a reader agree within a render. The refresh half reads the sources again
 * and resolves only after the query observers have been told.
 */
import { notifyManager, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { USER_SPOT_STATE_QUERY_KEY_PREFIX } from '@/core/hyperliquid/userState/keys';
import { refreshHyperliquidScopes } from '@/core/hyperliquid/userState/refreshScopes';
import { getReadState } from '@/core/query/readState';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useHyperliquidSpotBalances } from '../hyperliquid/useHyperliquidSpotBalances';
import type { BalanceReader } from '../prices/priceHooks';
import type { PortfolioPnL } from '../sources/chainPortfolio';
import { usePolygonBalances } from '../sources/usePolygonBalances';
import { useWalletOnlyEvmBalances } from '../sources/useWalletOnlyEvmBalances';
import { composeHoldings, findTokenBalance, findTokenQuantity, type QuantityToken } from './holdings';
import { chainPortfolioV2Keys, polygonBalanceKeys, portfolioKeys, walletOnlyEvmBalanceKeys } from './keys';
import {
  selectHideDust,
  selectIsBalanceHidden,
  selectSelectedChain,
  usePortfolioStore,
} from './portfolioStore';
import { useLatest } from './useLatest';
import { usePortfolioData } from './usePortfolioData';

export interface PortfolioOptions {
  /**
   * Default: true. It switches the sources and `useFreshReads`, but `usePortfolioRefresh` is not
   * given it, so a refresh still invalidates the balance queries.
   */
  enabled?: boolean;
  /** Whether the spot account on Hyperliquid counts too. Default: yes, but not in the gateway. */
  includeHyperliquid?: boolean;
}

/**
 * Both backend prefixes are listed because the snapshot can come from either. The array lives
 * outside the hook so that `useFreshReads` gets the same one on every render.
 */
const BALANCES = [
  portfolioKeys.dataAll,
  chainPortfolioV2Keys.all,
  polygonBalanceKeys.all,
  walletOnlyEvmBalanceKeys.all,
  USER_SPOT_STATE_QUERY_KEY_PREFIX,
] as const;

/**
 * One shared object, so `pnl` keeps its identity while the snapshot brings none. Zeros here can
 * therefore also mean "not known yet".
 */
const NO_PNL: PortfolioPnL = { totalPnL: 0, percentageChange: 0 };

/** Everything that the signed-in person holds, with their display preferences. Flows use `usePortfolioGateway`. */
export function usePortfolio({ enabled = true, includeHyperliquid = true }: PortfolioOptions = {}) {
  const backend = usePortfolioData({ enabled });
  const polygon = usePolygonBalances({ enabled });
  const walletOnly = useWalletOnlyEvmBalances({ enabled });
  // The two flags part in one case: with `enabled` false and `includeHyperliquid` true, reading is
  // off while `retainCachedData` stays on.
  const hyperliquid = useHyperliquidSpotBalances({
    enabled: enabled && includeHyperliquid,
    retainCachedData: includeHyperliquid,
  });
  useFreshReads(BALANCES, enabled);

  const { data: snapshot } = backend;
  const { polygonTokens } = polygon;
  const { walletOnlyEvmTokens } = walletOnly;
  const { hyperliquidSpotTokens } = hyperliquid;
  // `useLatest` below tells values apart by identity, so the same inputs must give the same
  // object. Without the memo, each render would hand out new readers.
  const holdings = useMemo(
    () => composeHoldings(snapshot, [...polygonTokens, ...walletOnlyEvmTokens, ...hyperliquidSpotTokens]),
    [snapshot, polygonTokens, walletOnlyEvmTokens, hyperliquidSpotTokens],
  );
  // Feeds two different answers. With three rows composed and Polygon still loading, `isLoading`
  // is false because there is something to show, and `isReady` is false because a source is
  // outstanding.
  const isAnyLoading =
    backend.isLoading || polygon.isLoading || walletOnly.isLoading || hyperliquid.isLoading;
  // Hyperliquid's reads count only when its rows were asked for; otherwise the state speaks for
  // the other three sources alone.
  const readState = getReadState([
    backend.read,
    polygon.read,
    walletOnly.read,
    ...(includeHyperliquid ? hyperliquid.reads : []),
  ]);

  const getHoldings = useLatest(holdings);
  // Each reader calls `getHoldings` at look-up time. If a balance falls from 5 to 3 during a wait,
  // a reader taken before it gives 3 once the new holdings are committed; closing over `holdings`
  // would still give 5.
  const readers = useMemo(() => {
    const getTokenBalance: BalanceReader = (address, chain, kind) =>
      findTokenBalance(getHoldings(), address, chain, kind);
    const getTokenQuantity = (token: QuantityToken) => findTokenQuantity(getHoldings(), token);
    return { getHoldings, getTokenBalance, getTokenQuantity };
  }, [getHoldings]);

  // `error` carries only the backend's failure; the reads of the other sources go into
  // `readState`.
  return {
    portfolio: holdings.portfolio,
    balances: holdings.balances,
    totalBalance: holdings.totalBalance,
    pnl: snapshot?.userPNL ?? NO_PNL,
    ...readers,
    isLoading: isAnyLoading && holdings.portfolio.length === 0,
    isReady: snapshot !== undefined && !isAnyLoading,
    /** "complete": every source has answered. Till then a sum would be too low, and an empty list says nothing. */
    readState,
    error: backend.error,
    ...usePortfolioRefresh(backend.refetch, includeHyperliquid),
    hideDust: usePortfolioStore(selectHideDust),
    selectedChain: usePortfolioStore(selectSelectedChain),
    isBalanceHidden: usePortfolioStore(selectIsBalanceHidden),
    setHideDust: usePortfolioStore((state) => state.setHideDust),
    setSelectedChain: usePortfolioStore((state) => state.setSelectedChain),
    toggleBalanceVisibility: usePortfolioStore((state) => state.toggleBalanceVisibility),
  };
}

/**
 * Both refreshes share `refreshWith` and differ only in how they read the backend: through this
 * hook's own refetch, or through the active queries under both backend prefixes.
 */
function usePortfolioRefresh(refetchOwn: () => Promise<void>, includeHyperliquid: boolean) {
  const queryClient = useQueryClient();
  const { isAuthenticated, walletInfo } = useAuth();
  const hyperliquidUser = includeHyperliquid ? walletInfo?.bnbAddress : undefined;
  const { sdk } = useNuvraSDK();
  const canRefresh = isAuthenticated && sdk !== null;

  const refreshWith = useCallback(
    async (refetchBackend: () => Promise<unknown>): Promise<void> => {
      // Resolves without reading anything while nobody is signed in or the SDK is absent, so
      // callers can await it unconditionally.
      if (!canRefresh) return;
      // `allSettled` waits for all four and swallows rejections: one failing source neither cuts
      // the wait short nor reaches the caller, who has to look at `readState` for the outcome.
      await Promise.allSettled([
        refetchBackend(),
        queryClient.invalidateQueries({ queryKey: polygonBalanceKeys.all }),
        queryClient.invalidateQueries({ queryKey: walletOnlyEvmBalanceKeys.all }),
        refreshHyperliquidScopes({ queryClient, user: hyperliquidUser, scopes: ['spot'] }),
      ]);
      // Screens hear of the answers a moment later, and callers read the new balances as soon as this is done.
      await new Promise<void>((resolve) => notifyManager.schedule(resolve));
    },
    [queryClient, canRefresh, hyperliquidUser],
  );

  // `usePortfolioGateway` memoises on `reloadPortfolioInStealth`, so a new function on each render
  // would give flows a new gateway each time.
  return useMemo(() => {
    const refetchShown = () =>
      Promise.all(
        [portfolioKeys.dataAll, chainPortfolioV2Keys.all].map((queryKey) =>
          queryClient.refetchQueries({ queryKey, type: 'active' }),
        ),
      );
    return {
      /** Reads again what this hook shows; the old figures stay meanwhile. */
      reloadPortfolioInStealth: () => refreshWith(refetchOwn),
      /** Reads again what any screen shows. */
      refreshPortfolio: () => refreshWith(refetchShown),
    };
  }, [queryClient, refreshWith, refetchOwn]);
}
