import { type QueryClient, useMutation, useQueryClient } from '@tanstack/react-query';
import { trackSocialFollowChanged } from '@/core/analytics/trackers/social';
import { useAuth } from '@/core/auth/AuthProvider';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { repeatableMutation } from '@/core/query';
import { noteOwner } from '@/core/session/owner';
import type { ExternalPolymarketFollow, FollowedProfile } from '../records/followRecords';
import { refreshSocial } from '../refreshSocial';
import { getSocialAccessToken, isSocialAnswerLost, socialApi } from '../socialClient';
import { socialQueryKeys } from '../socialQueryKeys';
import { useUpdateSocialSettings } from '../useSocialMe';
import { offerTradeAlerts } from './offerTradeAlerts';
import { reachDevice } from './reachDevice';
import { changeFollowed, showFollow } from './showFollow';

interface SocialFollowChange {
  profileId: string;
  /** Before the press. */
  isFollowing: boolean;
  /** Where the button stood: "profile", "suggestion", "search". */
  source?: string;
}

/** Follows somebody, or stops following them. */
export function useToggleSocialFollow() {
  const queryClient = useQueryClient();
  const { updateUser } = useAuth();
  const { mutateAsync: saveSettings } = useUpdateSocialSettings();
  return useMutation({
    ...repeatableMutation,
    async mutationFn({ profileId, isFollowing }: SocialFollowChange) {
      const token = await getSocialAccessToken();
      return isFollowing
        ? socialApi.unfollowProfile(token, profileId)
        : socialApi.followProfile(token, profileId);
    },
    onMutate: () => noteOwner(),
    onSuccess({ notificationPrompt, ...profile }, { profileId, isFollowing, source = 'unknown' }, owner) {
      if (!owner.isCurrent()) return;
      queryClient.setQueryData(socialQueryKeys.profile(profileId, getCurrentUserId() ?? 'guest'), profile);
      showFollow(queryClient, profileId, !isFollowing);
      changeFollowed<FollowedProfile>(
        queryClient,
        socialQueryKeys.followedProfiles(getCurrentUserId()),
        profileId,
        (row) => row.profile.id === profileId,
        isFollowing ? undefined : { profile },
      );
      void trackSocialFollowChanged({ entry: source, following: !isFollowing });
      if (!isFollowing && notificationPrompt?.type === 'following_trades') {
        void offerTradeAlerts(saveSettings, updateUser);
      }
    },
    onSettled(_profile, error, _change, owner) {
      // Without an answer they may be followed all the same.
      if (!owner?.isCurrent() || (error && !isSocialAnswerLost(error))) return;
      refreshSocial(queryClient);
    },
  });
}

const asAddress = (walletAddress: string) => walletAddress.trim().toLowerCase();

/** Lists of followed wallets, and whatever else shows whether one is followed. */
function refreshWalletFollows(queryClient: QueryClient, { isNewList }: { isNewList: boolean }) {
  const userId = getCurrentUserId();
  const keys = [
    socialQueryKeys.externalPolymarketFollows(userId),
    socialQueryKeys.externalPolymarketFollowings(userId),
    ...(isNewList
      ? [
          socialQueryKeys.traderSearches(userId ?? 'guest'),
          socialQueryKeys.externalPolymarketActivities(userId),
        ]
      : []),
  ];
  const [follows] = keys.map((queryKey) => queryClient.invalidateQueries({ queryKey }));
  // Until these are there, a button would offer the same change again.
  return follows;
}

/** The same for an outside wallet. */
export function useToggleExternalPolymarketFollow() {
  const queryClient = useQueryClient();
  return useMutation({
    ...repeatableMutation,
    async mutationFn({ walletAddress, isFollowing }: { walletAddress: string; isFollowing: boolean }) {
      const token = await getSocialAccessToken();
      return isFollowing
        ? socialApi.unfollowExternalPolymarketTrader(token, asAddress(walletAddress))
        : socialApi.followExternalPolymarketTrader(token, asAddress(walletAddress));
    },
    onMutate: () => noteOwner(),
    onSuccess(_answer, { walletAddress, isFollowing }, owner) {
      if (!owner.isCurrent()) return undefined;
      const userId = getCurrentUserId();
      const address = asAddress(walletAddress);
      const isTheirs = (row: ExternalPolymarketFollow) => row.walletAddress === address;
      changeFollowed(
        queryClient,
        socialQueryKeys.externalPolymarketFollows(userId),
        address,
        isTheirs,
        isFollowing ? undefined : { walletAddress: address, alerts: { activity: false, resolution: false } },
      );
      if (isFollowing) {
        const followings = socialQueryKeys.externalPolymarketFollowings(userId);
        changeFollowed(queryClient, followings, address, isTheirs);
      }
      return refreshWalletFollows(queryClient, { isNewList: true });
    },
  });
}

/** What a failed change says when alerts can't reach this device. */
export const PUSH_UNAVAILABLE = 'Push notifications are unavailable';

export interface ExternalAlertChange {
  walletAddress: string;
  /** What is absent stays as it is. */
  alertOnActivity?: boolean;
  alertOnResolution?: boolean;
}

/** Switches the alerts of a followed wallet. One that reaches no device is not switched on. */
export function useUpdateExternalPolymarketFollowPreferences() {
  const queryClient = useQueryClient();
  const { updateUser } = useAuth();
  return useMutation({
    ...repeatableMutation,
    async mutationFn({ walletAddress, ...alerts }: ExternalAlertChange) {
      const isWanted = alerts.alertOnActivity === true || alerts.alertOnResolution === true;
      if (isWanted && !(await reachDevice(updateUser, { requestPermission: false }))) {
        throw new Error(PUSH_UNAVAILABLE);
      }
      return socialApi.updateExternalPolymarketFollowPreferences(
        await getSocialAccessToken(),
        asAddress(walletAddress),
        alerts,
      );
    },
    onMutate: () => noteOwner(),
    onSuccess: (_answer, _change, owner) =>
      owner.isCurrent() ? refreshWalletFollows(queryClient, { isNewList: false }) : undefined,
  });
}
