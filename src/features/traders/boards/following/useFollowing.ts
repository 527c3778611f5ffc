import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useFollowChanges } from '@/core/social/follows/useFollowChanges';
import {
  type ExternalAlertChange,
  useToggleExternalPolymarketFollow,
  useToggleSocialFollow,
  useUpdateExternalPolymarketFollowPreferences,
} from '@/core/social/follows/useFollowMutations';
import {
  useExternalPolymarketFollowingLeaderboard,
  useFollowingProfiles,
} from '@/core/social/follows/useFollows';
import { FOLLOWED } from '../list/followed';

/** Whom the viewer follows: people of the app and public wallets. One change of a kind runs at a time. */
export function useFollowing(isActive: boolean) {
  const { canAct, isGuestMode, requireAuth } = useGuestGuard();
  const profiles = useFollowingProfiles(FOLLOWED, { enabled: isActive });
  const wallets = useExternalPolymarketFollowingLeaderboard(FOLLOWED, { enabled: isActive });
  const { mutateAsync: toggleProfile } = useToggleSocialFollow();
  const { mutateAsync: toggleWallet } = useToggleExternalPolymarketFollow();
  const { mutateAsync: changeAlerts } = useUpdateExternalPolymarketFollowPreferences();
  const profileChanges = useFollowChanges(profiles.refetch);
  const walletChanges = useFollowChanges(wallets.refetch);
  const alertChanges = useFollowChanges(wallets.refetch);

  return {
    isGuest: isGuestMode && !canAct,
    requireAuth,
    profiles: profiles.data ?? [],
    wallets: wallets.data ?? [],
    /** Until the session is ready nothing is asked, and nothing known. */
    isKnown: profiles.data !== undefined && wallets.data !== undefined,
    hasFailed: [profiles, wallets].some(({ isError }) => isError),
    readAgain: () => Promise.all([profiles.refetch(), wallets.refetch()]),

    areProfilesBusy: profileChanges.isAnyPending,
    areWalletsBusy: walletChanges.isAnyPending,
    areAlertsBusy: alertChanges.isAnyPending,
    unfollowProfile: (profileId: string) =>
      void profileChanges.run(profileId, () =>
        toggleProfile({ profileId, isFollowing: true, source: 'leaderboard' }),
      ),
    unfollowWallet: (walletAddress: string) =>
      void walletChanges.run(walletAddress, () => toggleWallet({ walletAddress, isFollowing: true })),
    changeAlerts: (change: ExternalAlertChange) =>
      void alertChanges.run(change.walletAddress, () => changeAlerts(change)),
  };
}
