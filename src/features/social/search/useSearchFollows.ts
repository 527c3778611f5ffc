import { trackSocialFollowRequested, trackSocialTraderSearchFollowRequested } from '@/core/analytics';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useFollowChanges } from '@/core/social/follows/useFollowChanges';
import {
  useToggleExternalPolymarketFollow,
  useToggleSocialFollow,
} from '@/core/social/follows/useFollowMutations';
import { getSocialProfileName } from '@/core/social/names';
import type { OnchainTraderResult, SocialProfileResult } from '@/core/social/records/searchRecords';
import { useTranslation } from '@/ui/language';
import { getOnchainName } from './onchainName';

export type SearchEntry = 'search' | 'suggestion';

/** Follows what was found. Several changes may be on their way at once, each at its own row. */
export function useSearchFollows(readAgain: () => Promise<unknown>) {
  const { t } = useTranslation();
  const { requireAuth } = useGuestGuard();
  const profileFollow = useToggleSocialFollow();
  const walletFollow = useToggleExternalPolymarketFollow();
  const { run, isPending } = useFollowChanges(readAgain);

  const mayFollow = (name: string) =>
    requireAuth(t('social.search.followContext', 'Follow {{name}}', { name }));

  return {
    isPending,

    followProfile({ profile, viewer: { isFollowing } }: SocialProfileResult, entry: SearchEntry): void {
      if (!mayFollow(getSocialProfileName(profile))) return;
      void trackSocialFollowRequested({ entry, nextFollowing: !isFollowing });
      if (entry === 'search') {
        void trackSocialTraderSearchFollowRequested({
          targetKind: 'nuvra_profile',
          nextFollowing: !isFollowing,
        });
      }
      void run(profile.id, () =>
        profileFollow.mutateAsync({ profileId: profile.id, isFollowing, source: entry }),
      );
    },

    followWallet(trader: OnchainTraderResult): void {
      const { walletAddress, viewer } = trader;
      if (!mayFollow(getOnchainName(trader))) return;
      void trackSocialFollowRequested({ entry: 'search', nextFollowing: !viewer.isFollowing });
      void run(walletAddress, () =>
        walletFollow.mutateAsync({ walletAddress, isFollowing: viewer.isFollowing }),
      );
    },
  };
}
