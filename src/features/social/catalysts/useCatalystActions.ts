import { trackSocialCatalystAction } from '@/core/analytics';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import type { SocialCatalyst } from '@/core/social/records/catalystRecords';
import { openChatRoom } from '@/features/chat/openChatRoom';
import { openCounterSignal } from '@/frame/routes/socialRoutes';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';

export const hasDiscussion = ({ discussion }: SocialCatalyst): boolean =>
  discussion.canonicalRoomId.startsWith('market:polymarket:');

/** What somebody with an account can do with a catalyst. */
export function useCatalystActions(catalyst: SocialCatalyst) {
  const { t } = useTranslation();
  const { requireAuth } = useGuestGuard();
  const begin = (action: 'discussion' | 'counter_signal') => {
    haptics.select();
    void trackSocialCatalystAction({
      action,
      direction: catalyst.directionalContext.kind,
      freshness: catalyst.freshness.state,
    });
  };
  return {
    openDiscussion() {
      if (!hasDiscussion(catalyst)) return;
      if (!requireAuth(t('social.auth.discussMarket', 'Join the market discussion'))) return;
      begin('discussion');
      openChatRoom(catalyst.discussion.canonicalRoomId);
    },
    addCounterSignal() {
      if (!requireAuth(t('social.auth.counterSignal', 'Add a sourced counter-signal'))) return;
      begin('counter_signal');
      openCounterSignal(catalyst.id);
    },
  };
}
