import {
  type ChatRoomKind,
  trackChatMessageDelivered,
  trackChatMessageFailed,
  trackChatMessageSendRequested,
} from '@/core/analytics/trackers/chat';
import { type ChatRoomId, GLOBAL_ROOM_ID, isMarketRoom, isSocialPostRoom, isSupportRoom } from '../chatRooms';

/** `websocket` was confirmed on the socket, `http` by its answer, `reconcile` was found out later. */
export type ChatTransport = 'websocket' | 'http' | 'reconcile';

function roomKindOf(roomId: ChatRoomId): ChatRoomKind {
  if (isSocialPostRoom(roomId)) return 'trade_discussion';
  if (isMarketRoom(roomId)) return 'market';
  if (isSupportRoom(roomId)) return 'support';
  return roomId === GLOBAL_ROOM_ID ? 'global' : 'other';
}

export function trackChatSendRequested(
  roomId: ChatRoomId,
  message: { hasReply: boolean; hasAttachment: boolean; sharesPosition: boolean },
): void {
  void trackChatMessageSendRequested({ roomKind: roomKindOf(roomId), ...message });
}

export function trackChatDelivered(roomId: ChatRoomId, transport: ChatTransport): void {
  void trackChatMessageDelivered({ roomKind: roomKindOf(roomId), transport });
}

export function trackChatFailed(roomId: ChatRoomId, transport: ChatTransport): void {
  void trackChatMessageFailed({ roomKind: roomKindOf(roomId), transport });
}
