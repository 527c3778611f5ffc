import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { AnyText, FigureOrZero, FilledText, Flag, IdText, KnownFigure, validValues } from '@/core/schemas';
import { ChatMessageSchema, ChatMessagesSchema, type ChatSendBody, Tier } from './chatRecords';
import type { ChatRoomId } from './chatRooms';

/** The version of the rules for clan rooms that this app follows. */
const GUILD_PROTOCOL = { guildProtocol: 1 } as const;

export type ChatPublishPayload = { roomId: ChatRoomId } & Omit<ChatSendBody, 'attachmentIds'>;

/** What the app says on the chat socket. */
export type ChatClientFrame =
  | { type: 'subscribe'; roomId: ChatRoomId; sinceId?: string; guildProtocol: 1 }
  | { type: 'resume'; subs: { roomId: ChatRoomId; sinceId: string }[]; guildProtocol: 1 }
  | { type: 'unsubscribe' | 'presence'; roomId: ChatRoomId }
  | ({ type: 'publish' } & ChatPublishPayload)
  | { type: 'ping' };

export const subscribeFrame = (roomId: ChatRoomId, sinceId?: string): ChatClientFrame => ({
  type: 'subscribe',
  roomId,
  ...(sinceId && { sinceId }),
  ...GUILD_PROTOCOL,
});

export const resumeFrame = (subs: { roomId: ChatRoomId; sinceId: string }[]): ChatClientFrame => ({
  type: 'resume',
  subs,
  ...GUILD_PROTOCOL,
});

const roomId = FilledText;

const ServerFrame = v.variant('type', [
  v.object({ type: v.literal('access-revoked'), roomId }),
  v.object({
    type: v.literal('welcome'),
    userId: IdText,
    repTier: Tier,
    isSupport: Flag,
  }),
  v.object({
    type: v.literal('subscribed'),
    roomId,
    recent: ChatMessagesSchema,
    viewerCount: FigureOrZero,
    status: v.fallback(v.string(), 'open'),
  }),
  v.object({ type: v.literal('resumed'), roomId, messages: ChatMessagesSchema, truncated: Flag }),
  v.object({ type: v.literal('message'), roomId, message: ChatMessageSchema }),
  v.object({
    type: v.literal('reaction'),
    roomId,
    messageId: IdText,
    reactions: validValues(KnownFigure),
  }),
  v.object({ type: v.literal('message-updated'), roomId, message: ChatMessageSchema }),
  v.object({ type: v.literal('viewer-count'), roomId, count: KnownFigure }),
  v.object({ type: v.literal('publish-ack'), clientMsgId: IdText, message: ChatMessageSchema }),
  v.object({
    type: v.literal('publish-reject'),
    clientMsgId: IdText,
    code: AnyText,
    reason: AnyText,
  }),
]);
/** What the chat server says. */
export type ChatServerFrame = v.InferOutput<typeof ServerFrame>;

/** Nothing for a frame that is damaged or that this version doesn't know. */
export function readServerFrame(data: unknown): ChatServerFrame | undefined {
  const read = v.safeParse(ServerFrame, typeof data === 'string' ? parseJson(data) : undefined);
  return read.success ? read.output : undefined;
}
