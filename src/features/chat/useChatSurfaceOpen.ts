import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { ChatRoomId } from './chatRooms';
import { useChatStore } from './chatStore';

/**
 * Tells that the calling screen shows chat, while it has focus. With a room, that room is the one in front: the person
 * counts as present there, and its messages as read.
 */
export function useChatSurfaceOpen(roomId?: ChatRoomId | null): void {
  useFocusEffect(
    // Its identity is what starts the effect anew.
    useCallback(() => showChatSurface(roomId), [roomId]),
  );
}

/** The same for what is no screen, such as a sheet. Returns what ends it. */
export function showChatSurface(roomId?: ChatRoomId | null): () => void {
  const { setPanelOpen, setActiveRoom, markRead } = useChatStore.getState();
  setPanelOpen(true);
  if (roomId) {
    setActiveRoom(roomId);
    markRead(roomId);
  }
  return () => {
    setPanelOpen(false);
    if (roomId && useChatStore.getState().activeRoomId === roomId) setActiveRoom(null);
  };
}
