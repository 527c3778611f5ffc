import type { ChatRoomId } from '../chatRooms';
import { useChatStore } from '../chatStore';

/** Whose session, and which stretch of access to a room, some work belongs to. */
export interface RoomAccess {
  roomId: ChatRoomId;
  sessionEpoch: number;
  accessEpoch: number;
}

export function noteRoomAccess(roomId: ChatRoomId): RoomAccess {
  const { sessionEpoch, rooms } = useChatStore.getState();
  return { roomId, sessionEpoch, accessEpoch: rooms[roomId]?.accessEpoch ?? 0 };
}

/** Ask after every wait: what was begun by somebody else, or before the room was lost, is dropped without a word. */
export function isRoomOperationCurrent({ roomId, sessionEpoch, accessEpoch }: RoomAccess): boolean {
  const now = noteRoomAccess(roomId);
  const isDenied = useChatStore.getState().rooms[roomId]?.accessDenied === true;
  return !isDenied && now.sessionEpoch === sessionEpoch && now.accessEpoch === accessEpoch;
}
