import type { ChatRoomId } from './chatRooms';
import { useChatStore } from './chatStore';

/** What others have said in a room since the person was last there. */
export const useChatUnread = (roomId: ChatRoomId): number =>
  useChatStore(({ rooms }) => rooms[roomId]?.unread ?? 0);
