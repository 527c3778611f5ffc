import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { messageOf } from '@/core/errorMessage';
import { chatApi } from '../chatApi';
import type { ChatMessage, ChatSendBody } from '../chatRecords';
import { ChatApiError } from '../chatRequest';
import { CHAT_PAGE_SIZE, type ChatRoomId } from '../chatRooms';
import { useChatStore } from '../chatStore';
import { type ChatTransport, trackChatDelivered, trackChatFailed } from './chatAnalytics';
import { isRoomOperationCurrent, type RoomAccess } from './roomAccess';

/** The pauses between the looks, while the network is away or the server is busy. */
const PAUSES_MS = [0, 2000, 4000, 4000, 4000, 4000];

export function markDelivered(
  { roomId }: RoomAccess,
  clientMsgId: string,
  message: ChatMessage,
  by: ChatTransport,
): void {
  useChatStore.getState().replaceByClientId(clientMsgId, message);
  trackChatDelivered(roomId, by);
}

export function markFailed(
  { roomId }: RoomAccess,
  clientMsgId: string,
  reason: string,
  by: ChatTransport,
): void {
  useChatStore.getState().markPendingFailed(clientMsgId, reason);
  trackChatFailed(roomId, by);
}

/** Later, somebody may have written it anew, or have no use for it any more. */
const LONGEST_ABSENCE_MS = 10 * 60_000;

const hasCopy = (clientMsgId: string, status: ChatMessage['localStatus']): boolean =>
  Object.values(useChatStore.getState().rooms).some((room) =>
    room?.messages.some((message) => message.clientMsgId === clientMsgId && message.localStatus === status),
  );

/** Ends when the chat is connected once more: network and server are back. */
function comesBack(): Promise<void> {
  return new Promise((resolve) => {
    const stop = useChatStore.subscribe(({ connected }, before) => {
      if (!connected || before.connected) return;
      stop();
      resolve();
    });
  });
}

async function findDeliveredMessage(
  roomId: ChatRoomId,
  clientMsgId: string,
): Promise<ChatMessage | undefined> {
  const newest = await chatApi.listMessages(roomId, { limit: CHAT_PAGE_SIZE }).catch(() => []);
  const ownUserId = getCurrentUserId();
  return newest.find((message) => message.clientMsgId === clientMsgId && message.authorId === ownUserId);
}

/**
 * Finds out what became of a message that nobody has confirmed: it may have arrived all the same. If it hasn't, it is
 * sent again under the same id, which the server takes only once. Ends as soon as something else has settled it. What
 * was written while the network is away reads "Not sent" after a while, and leaves once that is back.
 */
export async function settleSend(
  access: RoomAccess,
  body: ChatSendBody,
  status: ChatMessage['localStatus'] = 'pending',
): Promise<void> {
  const { clientMsgId } = body;
  const isOpen = () => isRoomOperationCurrent(access) && hasCopy(clientMsgId, status);
  for (const pauseMs of PAUSES_MS) {
    if (pauseMs > 0) await new Promise((resolve) => setTimeout(resolve, pauseMs));
    if (!isOpen()) return;
    const delivered = await findDeliveredMessage(access.roomId, clientMsgId);
    if (!isOpen()) return;
    if (delivered) {
      markDelivered(access, clientMsgId, delivered, 'reconcile');
      return;
    }
    try {
      const stored = await chatApi.sendMessage(access.roomId, body);
      if (isOpen()) markDelivered(access, clientMsgId, stored, 'reconcile');
      return;
    } catch (error) {
      if (error instanceof ChatApiError && error.isRefusal) {
        // Only what the server says is for people: "Network request failed" is not.
        if (isOpen()) markFailed(access, clientMsgId, messageOf(error) ?? '', 'reconcile');
        return;
      }
    }
  }
  if (!isOpen()) return;
  markFailed(access, clientMsgId, '', 'reconcile');
  const failedAt = Date.now();
  await comesBack();
  if (Date.now() - failedAt < LONGEST_ABSENCE_MS) await settleSend(access, body, 'failed');
}
