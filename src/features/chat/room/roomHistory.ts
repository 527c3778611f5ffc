import { chatApi } from '../chatApi';
import { getChatClientUnsafe } from '../chatClient';
import { ChatApiError } from '../chatRequest';
import { CHAT_PAGE_SIZE, isGuildRoom } from '../chatRooms';
import { useChatStore } from '../chatStore';
import { oldestSent } from '../roomMessages';
import { isRoomOperationCurrent, type RoomAccess } from './roomAccess';

const LOST_ACCESS = new Set([401, 403, 404]);

/** Reads the newest page over HTTP. The socket usually brings it first, and to guests never. */
export async function loadNewest(
  access: RoomAccess,
  isWanted = () => isRoomOperationCurrent(access),
): Promise<void> {
  const { roomId } = access;
  const chat = useChatStore.getState();
  try {
    const messages = await chatApi.listMessages(roomId, { limit: CHAT_PAGE_SIZE });
    if (!isWanted()) return;
    const { viewerCount = 0, status = 'open' } = useChatStore.getState().rooms[roomId] ?? {};
    chat.applyRecent(roomId, messages, viewerCount, status);
    if (messages.length < CHAT_PAGE_SIZE) chat.upsertRoom(roomId, { hasOlder: false });
  } catch (error) {
    if (!isWanted()) return;
    if (isGuildRoom(roomId) && error instanceof ChatApiError && LOST_ACCESS.has(error.status)) {
      getChatClientUnsafe().unsubscribe(roomId);
      chat.revokeRoom(roomId);
    } else {
      const lastError = error instanceof Error ? error.message : 'chat history failed';
      chat.upsertRoom(roomId, { loading: false, lastError });
    }
  }
}

/** Reads the newest page once more after a failure. */
export async function loadAgain(access: RoomAccess): Promise<void> {
  if (!isRoomOperationCurrent(access)) return;
  useChatStore.getState().upsertRoom(access.roomId, { loading: true, lastError: undefined });
  await loadNewest(access);
}

/** The messages whose older page is on its way: lists ask for it more than once. */
const asked = new Set<string>();

/** Reads the page before the oldest message. Never fails. */
export async function loadOlder(access: RoomAccess): Promise<void> {
  const { roomId } = access;
  const chat = useChatStore.getState();
  const findOldest = () => oldestSent(useChatStore.getState().rooms[roomId]?.messages ?? [])?.id;
  const oldest = findOldest();
  if (!isRoomOperationCurrent(access) || !chat.rooms[roomId]?.hasOlder || !oldest || asked.has(oldest))
    return;
  asked.add(oldest);
  chat.upsertRoom(roomId, { hasOlderFailed: false });
  try {
    const page = await chatApi.listMessages(roomId, { before: oldest, limit: CHAT_PAGE_SIZE });
    // The history may have been replaced meanwhile: this page would leave a hole in the new one.
    if (!isRoomOperationCurrent(access) || findOldest() !== oldest) return;
    chat.prependOlder(roomId, page);
    if (page.length < CHAT_PAGE_SIZE) chat.upsertRoom(roomId, { hasOlder: false });
  } catch {
    if (isRoomOperationCurrent(access)) chat.upsertRoom(roomId, { hasOlderFailed: true });
  } finally {
    asked.delete(oldest);
  }
}
