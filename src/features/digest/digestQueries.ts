import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { repeatableMutation, retryOnce } from '@/core/query/queryClient';
import { useCancelWhenOff } from '@/core/query/useCancelWhenOff';
import { useSession } from '@/core/session';
import type {
  DigestPreferenceUpdate,
  DigestValueSignal,
  DigestWatchSet,
} from '@/core/social/records/digestRecords';
import { getSocialAccessToken, socialApi, useSocialToken } from '@/core/social/socialClient';
import { getDeviceDigestTimeZone } from './digestTimes';

export const socialDigestQueryKeys = {
  all: ['social', 'digest'],
  preferences: (userKey: string, timeZone: string) =>
    ['social', 'digest', 'preferences', userKey, timeZone] as const,
  delivery: (userKey: string, deliveryId: string) =>
    ['social', 'digest', 'delivery', userKey, deliveryId] as const,
} as const;

const allPreferencesOf = (userKey: string) => ['social', 'digest', 'preferences', userKey] as const;

/** Whose digest it is. Without a signed-in person there is none, and nothing is asked. */
function useDigestOwner() {
  const { isSignedIn } = useSession();
  const { viewerKey } = useSocialToken();
  return { userKey: viewerKey, isReady: isSignedIn && viewerKey !== 'guest' };
}

export function useSocialDigestPreferences({
  enabled = true,
  timeZone = getDeviceDigestTimeZone(),
}: {
  enabled?: boolean;
  timeZone?: string;
} = {}) {
  const { userKey, isReady } = useDigestOwner();
  const queryKey = socialDigestQueryKeys.preferences(userKey, timeZone);
  const isOn = enabled && isReady;
  useCancelWhenOff(queryKey, isOn);
  return useQuery({
    queryKey,
    queryFn: async ({ signal }) =>
      socialApi.getDigestPreferences(await getSocialAccessToken(), timeZone, signal),
    enabled: isOn,
    staleTime: 30_000,
    gcTime: 300_000,
    retry: retryOnce,
  });
}

/**
 * Tried once: an update whose answer was lost has used up its revision, and a second try could only be refused. Whoever
 * sends one reads the preferences again before calling it failed.
 */
export function useUpdateSocialDigestPreferences(timeZone: string) {
  const queryClient = useQueryClient();
  return useMutation({
    // Noted at the start: when the answer comes, this hook may be running for somebody else.
    onMutate: getCurrentUserId,
    mutationFn: async (update: DigestPreferenceUpdate) =>
      socialApi.updateDigestPreferences(await getSocialAccessToken(), update),
    onSuccess(preferences, _update, userId) {
      if (userId === null || userId !== getCurrentUserId()) return;
      const queryKey = socialDigestQueryKeys.preferences(userId, timeZone);
      queryClient.setQueryData(queryKey, preferences);
      void queryClient.invalidateQueries({ queryKey, exact: true });
    },
  });
}

/** Tells that the person got something out of what a digest would bring. */
export function useRecordSocialDigestValue() {
  const refresh = usePreferencesRefresh();
  return useMutation({
    ...repeatableMutation,
    mutationFn: async (signal: DigestValueSignal) =>
      socialApi.recordDigestValueSignal(await getSocialAccessToken(), signal),
    onSuccess: refresh,
  });
}

export function useReplaceSocialDigestWatches() {
  const refresh = usePreferencesRefresh();
  return useMutation({
    ...repeatableMutation,
    mutationFn: async (watches: DigestWatchSet) =>
      socialApi.replaceDigestWatches(await getSocialAccessToken(), watches),
    onSuccess: refresh,
  });
}

function usePreferencesRefresh() {
  const queryClient = useQueryClient();
  const { userKey, isReady } = useDigestOwner();
  return () => {
    if (isReady) void queryClient.invalidateQueries({ queryKey: allPreferencesOf(userKey) });
  };
}

const DELIVERY_ID = /^[0-9a-f]{24}$/i;

export function useSocialDigestDelivery(deliveryId: string, { enabled = true } = {}) {
  const { userKey, isReady } = useDigestOwner();
  const id = deliveryId.trim();
  const queryKey = socialDigestQueryKeys.delivery(userKey, id);
  const isOn = enabled && isReady && DELIVERY_ID.test(id);
  useCancelWhenOff(queryKey, isOn);
  return useQuery({
    queryKey,
    queryFn: async ({ signal }) => socialApi.getDigestDelivery(await getSocialAccessToken(), id, signal),
    enabled: isOn,
    staleTime: 60_000,
    gcTime: 600_000,
    retry: retryOnce,
  });
}

export function useMarkSocialDigestOpened() {
  const queryClient = useQueryClient();
  const { userKey, isReady } = useDigestOwner();
  return useMutation({
    ...repeatableMutation,
    mutationFn: async (deliveryId: string) =>
      socialApi.markDigestOpened(await getSocialAccessToken(), deliveryId),
    onSuccess(_answer, deliveryId) {
      const queryKey = socialDigestQueryKeys.delivery(userKey, deliveryId);
      if (isReady) void queryClient.invalidateQueries({ queryKey, exact: true });
    },
  });
}
