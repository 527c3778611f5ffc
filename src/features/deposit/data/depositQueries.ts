import { useMutation, useQueries, useQuery, useQueryClient } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { useMinute } from '@/core/markets/useMinute';
import { repeatableMutation, retryOnce } from '@/core/query/queryClient';
import type { DepositIntent, DepositIntentStatus } from '@/core/sdk/funding/depositIntent';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { noteOwner } from '@/core/session/owner';
import { fundingDepositKeys } from '../fundingDepositKeys';
import { type AwaitedDeposit, getAwaitingPause, useAwaitedDepositStore } from './awaitedDeposits';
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
    ...repeatableMutation,
    mutationFn: async ({
      idempotencyKey,
      ...request
    }: CreateDepositIntentRequest & { idempotencyKey: string }) =>
      getFundingFacade(sdk).createDepositIntent(request, idempotencyKey),
  });
}

type ReadStatus = (intentId: string, shown?: DepositIntent | null) => Promise<DepositIntentStatus>;

/** Reads how an intent stands, and notes what has arrived at its address among the deposits. */
function useStatusReader(): ReadStatus {
  const { sdk } = useNuvraSDK();
  const userId = useAuth().user?.id;
  const cache = useQueryClient();
  return async (intentId, shown) => {
    const owner = noteOwner();
    const status = await getFundingFacade(sdk).getDepositIntentStatus(intentId);
    if (status.intent.userId !== String(userId)) throw new Error('Deposit account changed');
    if (shown) validateDepositUpdate(shown, status.intent);
    const { destination } = status.intent;
    const received = status.transfers?.filter((transfer) => transfer.destination === destination) ?? [];
    if (received.length > 0 && owner.isCurrent()) {
      cache.setQueryData<DepositIntent[]>(fundingDepositKeys.activity(userId, destination), (known = []) =>
        mergeReceipts(known, received),
      );
    }
    return status;
  };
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
  const readStatus = useStatusReader();
  return useQuery({
    queryKey: intentId ? fundingDepositKeys.status(userId, intentId) : fundingDepositKeys.all,
    queryFn: () => readStatus(intentId ?? '', shown),
    enabled: isWatched && Boolean(sdk && intentId && userId),
    staleTime: 5000,
    retry: false,
    refetchInterval: isWatched && DEPOSIT_ACTIVITY_POLL_MS,
  });
}

function useAwaited(): readonly AwaitedDeposit[] {
  const userId = String(useAuth().user?.id);
  const { awaited } = useAwaitedDepositStore();
  return awaited.filter((one) => one.userId === userId);
}

/** How the addresses stand that the person was shown. The app goes on asking about them, slowly, whatever is on screen. */
export function useAwaitedDeposits(): DepositIntentStatus[] {
  const { sdk } = useNuvraSDK();
  const userId = useAuth().user?.id;
  const isActive = useIsAppActive();
  const readStatus = useStatusReader();
  const now = useMinute();
  const reads = useQueries({
    queries: useAwaited().map((deposit) => ({
      queryKey: fundingDepositKeys.awaited(userId, deposit.intentId),
      queryFn: () => readStatus(deposit.intentId),
      enabled: isActive && Boolean(sdk?.funding) && getAwaitingPause(deposit, now) !== false,
      staleTime: 5000,
      retry: retryOnce,
      refetchInterval: () => isActive && getAwaitingPause(deposit),
    })),
  });
  return reads.flatMap(({ data }) => data ?? []);
}

/** What the person has deposited into Cash, newest first; or into another balance whose address they were shown. */
export function useDepositActivity(destination: DepositDestination = 'polymarket') {
  const { sdk } = useNuvraSDK();
  const userId = useAuth().user?.id;
  const isActive = useIsAppActive();
  const isAwaited = useAwaited().some((one) => one.destination === destination);
  return useQuery({
    queryKey: fundingDepositKeys.activity(userId, destination),
    async queryFn() {
      const records = await getFundingFacade(sdk).listDepositIntents({
        limit: 50,
        destination,
        monitoringOnly: true,
        summary: true,
      });
      if (records.some((record) => record.userId !== String(userId)))
        throw new Error('Deposit account changed');
      return records.filter(({ recordKind }) => recordKind === 'transfer');
    },
    enabled: isActive && (destination === 'polymarket' || isAwaited) && Boolean(sdk?.funding && userId),
    staleTime: 5000,
    retry: retryOnce,
    refetchInterval: ({ state }) => depositActivityRefetchInterval(isActive, state.data),
  });
}

/** All deposits that the app knows of, whatever balance they went to. */
export function useAllDeposits(): DepositIntent[] {
  const cash = useDepositActivity().data ?? [];
  const spot = useDepositActivity('crypto').data ?? [];
  const perps = useDepositActivity('perps').data ?? [];
  return [...cash, ...spot, ...perps];
}
