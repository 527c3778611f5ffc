import { segment } from '@/core/backendPaths';
import { type ChatRoomId, ownerOfSupportRoom } from '@/features/chat/chatRooms';
import { openScreen } from '@/frame/navigationGuard';

/** Opens somebody's conversation for the staff. */
export function openSupportThread(roomId: ChatRoomId): void {
  const userId = ownerOfSupportRoom(roomId);
  if (userId) openScreen(`/support/inbox/${segment(userId)}`);
}
