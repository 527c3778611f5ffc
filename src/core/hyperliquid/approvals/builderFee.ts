import type { ExchangeClient } from '@nktkas/hyperliquid';
import { skipToken, useMutation, useQuery } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { queryClient, retryTwice } from '@/core/query/queryClient';
import { hyperliquidKeys } from '../queryKeys';
import { secureHyperliquidService } from '../secure/secureHyperliquidService';
import { noteSigner } from '../secure/signerGuard';
import { awaitVerdict } from '../secure/unknownOutcome';
import { acceptedFeeStatus, fetchBuilderFeeStatus } from './accountStatus';
import {
  type BuilderConfig,
  builderApprovalOf,
  fetchBuilderConfig,
  getBuilderConfig,
  onBuilderConfigChange,
} from './builderConfig';

const MINUTE_MS = 60_000;
const READ_AGAIN_MS = 15_000;

export function useBuilderConfig() {
  return useQuery({
    queryKey: hyperliquidKeys.builderConfig(),
    queryFn: fetchBuilderConfig,
    staleTime: 10 * MINUTE_MS,
    gcTime: 60 * MINUTE_MS,
    retry: retryTwice,
  });
}

const currentBuilder = () => getBuilderConfig().builderAddress;

const statusQuery = (user: string, builder: string) => ({
  queryKey: hyperliquidKeys.builderFeeStatus(user, builder),
  queryFn: () => fetchBuilderFeeStatus(user),
  staleTime: 5 * MINUTE_MS,
  gcTime: 30 * MINUTE_MS,
});

export function useBuilderFeeStatus(user: string | null | undefined) {
  // The backend may name another builder than the built-in one, and the key follows it.
  const builder = useSyncExternalStore(onBuilderConfigChange, currentBuilder);
  const { queryKey, queryFn, ...times } = statusQuery(user ?? '', builder);
  return useQuery({
    ...times,
    queryKey: user ? queryKey : hyperliquidKeys.disabled('builderFeeStatus'),
    queryFn: user ? queryFn : skipToken,
    // Until it has come, whoever has approved the fee long ago would be asked to do so again.
    refetchInterval: ({ state }) => state.data === undefined && READ_AGAIN_MS,
  });
}

/** For what happens between two renders. What cannot be read counts as not approved, as it does on screen. */
export const isBuilderFeeApproved = (user: string): Promise<boolean> =>
  queryClient.fetchQuery(statusQuery(user, currentBuilder())).then(
    ({ isApproved }) => isApproved,
    () => false,
  );

/** Reads it again, also for the next screen: until that had its own answer, it would ask for the approval. */
export const refreshBuilderFeeStatus = (user: string): Promise<void> =>
  queryClient.invalidateQueries({
    queryKey: hyperliquidKeys.builderFeeStatus(user, currentBuilder()),
    refetchType: 'all',
  });

/** The exchange has accepted the approval. Its status may tell of it later, and the person would be asked once more. */
export async function noteBuilderFeeApproval(user: string, config = getBuilderConfig()): Promise<void> {
  const work = noteSigner();
  const { queryKey } = statusQuery(user, config.builderAddress);
  await work.settle(queryClient.cancelQueries({ queryKey }));
  queryClient.setQueryData(queryKey, acceptedFeeStatus(config));
}

async function approveBuilderFee(user: string | undefined, given?: BuilderConfig) {
  if (!user) throw new Error('User must be authenticated');
  const work = noteSigner();
  const config = given ?? (await work.settle(fetchBuilderConfig()));
  let answer: Awaited<ReturnType<ExchangeClient['approveBuilderFee']>>;
  try {
    answer = await secureHyperliquidService.withHyperliquidExchangeClient(
      (client) => awaitVerdict(client.approveBuilderFee(builderApprovalOf(config))),
      { forceUserWallet: true, expectedOwnerAddress: user },
    );
  } catch (error) {
    // Only the answer may have been lost.
    if (work.isCurrent()) void refreshBuilderFeeStatus(user);
    throw error;
  }
  if (work.isCurrent()) await noteBuilderFeeApproval(user, config);
  return answer;
}

const useWalletAddress = () => useAuth().walletInfo?.bnbAddress || undefined;

export function useApproveBuilderFee() {
  const user = useWalletAddress();
  return useMutation({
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
