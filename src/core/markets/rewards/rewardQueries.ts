/*
 * Hooks that read the signed-in person's reward data through React Query. Each one builds a key
 * from the shared key table and a read function over the predictions client, then hands both to
 * `useAccountQuery`, which adds the sign-in gate and the polling. The hooks that take a date
 * settle it first, falling back to the current UTC day by the server's clock, and use that one
 * value in both key and request. When the day changes, the key changes with it, and the new day is
 * fetched as an entry of its own.
 */
import { type QueryKey, useQuery } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { serverNow } from '@/core/serverClock';
import { normalizeRewardsResponse, normalizeUserRewardMarketsResponse } from './rewardRecords';

const SECOND_MS = 1000;
const MINUTE_MS = 60_000;

/**
 * React Query matches keys by prefix, so invalidating `all` reaches every key built below.
 */
const family = ['polymarket', 'power-data'] as const;

export const polymarketRewardsQueryKeys = {
  all: family,
  rewards: () => [...family, 'rewards'] as const,
  orderScoring: (orderId: string) => [...family, 'order-scoring', orderId] as const,
  // The hooks below pass a settled day, so their entries end in a date such as "2026-05-05", not
  // in 'today'. To address such an entry, build the key with the same date.
  rebates: (date?: string, makerAddress?: string) =>
    [...family, 'rebates', date ?? 'today', makerAddress ?? 'self'] as const,
  rewardEarnings: (date?: string) => [...family, 'reward-earnings', date ?? 'today'] as const,
  rewardPercentages: () => [...family, 'reward-percentages'] as const,
  userRewardMarkets: (date?: string) => [...family, 'user-reward-markets', date ?? 'today'] as const,
  notifications: () => [...family, 'notifications'] as const,
  relayerTransactions: () => [...family, 'relayer-transactions'] as const,
  apiKeys: () => [...family, 'api-keys'] as const,
};

export interface RewardQueryOptions {
  enabled?: boolean;
}

export interface RewardDate {
  /** "2026-05-05"; the current day in UTC when none is given. */
  date?: string;
}

const DAY_MS = 24 * 60 * MINUTE_MS;

/** The day in UTC; a screen that stays open past midnight moves on with it. */
const useUtcToday = () => useSyncExternalStore(subscribeToMidnight, readUtcToday);
/**
 * The snapshot must be a plain string: React compares snapshots by identity, and a fresh Date
 * object on each read would look like a change every time.
 */
const readUtcToday = () => new Date(serverNow()).toISOString().slice(0, 10);

/**
 * Waits for the next UTC midnight by the server's clock, then arms itself again. At 23:59:00 the
 * remainder is 86,340,000 ms, which leaves 60,000 to wait. It stands outside the hook because
 * React subscribes anew whenever it is given a different function.
 */
function subscribeToMidnight(onChange: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const wait = () => {
    timer = setTimeout(
      () => {
        // Only makes React read the day again. If the timer fires a little early, the day is still
        // the same, nothing renders, and the next wait covers the short rest.
        onChange();
        wait();
      },
      DAY_MS - (serverNow() % DAY_MS),
    );
  };
  wait();
  // `timer` is reassigned on every round, so this clears the one now pending and not just the
  // first.
  return () => clearTimeout(timer);
}

/** The person's own data on the venue: asked for only while somebody is signed in. */
function useAccountQuery<Answer>(
  queryKey: QueryKey,
  queryFn: () => Promise<Answer>,
  { enabled = true }: RewardQueryOptions,
  { staleTime, polls = true }: { staleTime: number; polls?: boolean },
) {
  const { isAuthenticated } = useAuth();
  // One number sets both how long an answer counts as fresh and how often it is fetched again.
  // With `polls` false the interval is `false`, which turns polling off but keeps the stale time.
  return useQuery({
    queryKey,
    queryFn,
    enabled: enabled && isAuthenticated,
    staleTime,
    refetchInterval: polls && staleTime,
  });
}

export function usePolymarketRewards(options: RewardQueryOptions = {}) {
  // Normalizing inside the read function means the cache holds finished configs, and the work is
  // done once per answer and not on every render.
  const read = async () => normalizeRewardsResponse(await getPredictionsClient().getRewards());
  return useAccountQuery(polymarketRewardsQueryKeys.rewards(), read, options, { staleTime: 5 * MINUTE_MS });
}

export function usePolymarketRewardPercentages(options: RewardQueryOptions = {}) {
  // Cached as received; `describeUserReward` copes with the shapes this can have.
  const read = () => getPredictionsClient().request('GET', '/predictions/rewards/percentages');
  const key = polymarketRewardsQueryKeys.rewardPercentages();
  return useAccountQuery(key, read, options, { staleTime: 30 * SECOND_MS });
}

export function usePolymarketUserRewardMarkets(params: RewardDate = {}, options: RewardQueryOptions = {}) {
  // Called even when a date is given, since hooks must run in the same order on every render.
  const today = useUtcToday();
  const { date = today } = params;
  const path = '/predictions/rewards/earnings/markets';
  const read = async () =>
    normalizeUserRewardMarketsResponse(
      await getPredictionsClient().request('GET', path, { query: { date } }),
    );
  const key = polymarketRewardsQueryKeys.userRewardMarkets(date);
  return useAccountQuery(key, read, options, { staleTime: MINUTE_MS });
}

export function usePolymarketRewardEarnings(params: RewardDate = {}, options: RewardQueryOptions = {}) {
  const today = useUtcToday();
  const { date = today } = params;
  const read = () =>
    getPredictionsClient().request('GET', '/predictions/rewards/earnings', { query: { date } });
  const key = polymarketRewardsQueryKeys.rewardEarnings(date);
  return useAccountQuery(key, read, options, { staleTime: MINUTE_MS });
}

export function usePolymarketCurrentRebates(
  params: RewardDate & { makerAddress?: string } = {},
  options: RewardQueryOptions = {},
) {
  const today = useUtcToday();
  const { date = today, makerAddress } = params;
  const read = () => getPredictionsClient().getCurrentRebates({ date, makerAddress });
  const key = polymarketRewardsQueryKeys.rebates(date, makerAddress);
  return useAccountQuery(key, read, options, { staleTime: MINUTE_MS });
}

export function usePolymarketNotificationsQuery(options: RewardQueryOptions = {}) {
  const read = () => getPredictionsClient().getPolymarketNotifications();
  const key = polymarketRewardsQueryKeys.notifications();
  return useAccountQuery(key, read, options, { staleTime: 30 * SECOND_MS });
}

export function usePolymarketRelayerTransactions(options: RewardQueryOptions = {}) {
  const read = () => getPredictionsClient().getRelayerTransactions();
  const key = polymarketRewardsQueryKeys.relayerTransactions();
  return useAccountQuery(key, read, options, { staleTime: MINUTE_MS, polls: false });
}

export function usePolymarketApiKeys(options: RewardQueryOptions = {}) {
  const read = () => getPredictionsClient().getPolymarketApiKeys();
  const key = polymarketRewardsQueryKeys.apiKeys();
  return useAccountQuery(key, read, options, { staleTime: MINUTE_MS, polls: false });
}

/** Whether a placed order earns rewards. Asked once, some seconds after it was placed. */
export function checkPolymarketOrderScoring(orderId: string): Promise<{ scoring: boolean }> {
  // A plain call outside the query cache and the sign-in gate: a failure goes to the caller as a
  // rejected promise.
  return getPredictionsClient().getOrderScoring('polymarket', orderId);
}
