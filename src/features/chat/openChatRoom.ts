import { openScreen } from '@/frame/navigationGuard';
import type { ChatRoomId } from './chatRooms';

/** Opens a room on a screen of its own. */
export const openChatRoom = (roomId: ChatRoomId) =>
  openScreen({ pathname: '/chat/[roomId]', params: { roomId } });
