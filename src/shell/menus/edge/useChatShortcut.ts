import { useSession } from '@/core/session';
import { useChatClient } from '@/features/chat/chatClient';
import { GLOBAL_ROOM_ID, isMarketRoom } from '@/features/chat/chatRooms';
import { useChatStore } from '@/features/chat/chatStore';
import { openChatRoom } from '@/features/chat/openChatRoom';
import { useChatUnread } from '@/features/chat/useChatUnread';
import { useCurrentRoomId } from '@/features/chat/useCurrentRoomId';
import { useRoomNews } from '@/features/chat/useRoomNews';
import { useTranslation } from '@/ui/language';

/** Opens the chat of the market on screen, or everybody's. Keeps the chat connected; nothing for those not signed in. */
export function useChatShortcut() {
  const { t } = useTranslation();
  const { isSignedIn } = useSession();
  const current = useCurrentRoomId();
  const entered = useChatStore(({ roomsOfPages }) => roomsOfPages[current]);
  const roomId = entered ?? (isMarketRoom(current) ? current : GLOBAL_ROOM_ID);
  const isReady = useChatClient(isSignedIn) !== null;
  useRoomNews(roomId, isReady);
  const unread = useChatUnread(roomId);
  const isConnected = useChatStore(({ connected }) => connected);
  if (!isSignedIn) return null;
  return {
    label: t('menu.chat', 'Chat'),
    accessibilityLabel: t('menu.openChat', 'Open chat'),
    badge: unread > 0 ? unread : null,
    showStatusDot: !isConnected,
    run: () => openChatRoom(roomId),
  };
}
