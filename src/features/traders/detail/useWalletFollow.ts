import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useToggleExternalPolymarketFollow } from '@/core/social/follows/useFollowMutations';
import { useExternalPolymarketFollows } from '@/core/social/follows/useFollows';
import { showErrorToast } from '@/ui/feedback/showToast';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';

/** Whether the viewer follows a wallet, by its address in lower case, and the change of that. A guest is asked to sign in. */
export function useWalletFollow(address: string) {
  const { t } = useTranslation();
  const { requireAuth } = useGuestGuard();
  const follows = useExternalPolymarketFollows();
  const toggle = useToggleExternalPolymarketFollow();
  const isFollowing = follows.data?.some(({ walletAddress }) => walletAddress === address) ?? false;

  function press(): void {
    if (!requireAuth(t('trader.follow.context', 'follow a Polymarket trader'))) return;
    haptics.select();
    toggle.mutate(
      { walletAddress: address, isFollowing },
      {
        onError(_error, _change, owner) {
          if (!owner?.isCurrent()) return;
          showErrorToast(t('social.follow.failed', 'That didn’t work. Check your connection and try again.'));
          // Only the answer may have been lost.
          void follows.refetch();
        },
      },
    );
  }
  return {
    isFollowing,
    isPending: toggle.isPending || follows.isLoading,
    press,
    /** There while nobody can tell whether they are followed: finds out. */
    retry: follows.isError && !follows.data ? () => void follows.refetch() : undefined,
  };
}
