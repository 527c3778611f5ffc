import { skipToken, useMutation, useQuery } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { moneyMutation, queryClient } from '@/core/query/queryClient';
import { loadInfoClient } from '../loadClients';
import { hyperliquidKeys } from '../queryKeys';
import { secureHyperliquidService } from '../secure/secureHyperliquidService';
import { noteSigner } from '../secure/signerGuard';
import { awaitVerdict } from '../secure/unknownOutcome';
import {
  type BuilderConfig,
  builderApprovalOf,
  fetchBuilderConfig,
  getBuilderConfig,
  onBuilderConfigChange,
  parseMaxBuilderFeeValue,
  tenthsBpsToDecimal,
} from './builderConfig';

const MINUTE_MS = 60_000;

export interface BuilderFeeStatus {
  /** The approved maximum covers the fee that orders carry. */
  isApproved: boolean;
  /** The approved maximum as a fraction. */
  maxFeeRate: number;
  maxFeePercent: number;
}

export function useBuilderConfig() {
  return useQuery({
    queryKey: hyperliquidKeys.builderConfig(),
    queryFn: fetchBuilderConfig,
    staleTime: 10 * MINUTE_MS,
    gcTime: 60 * MINUTE_MS,
    retry: 2,
  });
}

async function fetchBuilderFeeStatus(user: string): Promise<BuilderFeeStatus> {
  const [{ builderAddress, builderFee }, info] = await Promise.all([fetchBuilderConfig(), loadInfoClient()]);
  const approved = parseMaxBuilderFeeValue(await info.maxBuilderFee({ user, builder: builderAddress }));
  return {
    isApproved: approved > 0 && approved >= builderFee,
    maxFeeRate: tenthsBpsToDecimal(approved),
    maxFeePercent: approved / 1000,
  };
}

const currentBuilder = () => getBuilderConfig().builderAddress;

export function useBuilderFeeStatus(user: string | null | undefined) {
  // The backend may name another builder than the built-in one, and the key follows it.
  const builder = useSyncExternalStore(onBuilderConfigChange, currentBuilder);
  return useQuery({
    queryKey: user
      ? hyperliquidKeys.builderFeeStatus(user, builder)
      : hyperliquidKeys.disabled('builderFeeStatus'),
    queryFn: user ? () => fetchBuilderFeeStatus(user) : skipToken,
    staleTime: 5 * MINUTE_MS,
    gcTime: 30 * MINUTE_MS,
  });
}

/** Resolves when the screens that show the status have read it again. */
export const refreshBuilderFeeStatus = (user: string): Promise<void> =>
  queryClient.invalidateQueries({ queryKey: hyperliquidKeys.builderFeeStatus(user, currentBuilder()) });

async function approveBuilderFee(user: string | undefined, given?: BuilderConfig) {
  if (!user) throw new Error('User must be authenticated');
  const work = noteSigner();
  const approval = builderApprovalOf(given ?? (await work.settle(fetchBuilderConfig())));
  try {
    return await secureHyperliquidService.withHyperliquidExchangeClient(
      (client) => awaitVerdict(client.approveBuilderFee(approval)),
      { forceUserWallet: true, expectedOwnerAddress: user },
    );
  } finally {
    // Also after an error: only the answer may have been lost.
    if (work.isCurrent()) void refreshBuilderFeeStatus(user);
  }
}

const useWalletAddress = () => useAuth().walletInfo?.bnbAddress || undefined;

export function useApproveBuilderFee() {
  const user = useWalletAddress();
  return useMutation({
    ...moneyMutation,
    // biome-ignore lint/suspicious/noConfusingVoidType: only `void` lets a mutation be started without an argument
    mutationFn: (config: BuilderConfig | void) => approveBuilderFee(user, config ?? undefined),
  });
}

/** The builder fee of the signed-in person: its terms, whether they approved it, and the way to do so. */
export function useNuvraBuilder() {
  const config = useBuilderConfig();
  const status = useBuilderFeeStatus(useWalletAddress());
  const approval = useApproveBuilderFee();
  return {
    builderConfig: config.data ?? getBuilderConfig(),
    isApproved: status.data?.isApproved ?? false,
    maxFeeRate: status.data?.maxFeeRate ?? 0,
    isLoading: status.isLoading,
    isApproving: approval.isPending,
    approvalError: approval.error,
    approve: approval.mutateAsync,
    refetch: status.refetch,
  };
}
