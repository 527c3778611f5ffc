import { type Href, router } from 'expo-router';
import { segment } from '@/core/backendPaths';
import { type ChatRoomId, ownerOfSupportRoom } from '@/features/chat/chatRooms';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

const open = (path: string) => runGuarded(DOUBLE_TAP_MS, () => router.push(path as Href));

/** Opens the conversation with the support team. */
export const openSupport = () => open('/support');

/** Opens somebody's conversation for the staff. */
export function openSupportThread(roomId: ChatRoomId): void {
  const userId = ownerOfSupportRoom(roomId);
  if (userId) open(`/support/inbox/${segment(userId)}`);
}
