import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import * as v from 'valibot';
import { useAuth } from '@/core/auth/AuthProvider';
import {
  createPortfolioCacheScope,
  loadPortfolioCache,
  savePortfolioCache,
} from '@/core/sdk/caches/portfolioSnapshot';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { noteOwner } from '@/core/session/owner';
import { portfolioKeys } from '../portfolio/keys';
import type { PortfolioToken } from '../portfolio/portfolioToken';
import type { PortfolioSnapshot } from './chainPortfolio';
import { usePortfolioAccount } from './useChainPortfolioV2';

const named = v.object({ address: v.string(), chainID: v.string() });

/** Rows are used as they arrive, once they say which token they are. */
const legacyPortfolio = v.object({
  userPortfolio: v.pipe(
    v.array(v.unknown()),
    v.transform((rows) => rows.filter((row): row is PortfolioToken => v.is(named, row))),
  ),
  walletBalances: v.record(v.string(), v.fallback(v.number(), 0)),
  userBalance: v.number(),
  userPNL: v.fallback(v.object({ totalPnL: v.number(), percentageChange: v.number() }), {
    totalPnL: 0,
    percentageChange: 0,
  }),
});

/** The portfolio from the older wallet endpoint. Its last answer is kept on the device and shown first. */
export function useLegacyPortfolio({ enabled }: { enabled: boolean }) {
  const { isAuthenticated } = useAuth();
  const userService = useNuvraSDK().sdk?.user;
  const scope = createPortfolioCacheScope(usePortfolioAccount());
  const isEnabled = enabled && isAuthenticated && userService !== undefined;

  // Until the SDK is there, it is not known which source will be used.
  useSavedAnswer(scope, enabled && userService !== undefined, isAuthenticated);
  const query = useQuery({
    queryKey: portfolioKeys.data(scope),
    async queryFn(): Promise<PortfolioSnapshot> {
      if (!userService) throw new Error('SDK not initialized');
      const owner = noteOwner();
      const read = v.safeParse(legacyPortfolio, await userService.getPortfolio());
      if (!read.success) throw new Error('The portfolio response is invalid.');
      // A sign-out has cleared the saved answers meanwhile.
      if (owner.isCurrent()) void savePortfolioCache(scope, read.output);
      return read.output;
    },
    enabled: isEnabled,
    staleTime: 120_000,
    gcTime: 300_000,
    retry: 3,
    retryDelay: (retriesMade) => Math.min(1000 * 2 ** retriesMade, 30_000),
  });
  return { query, isEnabled };
}

function useSavedAnswer(scope: string, enabled: boolean, isAuthenticated: boolean): void {
  const queryClient = useQueryClient();
  const hydratedScope = useRef<string | undefined>(undefined);

  useEffect(() => {
    if (!enabled) return;
    if (!isAuthenticated) {
      hydratedScope.current = undefined;
      return;
    }
    if (hydratedScope.current === scope) return;

    const owner = noteOwner();
    let isSuperseded = false;
    void loadPortfolioCache(scope).then((saved) => {
      if (isSuperseded || !owner.isCurrent()) return;
      hydratedScope.current = scope;
      if (!saved || saved.isStale) return;
      const read = v.safeParse(legacyPortfolio, saved.data);
      const queryKey = portfolioKeys.data(scope);
      if (!read.success || queryClient.getQueryData(queryKey) !== undefined) return;
      queryClient.setQueryData(queryKey, read.output, { updatedAt: saved.timestamp });
    });
    return () => {
      isSuperseded = true;
    };
  }, [queryClient, scope, enabled, isAuthenticated]);
}
