import { type Href, router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import type { ChatRoomId } from './chatRooms';

/** Opens a room on a screen of its own. */
export const openChatRoom = (roomId: ChatRoomId) =>
  runGuarded(DOUBLE_TAP_MS, () =>
    router.push({ pathname: '/chat/[roomId]', params: { roomId } } as unknown as Href),
  );
