import { useQuery } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { socialDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { readableData } from '../readableData';
import { type ExternalActivityQuery, ExternalPolymarketActivities } from '../records/externalActivity';
import type { FollowListQuery } from '../records/followRecords';
import { getSocialAccessToken, socialApi } from '../socialClient';
import { socialQueryKeys } from '../socialQueryKeys';

export type {
  ExternalPolymarketFollow,
  FollowedPolymarketTrader,
  FollowedProfile,
} from '../records/followRecords';

interface Options {
  enabled?: boolean;
}

/** Only people with an account follow anybody. */
function useAccountReader({ enabled = true }: Options) {
  const { sdk } = useNuvraSDK();
  const { isAuthenticated, user } = useAuth();
  const userId = user ? String(user.id) : null;
  return { userId, isOn: enabled && sdk !== null && isAuthenticated && userId !== null };
}

const STALE_MS = 30_000;

/** People of the app whom the viewer follows. */
export function useFollowingProfiles(query: FollowListQuery = {}, options: Options = {}) {
  const { userId, isOn } = useAccountReader(options);
  return useQuery({
    queryKey: socialQueryKeys.followingProfiles(userId, query),
    queryFn: async ({ signal }) =>
      socialApi.listFollowingProfiles(await getSocialAccessToken(), query, signal),
    enabled: isOn,
    staleTime: STALE_MS,
  });
}

/** Outside wallets that the viewer follows. */
export function useExternalPolymarketFollows(options: Options = {}) {
  const { userId, isOn } = useAccountReader(options);
  return useQuery({
    queryKey: socialQueryKeys.externalPolymarketFollows(userId),
    queryFn: async ({ signal }) =>
      socialApi.listExternalPolymarketFollows(await getSocialAccessToken(), signal),
    enabled: isOn,
    staleTime: STALE_MS,
  });
}

/** The same with their names and their places on the venue. */
export function useExternalPolymarketFollowingLeaderboard(
  query: FollowListQuery = {},
  options: Options = {},
) {
  const { userId, isOn } = useAccountReader(options);
  return useQuery({
    queryKey: socialQueryKeys.externalPolymarketFollowing(userId, query),
    queryFn: async ({ signal }) =>
      socialApi.listExternalPolymarketFollowingLeaderboard(await getSocialAccessToken(), query, signal),
    enabled: isOn,
    staleTime: STALE_MS,
  });
}

/** What those wallets have traded lately. */
export function useExternalPolymarketActivity(query: ExternalActivityQuery = {}, options: Options = {}) {
  const { userId, isOn } = useAccountReader(options);
  const queryKey = socialQueryKeys.externalPolymarketActivity(userId, query);
  const activity = useQuery({
    queryKey,
    queryFn: ({ signal }) =>
      socialDiscoveryCache.fetch(queryKey, async () =>
        socialApi.listExternalPolymarketActivity(await getSocialAccessToken(), query, signal),
      ),
    ...socialDiscoveryCache.initialData(queryKey, ExternalPolymarketActivities),
    enabled: isOn,
    staleTime: STALE_MS,
  });
  return { ...activity, data: readableData(activity) };
}
