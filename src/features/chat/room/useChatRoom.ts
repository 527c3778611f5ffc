import { onlineManager } from '@tanstack/react-query';
import { useEffect } from 'react';
import { trackSocialStanceReactionChanged } from '@/core/analytics/trackers/social';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { toasts } from '@/core/toasts';
import { t } from '@/ui/language';
import { chatApi } from '../chatApi';
import { getChatClientUnsafe } from '../chatClient';
import type { ChatMessage } from '../chatRecords';
import { type ChatRoomId, isMarketRoom, isSocialPostRoom, isSupportRoom } from '../chatRooms';
import { type ChatRoomState, useChatStore } from '../chatStore';
import type { StanceReaction } from '../stance';
import { refreshTalkPreviews } from '../traderTalkQueries';
import { isRoomOperationCurrent, noteRoomAccess, type RoomAccess } from './roomAccess';
import { loadAgain, loadNewest, loadOlder } from './roomHistory';
import { type ChatSendDraft, isGreeted, sendToRoom } from './sendToRoom';

export type { ChatSendDraft } from './sendToRoom';

export interface ChatRoomView {
  room: ChatRoomState | undefined;
  messages: ChatMessage[];
  viewerCount: number;
  status: string;
  loading: boolean;
  hasOlder: boolean;
  connected: boolean;
  /** False when there was nothing to send, or the room is no longer the person's. Throws when an upload fails. */
  send(draft: ChatSendDraft): Promise<boolean>;
  /** The updated message, or null when it failed. */
  react(messageId: string, reaction: StanceReaction, action: 'add' | 'remove'): Promise<ChatMessage | null>;
  /** Never fails. A message goes once the server has deleted it; one that could not be sent goes at once. */
  remove(messageId: string): Promise<void>;
  loadOlder(): Promise<void>;
  /** After `room.lastError`. */
  retry(): Promise<void>;
  markRead(): void;
}

const HISTORY_FALLBACK_MS = 700;
const PRESENCE_INTERVAL_MS = 15_000;
const SUPPORT_POLL_MS = 10_000;
const NO_MESSAGES: ChatMessage[] = [];

/** One room, live, for every view of it. The caller also holds `useChatClient`, which keeps the connection open. */
export function useChatRoom(roomId: ChatRoomId | null): ChatRoomView {
  const room = useChatStore(({ rooms }) => (roomId ? rooms[roomId] : undefined));
  const connected = useChatStore((state) => state.connected);
  const sessionEpoch = useChatStore((state) => state.sessionEpoch);
  // What is pressed on a screen belongs to those it was drawn for.
  const access: RoomAccess | null =
    roomId === null ? null : { roomId, sessionEpoch, accessEpoch: room?.accessEpoch ?? 0 };

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new session reads the room anew
  useEffect(() => (roomId ? followRoom(roomId) : undefined), [roomId, sessionEpoch]);

  const isPresent = useChatStore(
    ({ activeRoomId, openPanel, rooms }) =>
      roomId !== null && openPanel && activeRoomId === roomId && !rooms[roomId]?.accessDenied,
  );
  useEffect(() => {
    if (!roomId || !isPresent || !connected) return;
    const tell = () => getChatClientUnsafe().presence(roomId);
    tell();
    const timer = setInterval(tell, PRESENCE_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [roomId, isPresent, connected]);

  // Some people the chat server never greets: those banned from chat, or behind a network without sockets. What support
  // answers must reach them, too.
  const isAwaitingSupport = useIsAppActive() && isPresent && roomId !== null && isSupportRoom(roomId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new session reads as somebody else
  useEffect(() => {
    if (!isAwaitingSupport) return;
    const reader = noteRoomAccess(roomId);
    const timer = setInterval(() => {
      if (!isGreeted()) void loadNewest(reader);
    }, SUPPORT_POLL_MS);
    return () => clearInterval(timer);
  }, [roomId, isAwaitingSupport, sessionEpoch]);

  return {
    room,
    messages: room?.messages ?? NO_MESSAGES,
    viewerCount: room?.viewerCount ?? 0,
    status: room?.status ?? 'open',
    loading: room?.loading ?? true,
    hasOlder: room?.hasOlder ?? false,
    connected,
    send: async (draft) => access !== null && send(access, draft),
    react: async (messageId, reaction, action) => access && react(access, messageId, reaction, action),
    remove: async (messageId) => {
      if (access) await remove(access, messageId);
    },
    loadOlder: async () => {
      if (access) await loadOlder(access);
    },
    retry: async () => {
      if (access) await loadAgain(access);
    },
    markRead: () => {
      if (roomId) useChatStore.getState().markRead(roomId);
    },
  };
}

/** Subscribes to a room, and reads it over HTTP when the socket is late. Returns what ends it. */
function followRoom(roomId: ChatRoomId): () => void {
  const access = noteRoomAccess(roomId);
  let isEnded = false;
  const isWanted = () => !isEnded && isRoomOperationCurrent(access);
  useChatStore.getState().upsertRoom(roomId, { loading: true, accessDenied: false, lastError: undefined });
  const unsubscribe = getChatClientUnsafe().subscribe(roomId);
  const timer = setTimeout(() => {
    if (isWanted() && useChatStore.getState().rooms[roomId]?.loading) void loadNewest(access, isWanted);
  }, HISTORY_FALLBACK_MS);
  // What could not be read without a network is read as soon as there is one.
  const stopWaiting = onlineManager.subscribe((isOnline) => {
    const hasFailed = useChatStore.getState().rooms[roomId]?.lastError !== undefined;
    if (isOnline && hasFailed && isWanted()) void loadAgain(access);
  });
  return () => {
    isEnded = true;
    clearTimeout(timer);
    stopWaiting();
    unsubscribe();
  };
}

async function send(access: RoomAccess, draft: ChatSendDraft): Promise<boolean> {
  const isTaken = await sendToRoom(access, draft);
  if (isTaken && isMarketRoom(access.roomId)) void refreshTalkPreviews();
  return isTaken;
}

/** What the server shows of a deleted message. */
const NOTHING_LEFT = {
  body: '',
  mentions: [],
  badges: {},
  attachments: undefined,
  embeds: undefined,
  state: 'deleted',
};

async function remove(access: RoomAccess, messageId: string): Promise<void> {
  if (!isRoomOperationCurrent(access)) return;
  const { roomId } = access;
  const { dropFailed, replaceMessage } = useChatStore.getState();
  const find = () => useChatStore.getState().rooms[roomId]?.messages.find(({ id }) => id === messageId);
  if (find()?.localStatus) {
    dropFailed(roomId, messageId);
    return;
  }
  try {
    await chatApi.deleteMessage(messageId);
    const message = isRoomOperationCurrent(access) && find();
    // The socket tells it, too, where there is one.
    if (message) replaceMessage(roomId, { ...message, ...NOTHING_LEFT });
  } catch {
    if (!isRoomOperationCurrent(access)) return;
    toasts.error(t('social.follow.failed', 'That didn’t work. Check your connection and try again.'));
  }
}

async function react(
  access: RoomAccess,
  messageId: string,
  reaction: StanceReaction,
  action: 'add' | 'remove',
): Promise<ChatMessage | null> {
  const { roomId } = access;
  if (!isRoomOperationCurrent(access)) return null;
  try {
    const message = await chatApi.react(messageId, reaction, action);
    if (!isRoomOperationCurrent(access)) return null;
    useChatStore.getState().replaceMessage(roomId, message);
    if (isMarketRoom(roomId)) void refreshTalkPreviews();
    const surface = isSocialPostRoom(roomId) ? 'post_discussion' : isMarketRoom(roomId) && 'market_chat';
    if (surface) void trackSocialStanceReactionChanged({ surface, reaction, action });
    return message;
  } catch {
    return null;
  }
}
