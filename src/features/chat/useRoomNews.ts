import { useEffect } from 'react';
import { getChatClientUnsafe } from './chatClient';
import type { ChatRoomId } from './chatRooms';
import { useChatStore } from './chatStore';

/**
 * Goes on counting what is said in a room that the person has been in, while they are elsewhere. A room that they have
 * not opened costs nothing.
 */
export function useRoomNews(roomId: ChatRoomId, enabled: boolean): void {
  const isKnown = useChatStore(({ rooms }) => rooms[roomId] !== undefined);
  const sessionEpoch = useChatStore((state) => state.sessionEpoch);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new session ends every subscription
  useEffect(() => {
    if (!enabled || !isKnown) return;
    return getChatClientUnsafe().subscribe(roomId);
  }, [roomId, enabled, isKnown, sessionEpoch]);
}
