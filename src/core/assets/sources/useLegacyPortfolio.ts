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
import { readAnswer } from '@/core/sdk/readAnswer';
import { noteOwner } from '@/core/session/owner';
import { portfolioKeys } from '../portfolio/keys';
import { LegacyPortfolio } from './legacyPortfolio';
import { usePortfolioAccount } from './useChainPortfolioV2';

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
    async queryFn() {
      if (!userService) throw new Error('SDK not initialized');
      const owner = noteOwner();
      const answer = await userService.getPortfolio();
      const portfolio = readAnswer(LegacyPortfolio, answer, 'The portfolio response is invalid.');
      // A sign-out has cleared the saved answers meanwhile.
      if (owner.isCurrent()) void savePortfolioCache(scope, portfolio);
      return portfolio;
    },
    enabled: isEnabled,
    staleTime: 120_000,
    gcTime: 300_000,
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
      const queryKey = portfolioKeys.data(scope);
      const read = v.safeParse(LegacyPortfolio, saved.data);
      if (!read.success || queryClient.getQueryData(queryKey) !== undefined) return;
      queryClient.setQueryData(queryKey, read.output, { updatedAt: saved.timestamp });
    });
    return () => {
      isSuperseded = true;
    };
  }, [queryClient, scope, enabled, isAuthenticated]);
}
