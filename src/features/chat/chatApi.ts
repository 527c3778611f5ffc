import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { knownItems } from '@/core/schemas';
import {
  type ChatAttachment,
  ChatAttachmentSchema,
  ChatComposerContextSchema,
  ChatMessageSchema,
  type ChatSendBody,
  ChatUserMatchSchema,
  SupportInboxEntrySchema,
  type TraderTalkContext,
  TraderTalkPreviewSchema,
} from './chatRecords';
import { CHAT_UPLOAD_TIMEOUT_MS, requestChat } from './chatRequest';
import { type ChatRoomId, isGuildRoom, isSupportRoom } from './chatRooms';
import { CHAT_BASE_URL, getCachedChatToken } from './chatSession';
import type { StanceReaction } from './stance';

const CHAT = '/api/v1/chat';
const room = (roomId: ChatRoomId) => `${CHAT}/rooms/${segment(roomId)}`;
const supportRoom = (roomId: ChatRoomId) => `${CHAT}/support/rooms/${segment(roomId)}`;
const message = (messageId: string) => `${CHAT}/messages/${segment(messageId)}`;

function historyPath(roomId: ChatRoomId): string {
  if (isGuildRoom(roomId)) return `${CHAT}/guild/rooms/${segment(roomId)}/messages`;
  return `${isSupportRoom(roomId) ? supportRoom(roomId) : room(roomId)}/messages`;
}

const send = (method: string, path: string, body?: object, timeoutMs?: number) =>
  requestChat(path, { method, body: body && JSON.stringify(body) }, timeoutMs);

const Messages = v.object({ messages: knownItems(ChatMessageSchema) });
const Users = v.object({ users: knownItems(ChatUserMatchSchema) });
const Inbox = v.object({ rooms: knownItems(SupportInboxEntrySchema) });

/** Every operation of the chat server. */
export const chatApi = {
  async getTraderTalkPreview({ kind, providerId, slug }: TraderTalkContext) {
    const query = new URLSearchParams({ kind, providerId, ...(slug && { slug }), limit: '3' });
    return v.parse(TraderTalkPreviewSchema, await requestChat(`${CHAT}/trader-talk/preview?${query}`));
  },

  getComposerContext: async (roomId: ChatRoomId) =>
    v.parse(ChatComposerContextSchema, await requestChat(`${room(roomId)}/composer-context`)),

  /** The newest page, or the one before a message; oldest first. */
  async listMessages(roomId: ChatRoomId, { before, limit }: { before?: string; limit?: number } = {}) {
    const query = String(
      new URLSearchParams({ ...(before && { before }), ...(limit && { limit: String(limit) }) }),
    );
    return v.parse(Messages, await requestChat(historyPath(roomId) + (query && `?${query}`))).messages;
  },

  getSupportRoom: () => requestChat(`${CHAT}/support/room`),

  getSupportInbox: async (limit = 50) =>
    v.parse(Inbox, await requestChat(`${CHAT}/support/inbox?limit=${limit}`)).rooms,

  resolveSupportRoom: async (roomId: ChatRoomId) =>
    void (await send('POST', `${supportRoom(roomId)}/resolve`)),
  reopenSupportRoom: async (roomId: ChatRoomId) => void (await send('POST', `${supportRoom(roomId)}/reopen`)),

  /** The server takes a `clientMsgId` once from each author: sent again, it is refused as "idempotency_conflict". */
  sendMessage: async (roomId: ChatRoomId, body: ChatSendBody) =>
    v.parse(ChatMessageSchema, await send('POST', `${room(roomId)}/messages`, body)),

  /** `imageData` is a "data:image/jpeg;base64," address. */
  uploadSupportImage: async (roomId: ChatRoomId, image: { imageData: string; clientMsgId: string }) =>
    v.parse(
      ChatAttachmentSchema,
      await send('POST', `${supportRoom(roomId)}/attachments`, image, CHAT_UPLOAD_TIMEOUT_MS),
    ),

  /** One stance for each person and message: adding one takes the other back. */
  react: async (messageId: string, reaction: StanceReaction, op: 'add' | 'remove') =>
    v.parse(ChatMessageSchema, await send('POST', `${message(messageId)}/reactions`, { reaction, op })),

  report: async (messageId: string, reason: string, note?: string) =>
    void (await send('POST', `${message(messageId)}/report`, { reason, note })),

  deleteMessage: async (messageId: string) => void (await send('DELETE', message(messageId))),

  searchUsers: async (roomId: ChatRoomId, q: string) =>
    v.parse(Users, await requestChat(`${CHAT}/users/search?${new URLSearchParams({ roomId, q })}`)).users,

  getMyState: () => requestChat(`${CHAT}/me/state`),
  patchMyState: (patch: object) => send('PATCH', `${CHAT}/me/state`, patch),
  anonymizeAll: () => send('DELETE', `${CHAT}/me/messages`),

  /**
   * Where an image is shown from: the sender's device, or the server, with the token that was last asked for. That may
   * have expired: after a failure, `primeChatAccessToken` and ask for the source once more.
   */
  getAttachmentImageSource({ localUri, contentPath }: ChatAttachment) {
    if (localUri) return { uri: localUri };
    const token = getCachedChatToken();
    return {
      uri: CHAT_BASE_URL + contentPath,
      ...(token && { headers: { Authorization: `Bearer ${token}` } }),
    };
  },
};
