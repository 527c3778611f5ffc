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

/** What shows chat, the latest last. A screen that opens is there before the one below it has lost focus. */
const surfaces = new Set<{ roomId?: ChatRoomId | null }>();

function tellSurfaces(): void {
  const { setPanelOpen, setActiveRoom } = useChatStore.getState();
  setPanelOpen(surfaces.size > 0);
  setActiveRoom([...surfaces].findLast(({ roomId }) => roomId)?.roomId ?? null);
}

/** The same for what is no screen, such as a sheet. Returns what ends it. */
export function showChatSurface(roomId?: ChatRoomId | null): () => void {
  const surface = { roomId };
  surfaces.add(surface);
  tellSurfaces();
  if (roomId) useChatStore.getState().markRead(roomId);
  return () => {
    surfaces.delete(surface);
    tellSurfaces();
  };
}
