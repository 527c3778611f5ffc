import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useAuth } from '@/core/auth/AuthProvider';
import { retryTwice } from '@/core/query/queryClient';
import type { ScopedAccount } from '@/core/sdk/caches/accountScope';
import { createPortfolioCacheScope } from '@/core/sdk/caches/portfolioSnapshot';
import { APP_CHAIN } from '@/core/sdk/chains';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { noteOwner } from '@/core/session/owner';
import type { ChainMetadataDescriptor } from '../manifest/chainManifest';
import { useChainManifest } from '../manifest/useChainManifest';
import { chainPortfolioV2Keys } from '../portfolio/keys';
import { priceStoreApi } from '../prices/priceStore';
import { priceV2Transport } from '../prices/priceV2Transport';
import { readWithLeftOutChains } from './leftOutChains';

/** Polygon is not among them: the app reads it from the chain. */
export const IMPLEMENTED_PORTFOLIO_V2_CHAIN_KEYS: readonly string[] = [
  APP_CHAIN.SOLANA,
  APP_CHAIN.BSC,
  APP_CHAIN.BASE,
  APP_CHAIN.ROBINHOOD,
];

export const hasPortfolioImplementation = ({ key }: Pick<ChainMetadataDescriptor, 'key'>): boolean =>
  IMPLEMENTED_PORTFOLIO_V2_CHAIN_KEYS.includes(key);

/** Whose answer it is, of which wallets and chains. */
export interface PortfolioV2Scope {
  user: string;
  accountSet: string;
  chains: string;
}

export function createPortfolioV2Scope(
  account: ScopedAccount & { chains: readonly string[] },
): PortfolioV2Scope {
  const { userId, username, solanaAddress, evmAddress, chains } = account;
  return {
    user: String(userId ?? username ?? 'anonymous'),
    accountSet: `solana:${solanaAddress ?? '-'}|eip155:${evmAddress ?? '-'}`,
    chains: [...chains].sort().join(','),
  };
}

/** The person and the wallets whose portfolio is read. */
export function usePortfolioAccount(): ScopedAccount {
  const { user, walletInfo } = useAuth();
  return useMemo(
    () => ({
      userId: user?.id,
      username: user?.userName,
      solanaAddress: walletInfo?.solanaAddress,
      evmAddress: walletInfo?.bnbAddress,
    }),
    [user, walletInfo],
  );
}

/** The chain platform's portfolio of the signed-in person. The result keeps its identity while nothing in it changes. */
export function useChainPortfolioV2({ enabled = true }: { enabled?: boolean } = {}) {
  const { isAuthenticated } = useAuth();
  const account = usePortfolioAccount();
  const chainPlatform = useNuvraSDK().sdk?.chainPlatform;
  const { manifest } = useChainManifest();
  const portfolioChains = useMemo(
    () => manifest.chains.filter(hasPortfolioImplementation).map(({ key }) => key),
    [manifest],
  );
  const scope = useMemo(
    () => createPortfolioV2Scope({ ...account, chains: portfolioChains }),
    [account, portfolioChains],
  );
  const runtimeEnabled =
    enabled && isAuthenticated && chainPlatform !== undefined && portfolioChains.length > 0;

  const query = useQuery({
    queryKey: chainPortfolioV2Keys.data(scope.user, scope.accountSet, scope.chains),
    async queryFn() {
      if (!chainPlatform) throw new Error('Chain platform is unavailable.');
      const answer = await noteOwner().settle(chainPlatform.getPortfolio());
      return readWithLeftOutChains(createPortfolioCacheScope(account), answer);
    },
    enabled: runtimeEnabled,
    staleTime: 5000,
    gcTime: 300_000,
    retry: retryTwice,
  });
  useScopeChange(scope);

  const result = { ...query, runtimeEnabled, portfolioChains, scope };
  const keepIfUnchanged = useShallow((next: typeof result) => next);
  return keepIfUnchanged(result);
}

/** Nothing of the previous wallets stays: neither their answers nor their prices. */
function useScopeChange({ user, accountSet, chains }: PortfolioV2Scope): void {
  const queryClient = useQueryClient();
  const lastScope = useRef<string | undefined>(undefined);

  useEffect(() => {
    const before = lastScope.current;
    lastScope.current = [user, accountSet, chains].join('|');
    if (before === undefined || before === lastScope.current) return;
    const kept = chainPortfolioV2Keys.data(user, accountSet, chains);
    queryClient.removeQueries({
      queryKey: chainPortfolioV2Keys.all,
      predicate: ({ queryKey }) => kept.some((element, index) => queryKey[index] !== element),
    });
    priceStoreApi.getState().clearPrices();
    priceV2Transport.resubscribe();
  }, [queryClient, user, accountSet, chains]);
}
