import {
  type InvalidateQueryFilters,
  type QueryClient,
  type QueryKey,
  useQueryClient,
} from '@tanstack/react-query';
import { useMemo } from 'react';
import { useAuthStore } from '@/core/auth/authStore';
import { refreshHyperliquidScopes } from '@/core/hyperliquid/userState/refreshScopes';
import { noteOwner } from '@/core/session/owner';
import { chainPortfolioV2Keys, polygonBalanceKeys, portfolioKeys, walletOnlyEvmBalanceKeys } from './keys';

/** What a refresh covers. Only an explicit false leaves a part out. */
export interface BalanceRefreshScope {
  includePortfolio?: boolean;
  includePolygon?: boolean;
  /** Needs `evmAddress`. */
  includeHyperliquid?: boolean;
  includePrediction?: boolean;
  includePredictionPositions?: boolean;
  evmAddress?: string | null;
  polymarketProxyAddress?: string | null;
  userId?: string | number | null;
  solanaAddress?: string | null;
}

interface BalanceRefreshOptions {
  /** Which entries are read again at once. Default: those that a screen shows. */
  refetchType?: InvalidateQueryFilters['refetchType'];
}

interface ScheduledRefreshOptions extends BalanceRefreshOptions {
  delaysMs?: readonly number[];
}

/** Indexers lag a few seconds behind their chains. */
export const DEFAULT_BALANCE_REFRESH_DELAYS_MS: readonly number[] = [4000];

/** Marks as stale every balance that a move of money may have changed. Done when all have settled; never fails. */
export async function refreshWalletBalances(
  cache: QueryClient,
  scope: BalanceRefreshScope = {},
  { refetchType = 'active' }: BalanceRefreshOptions = {},
): Promise<void> {
  const { evmAddress, polymarketProxyAddress } = scope;
  const running: Promise<unknown>[] = [];
  const invalidate = (...keys: QueryKey[]) =>
    running.push(...keys.map((queryKey) => cache.invalidateQueries({ queryKey, refetchType })));

  if (scope.includePortfolio !== false) {
    invalidate(portfolioKeys.dataAll, chainPortfolioV2Keys.all);
    invalidate(evmAddress ? walletOnlyEvmBalanceKeys.balances(evmAddress) : walletOnlyEvmBalanceKeys.all);
  }
  if (scope.includePolygon !== false) {
    if (evmAddress || polymarketProxyAddress) {
      invalidate(polygonBalanceKeys.balances(evmAddress, polymarketProxyAddress));
    }
    invalidate(polygonBalanceKeys.all);
  }
  if (scope.includeHyperliquid !== false && evmAddress) {
    running.push(
      refreshHyperliquidScopes({
        queryClient: cache,
        user: evmAddress,
        scopes: ['spot', 'perps'],
        refetchType,
      }),
    );
  }
  if (scope.includePrediction !== false) {
    invalidate(
      ['unified-setup', 'balance'],
      ['polymarket-balance'],
      ['unified-platform-balance'],
      ['prediction-cash'],
    );
  }
  if (scope.includePredictionPositions !== false) invalidate(['prediction-positions']);
  await Promise.allSettled(running);
}

/** Refreshes now and after each delay, while the same person is signed in. The timers are the caller's to cancel. */
export function scheduleWalletBalanceRefresh(
  cache: QueryClient,
  scope?: BalanceRefreshScope,
  options: ScheduledRefreshOptions = {},
): ReturnType<typeof setTimeout>[] {
  const owner = noteOwner();
  const refresh = () => {
    if (owner.isCurrent()) void refreshWalletBalances(cache, scope, options);
  };
  refresh();
  return (options.delaysMs ?? DEFAULT_BALANCE_REFRESH_DELAYS_MS).map((delay) => setTimeout(refresh, delay));
}

function forSignedInPerson(scope: BalanceRefreshScope = {}): BalanceRefreshScope {
  const { user } = useAuthStore.getState();
  const {
    userId = user?.id ?? null,
    evmAddress = user?.bnbWallet ?? null,
    solanaAddress = user?.solWallet ?? null,
    polymarketProxyAddress = user?.polymarketProxyAddress ?? null,
  } = scope;
  return { ...scope, userId, evmAddress, solanaAddress, polymarketProxyAddress };
}

/** For after money has moved. The scope is completed from whoever is signed in at the moment of the call. */
export function useBalanceRefresh() {
  const cache = useQueryClient();
  return useMemo(
    () => ({
      refreshBalances: (options?: BalanceRefreshOptions, scope?: BalanceRefreshScope) =>
        refreshWalletBalances(cache, forSignedInPerson(scope), options),
      scheduleBalanceRefresh: (options?: ScheduledRefreshOptions, scope?: BalanceRefreshScope) =>
        scheduleWalletBalanceRefresh(cache, forSignedInPerson(scope), options),
    }),
    [cache],
  );
}
