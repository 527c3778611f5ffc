import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useFollowChanges } from '@/core/social/follows/useFollowChanges';
import {
  useToggleExternalPolymarketFollow,
  useToggleSocialFollow,
} from '@/core/social/follows/useFollowMutations';
import { useExternalPolymarketFollows, useFollowingProfiles } from '@/core/social/follows/useFollows';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import type { OfficialLeaderboardEntry } from '../../insights/traderRecords';
import { FOLLOWED } from '../list/followed';

/** Whom of Polymarket's traders the viewer follows: by their profile here, or else by their wallet. */
export function useOfficialFollows(isActive: boolean) {
  const { t } = useTranslation();
  const { canAct, requireAuth } = useGuestGuard();
  const profiles = useFollowingProfiles(FOLLOWED, { enabled: isActive });
  const wallets = useExternalPolymarketFollows({ enabled: isActive });
  const profileFollow = useToggleSocialFollow();
  const walletFollow = useToggleExternalPolymarketFollow();
  const readAgain = () => Promise.all([profiles.refetch(), wallets.refetch()]);
  const changes = useFollowChanges(readAgain);

  function stateOf({ nuvraProfileId, proxyWallet }: OfficialLeaderboardEntry) {
    const wallet = proxyWallet.toLowerCase();
    return {
      isProfileFollowed: profiles.data?.some(({ profile }) => profile.id === nuvraProfileId) ?? false,
      isWalletFollowed: wallets.data?.some(({ walletAddress }) => walletAddress === wallet) ?? false,
    };
  }

  /** Somebody may have followed the wallet before its owner had a profile here. Then both are undone. */
  async function toggle(entry: OfficialLeaderboardEntry): Promise<void> {
    const { proxyWallet: walletAddress, nuvraProfileId: profileId } = entry;
    const { isProfileFollowed, isWalletFollowed } = stateOf(entry);
    const toggleProfile = (id: string) =>
      profileFollow.mutateAsync({ profileId: id, isFollowing: isProfileFollowed, source: 'leaderboard' });
    if (isWalletFollowed || !profileId) {
      await walletFollow.mutateAsync({ walletAddress, isFollowing: isWalletFollowed });
    }
    if (profileId && (isProfileFollowed || !isWalletFollowed)) await toggleProfile(profileId);
  }

  return {
    /** A guest follows nobody, and is asked to sign in. */
    isKnown: !canAct || (profiles.data !== undefined && wallets.data !== undefined),
    hasFailed: profiles.isError || wallets.isError,
    readAgain,
    isFollowing(entry: OfficialLeaderboardEntry) {
      const { isProfileFollowed, isWalletFollowed } = stateOf(entry);
      return isProfileFollowed || isWalletFollowed;
    },
    isPending: ({ proxyWallet }: OfficialLeaderboardEntry) => changes.isPending(proxyWallet),
    press(entry: OfficialLeaderboardEntry): void {
      if (!requireAuth(t('social.follow.context', 'follow a trader'))) return;
      haptics.select();
      void changes.run(entry.proxyWallet, () => toggle(entry));
    },
  };
}
