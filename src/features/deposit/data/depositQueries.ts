import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { retryOnce } from '@/core/query/queryClient';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { noteOwner } from '@/core/session/owner';
import { fundingDepositKeys } from '../fundingDepositKeys';
import { validateDepositUpdate } from './depositChecks';
import { type DepositDestination, type DepositOption, readDepositOptions } from './depositOptions';
import { DEPOSIT_ACTIVITY_POLL_MS, depositActivityRefetchInterval, mergeReceipts } from './depositReceipts';
import { getFundingFacade } from './fundingFacade';

export interface CreateDepositIntentRequest {
  destination: DepositDestination;
  assetKind: DepositOption['kind'];
  /** "fiat_checkout": a purchase with ordinary money pays into the address. */
  purpose: 'onchain_transfer' | 'fiat_checkout';
  assetSymbol: string;
  networkKey: string;
  originChainId?: string;
  amountFormatted?: string;
}

/** What can be added, and over which networks. */
export function useDepositOptions() {
  const { sdk, isInitialized } = useNuvraSDK();
  const userId = useAuth().user?.id;
  return useQuery({
    queryKey: fundingDepositKeys.options(userId),
    queryFn: async () => readDepositOptions(await getFundingFacade(sdk).getDepositOptions()),
    enabled: Boolean(sdk) && isInitialized && Boolean(userId),
    staleTime: 60_000,
  });
}

/**
 * Asks for a receiving address. Whoever shows it must first check it against what the person chose: see
 * `manualDepositError`. A second try carries the same key, and so finds the intent of the first.
 */
export function useCreateDepositIntent() {
  const { sdk } = useNuvraSDK();
  return useMutation({
    mutationFn: async ({
      idempotencyKey,
      ...request
    }: CreateDepositIntentRequest & { idempotencyKey: string }) =>
      getFundingFacade(sdk).createDepositIntent(request, idempotencyKey),
  });
}

/**
 * Follows an intent and what arrives at its address. With `shown`, the intent that the person sees, a read that
 * differs from it in anything that matters fails, and the last good one stays.
 */
export function useDepositIntentStatus(
  intentId: string | undefined,
  isWatching: boolean,
  shown?: DepositIntent | null,
) {
  const { sdk } = useNuvraSDK();
  const userId = useAuth().user?.id;
  const isWatched = useIsAppActive() && isWatching;
  const cache = useQueryClient();
  return useQuery({
    queryKey: intentId ? fundingDepositKeys.status(userId, intentId) : fundingDepositKeys.all,
    async queryFn() {
      const owner = noteOwner();
      const status = await getFundingFacade(sdk).getDepositIntentStatus(intentId ?? '');
      if (status.intent.userId !== String(userId)) throw new Error('Deposit account changed');
      if (shown) validateDepositUpdate(shown, status.intent);
      // The activity list is that of Cash alone.
      const received = status.transfers?.filter(({ destination }) => destination === 'polymarket') ?? [];
      if (received.length > 0 && owner.isCurrent()) {
        cache.setQueryData<DepositIntent[]>(fundingDepositKeys.activity(userId), (known = []) =>
          mergeReceipts(known, received),
        );
      }
      return status;
    },
    enabled: isWatched && Boolean(sdk && intentId && userId),
    staleTime: 5000,
    retry: false,
    refetchInterval: isWatched && DEPOSIT_ACTIVITY_POLL_MS,
  });
}

/** What the person has deposited into Cash, newest first. */
export function useDepositActivity() {
  const { sdk } = useNuvraSDK();
  const userId = useAuth().user?.id;
  const isActive = useIsAppActive();
  return useQuery({
    queryKey: fundingDepositKeys.activity(userId),
    async queryFn() {
      const records = await getFundingFacade(sdk).listDepositIntents({
        limit: 50,
        destination: 'polymarket',
        monitoringOnly: true,
        summary: true,
      });
      if (records.some((record) => record.userId !== String(userId)))
        throw new Error('Deposit account changed');
      return records.filter(({ recordKind }) => recordKind === 'transfer');
    },
    enabled: isActive && Boolean(sdk?.funding && userId),
    staleTime: 5000,
    retry: retryOnce,
    refetchInterval: ({ state }) => depositActivityRefetchInterval(isActive, state.data),
  });
}
