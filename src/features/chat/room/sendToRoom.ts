/*
 * Takes a composer's draft to the server while a local copy is on display. An image is uploaded
 * first, then the copy is added to the store, and only then is the message sent, over the socket
 * or over HTTP. One client id runs through all of these steps. What remains unconfirmed goes to
 * `settleSend`, and results are used only while the access noted at the start still holds.
 */
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { messageOf } from '@/core/errorMessage';
import { randomUUID } from '@/platform/crypto';
import { chatApi } from '../chatApi';
import { getChatClientUnsafe } from '../chatClient';
import type { ChatAttachment, ChatMessage, ChatSendBody, PositionRef } from '../chatRecords';
import { ChatApiError } from '../chatRequest';
import { useChatStore } from '../chatStore';
import { trackChatSendRequested } from './chatAnalytics';
import { type OptimisticMessage, optimisticMessage } from './optimisticMessage';
import { isRoomOperationCurrent, type RoomAccess } from './roomAccess';
import { markDelivered, markFailed, settleSend } from './settleSend';

/** What a composer hands over. */
export interface ChatSendDraft {
  body: string;
  replyTo?: ChatMessage;
  /** The ids of the people who were picked and are still mentioned. */
  mentions?: string[];
  /** Only support rooms take images. */
  image?: { dataUrl: string; previewUri: string };
  positionRef?: PositionRef;
}

const CONFIRMATION_MS = 4000;
const EXCERPT_LENGTH = 80;

/**
 * Shows a message at once and sends it. False: there was nothing to send, or the room is no longer the person's. Throws
 * when the image could not be uploaded; nothing is shown or sent then.
 */
export async function sendToRoom(access: RoomAccess, draft: ChatSendDraft): Promise<boolean> {
  const { replyTo, mentions, image, positionRef } = draft;
  const { roomId } = access;
  const body = draft.body.trim();
  if (!isRoomOperationCurrent(access) || (body === '' && !image)) return false;
  // Counted before the upload, so a send whose upload fails is counted as well.
  trackChatSendRequested(roomId, {
    hasReply: replyTo !== undefined,
    hasAttachment: image !== undefined,
    sharesPosition: positionRef !== undefined,
  });
  const clientMsgId = randomUUID();
  let attachments: ChatAttachment[] | undefined;
  if (image) {
    const uploaded = await chatApi.uploadSupportImage(roomId, { imageData: image.dataUrl, clientMsgId });
    if (!isRoomOperationCurrent(access)) return false;
    attachments = [{ ...uploaded, localUri: image.previewUri }];
  }
  const copy = { roomId, body, clientMsgId, mentions, attachments, replyTo: replyTo && quote(replyTo) };
  useChatStore.getState().appendMessage(roomId, optimisticMessage({ ...copy, ...describeSender() }), true);

  const message: ChatSendBody = {
    body,
    clientMsgId,
    replyTo: replyTo && { messageId: replyTo.id },
    mentions,
    positionRef,
    attachmentIds: attachments?.map(({ id }) => id),
  };
  // The socket is used only after the greeting and without images: `publish` drops
  // `attachmentIds`, which is undefined whenever it is called.
  return attachments || !isGreeted() ? sendOverHttp(access, message) : publish(access, message);
}

/** Before the server's greeting, nothing says that it takes us for who we are. */
export function isGreeted(): boolean {
  const { connected, userId } = useChatStore.getState();
  return connected && userId !== null && getChatClientUnsafe().isOpen();
}

function publish(access: RoomAccess, { attachmentIds: _none, ...message }: ChatSendBody): boolean {
  getChatClientUnsafe().publish({ roomId: access.roomId, ...message });
  // Publishing gives no answer here. If the copy is still pending after four seconds, `settleSend`
  // looks for the message and repeats it if need be; if it was replaced by then, that call ends at
  // once.
  setTimeout(() => void settleSend(access, message), CONFIRMATION_MS);
  return true;
}

async function sendOverHttp(access: RoomAccess, message: ChatSendBody): Promise<boolean> {
  const { clientMsgId } = message;
  try {
    const stored = await chatApi.sendMessage(access.roomId, message);
    // The server has stored the message by now, but the copy isn't touched for a session or room
    // access that is over.
    if (!isRoomOperationCurrent(access)) return false;
    markDelivered(access, clientMsgId, stored, 'http');
  } catch (error) {
    if (!isRoomOperationCurrent(access)) return false;
    // A refusal is final and marks the copy as failed. After other errors, such as a broken
    // connection, the message may have arrived, so it is looked for in the background and the send
    // still counts as taken.
    const isRefused = error instanceof ChatApiError && error.isRefusal;
    if (isRefused) markFailed(access, clientMsgId, messageOf(error) ?? '', 'http');
    else void settleSend(access, message);
  }
  return true;
}

/**
 * A body of 200 characters is quoted by its first 80; the request itself carries only the id.
 */
const quote = ({ id, authorSnapshot, body }: ChatMessage): ChatMessage['replyTo'] => ({
  messageId: id,
  authorUsername: authorSnapshot.username,
  bodyExcerpt: body.slice(0, EXCERPT_LENGTH),
});

function describeSender(): Pick<OptimisticMessage, 'authorId' | 'username' | 'walletShort' | 'repTier'> {
  return {
    authorId: getCurrentUserId() ?? 'me',
    username: 'you',
    walletShort: '—',
    repTier: useChatStore.getState().repTier ?? 'new',
  };
}
