import { useEffect } from 'react';
import { useAuthStore } from '@/core/auth/authStore';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { queryClient } from '@/core/query';
import { getAccessToken, getSessionGeneration, useSessionStore } from '@/core/session';
import { ChatWSClient } from './ChatWSClient';
import type { ChatMessage } from './chatRecords';
import { guildOfRoom, isGuildRoom } from './chatRooms';
import {
  getChatWsUrl,
  invalidateChatSession,
  primeChatAccessToken,
  setChatTokenProvider,
} from './chatSession';
import { useChatStore } from './chatStore';
import { clearGuildAccess, clearGuildIdentity } from './guildAccess';
import { trackChatDelivered } from './room/chatAnalytics';

/** The app's one chat connection: open while somebody is signed in and a screen needs it. */
let client: ChatWSClient | undefined;
/** Whose chat it is. */
let currentUser: string | null = null;
let currentGeneration: number | null = null;
/** One token for each screen that needs the connection. */
const consumers = new Set<object>();

const chat = useChatStore.getState;

/** The client, whoever is signed in. Asking for it opens nothing. */
export function getChatClientUnsafe(): ChatWSClient {
  client ??= wire(new ChatWSClient({ getUrl: getChatWsUrl }));
  return client;
}

function closeClient(): void {
  client?.close();
  chat().setConnection(false);
}

async function openWhenPrimed(): Promise<void> {
  const generation = currentGeneration;
  await primeChatAccessToken();
  if (generation === currentGeneration && generation !== null && consumers.size > 0)
    getChatClientUnsafe().open();
}

/** Keeps the chat with the signed-in person. `generation` is null while their session and profile don't belong together. */
function synchronizeSession(userId: string | null, generation: number | null): void {
  if (userId === currentUser && generation === currentGeneration) return;
  const isOtherUser = userId !== currentUser;
  const isSessionLost = currentGeneration !== null && generation === null;
  if ((isOtherUser && currentUser !== null) || isSessionLost) {
    // Public rooms, too: they hold what this person has not sent yet, and how they have reacted.
    client?.clearRooms();
    chat().removeAllRooms();
    if (currentUser !== null) void clearGuildIdentity(queryClient, currentUser).catch(() => undefined);
    chat().setIdentity(null, null, false);
  }
  if (isOtherUser || isSessionLost) invalidateChatSession();
  currentUser = userId;
  currentGeneration = generation;
  setChatTokenProvider(getAccessToken);
  chat().setSessionEpoch(chat().sessionEpoch + 1);
  closeClient();
  if (generation !== null && userId && consumers.size > 0) void openWhenPrimed();
}

const toUserId = ({ user }: { user: { id: number | string } | null }) => user && String(user.id);

// No chat screen needs to be open for this: whoever signs out leaves nothing behind.
useAuthStore.subscribe((state, previous) => {
  const userId = toUserId(state);
  if (userId !== toUserId(previous)) synchronizeSession(userId, null);
});

/** Keeps the chat connected while the caller is on screen. Null while nobody is signed in, with their own profile. */
export function useChatClient(enabled: boolean): ChatWSClient | null {
  const userId = useAuthStore(toUserId);
  const profileSubject = useAuthStore((state) => state.profileSubject);
  const generation = useSessionStore(({ state }) =>
    state.status === 'signed_in' && state.subject === profileSubject ? getSessionGeneration() : null,
  );
  const isWanted = enabled && Boolean(userId) && generation !== null;
  useEffect(() => synchronizeSession(userId, generation), [userId, generation]);
  useEffect(() => {
    if (!isWanted) return;
    const consumer = {};
    consumers.add(consumer);
    void openWhenPrimed();
    return () => {
      consumers.delete(consumer);
      if (consumers.size === 0) closeClient();
    };
  }, [isWanted]);
  return isWanted ? getChatClientUnsafe() : null;
}

const isOwn = ({ authorId }: ChatMessage): boolean => authorId === getCurrentUserId();

/** What the server says goes into the store. */
function wire(created: ChatWSClient): ChatWSClient {
  created.on('connect', () => chat().setConnection(true));
  created.on('disconnect', () => chat().setConnection(false));
  created.on('welcome', ({ userId, repTier, isSupport }) => {
    if (userId === currentUser) chat().setIdentity(userId, repTier, isSupport);
    else closeClient();
  });
  created.on('access-revoked', ({ roomId }) => {
    if (isGuildRoom(roomId) && currentUser)
      void clearGuildAccess(queryClient, currentUser, guildOfRoom(roomId)).catch(() => undefined);
    else chat().revokeRoom(roomId);
  });
  created.on('subscribed', ({ roomId, recent, viewerCount, status }) =>
    chat().applyRecent(roomId, recent, viewerCount, status),
  );
  created.on('resumed', ({ roomId, messages, truncated }) => {
    // The client has asked for the newest page instead. Added here, these would leave a hole behind them.
    if (truncated) chat().upsertRoom(roomId, { hasOlder: true });
    else for (const message of messages) chat().appendMessage(roomId, message, isOwn(message));
  });
  created.on('message', ({ roomId, message }) => chat().appendMessage(roomId, message, isOwn(message)));
  created.on('reaction', ({ roomId, messageId, reactions }) =>
    chat().updateReactions(roomId, messageId, reactions),
  );
  created.on('message-updated', ({ roomId, message }) => chat().replaceMessage(roomId, message));
  created.on('viewer-count', ({ roomId, count }) => chat().setViewerCount(roomId, count));
  created.on('publish-ack', ({ clientMsgId, message }) => {
    chat().replaceByClientId(clientMsgId, message);
    trackChatDelivered(message.roomId, 'websocket');
  });
  created.on('publish-reject', ({ clientMsgId, code, reason }) => {
    // It has this message already, by another way. Which one, the sender finds out.
    if (code !== 'idempotency_conflict') chat().markPendingFailed(clientMsgId, reason);
  });
  return created;
}
