import type { ChatRoomId } from './chatRooms';
import { selectUnreadTotal, useChatStore } from './chatStore';

/** What others have said since the person was last there: in one room, or in all of them. */
export const useChatUnread = (roomId?: ChatRoomId): number =>
  useChatStore((chat) => (roomId ? (chat.rooms[roomId]?.unread ?? 0) : selectUnreadTotal(chat)));
