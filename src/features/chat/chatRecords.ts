import * as v from 'valibot';
import {
  AnyText,
  anyItems,
  anyRecord,
  Figure,
  FigureOrZero,
  FilledText,
  IdText,
  KnownFigure,
  maybe,
  orNull,
  plainObject,
  validItems,
  validValues,
} from '@/core/schemas';

/** What the chat server says, read once: here, for answers and for messages on the socket. */

const Side = v.picklist(['YES', 'NO']);
const Stance = v.picklist(['helpful', 'challenge']);
/** A tier that this version doesn't know is drawn as the lowest. */
export const Tier = v.fallback(v.picklist(['new', 'depositor', 'trader', 'ranked']), 'new');
const MaybeText = maybe(FilledText);

const MarketRef = v.object({ platform: FilledText, identifier: FilledText, question: MaybeText });
export type ChatMarketRef = v.InferOutput<typeof MarketRef>;

const PositionEmbed = v.object({
  type: v.literal('position'),
  side: Side,
  sizeBucket: AnyText,
  unrealizedPnl: Figure,
  marketRef: MarketRef,
});
export type PositionEmbed = v.InferOutput<typeof PositionEmbed>;

const MarketPreviewEmbed = v.object({
  type: v.literal('market'),
  /** From 0 to 1. */
  yesPrice: Figure,
  marketRef: MarketRef,
});
export type MarketPreviewEmbed = v.InferOutput<typeof MarketPreviewEmbed>;

/** An image as the server describes it. Where it lies on a device is nothing that others may say. */
export const ChatAttachmentSchema = v.object({
  id: IdText,
  // It is put behind the server's address: anything but a path could turn that into another host's.
  contentPath: v.pipe(v.string(), v.startsWith('/')),
  // Without them the frame is a square.
  width: FigureOrZero,
  height: FigureOrZero,
});

export interface ChatAttachment extends v.InferOutput<typeof ChatAttachmentSchema> {
  /** The preview on this device; only the sender's own copy has one. */
  localUri?: string;
}

const AuthorSnapshot = v.object({
  username: AnyText,
  /** The author's social profile. */
  profileId: maybe(IdText),
  avatarUrl: MaybeText,
  walletShort: AnyText,
  repTier: Tier,
});

export const ChatMessageSchema = v.object({
  id: IdText,
  roomId: IdText,
  authorId: IdText,
  authorSnapshot: v.pipe(
    v.fallback(AuthorSnapshot, { username: '', walletShort: '', repTier: 'new' }),
    v.transform((author) => (author.username ? author : { ...author, username: author.walletShort })),
  ),
  /** Empty where only an image was sent. */
  body: AnyText,
  mentions: anyItems(FilledText),
  replyTo: maybe(v.object({ messageId: AnyText, authorUsername: AnyText, bodyExcerpt: AnyText })),
  attachments: maybe(validItems(ChatAttachmentSchema)),
  embeds: maybe(validItems(v.variant('type', [PositionEmbed, MarketPreviewEmbed]))),
  /** `side` is what the author holds in the room's market. */
  badges: v.fallback(plainObject({ side: maybe(Side) }), {}),
  reactions: v.fallback(validValues(KnownFigure), {}),
  /** Left out where a message goes to everybody; what is known of the viewer then stays. */
  viewerReaction: v.fallback(v.optional(v.nullable(Stance)), null),
  /** "visible", or what became of the message, such as "deleted". */
  state: v.fallback(v.string(), 'visible'),
  clientMsgId: AnyText,
  createdAt: AnyText,
});

export interface ChatMessage extends Omit<v.InferOutput<typeof ChatMessageSchema>, 'attachments'> {
  attachments?: ChatAttachment[];
  /** Only on the sender's own copy, until the server has confirmed the message. */
  localStatus?: 'pending' | 'failed';
  /** Why it failed, where the server said so. */
  localError?: string;
}

/** Oldest first. */
export const ChatMessagesSchema = validItems(ChatMessageSchema);

/** What `send` of a room takes over HTTP. */
export interface ChatSendBody {
  body: string;
  clientMsgId: string;
  replyTo?: { messageId: string };
  mentions?: string[];
  positionRef?: PositionRef;
  attachmentIds?: string[];
}

/** Names a position of the person. The server made it, and gets it back as it is. */
export type PositionRef = Record<string, unknown>;

const Position = v.object({ positionRef: anyRecord<PositionRef>(), side: Side, sizeBucket: AnyText });

export const ChatComposerContextSchema = plainObject({
  canPost: v.fallback(v.boolean(), true),
  /** The person's position in the room's market, when there is one to share. */
  position: orNull(Position),
});

export const ChatUserMatchSchema = v.object({
  userId: IdText,
  username: FilledText,
  avatarUrl: MaybeText,
});
export type ChatUserMatch = v.InferOutput<typeof ChatUserMatchSchema>;

/** What a Trader Talk preview is about: kind "market" with the condition id, or "sports_game" with the game's id. */
export interface TraderTalkContext {
  kind: string;
  providerId: string;
  slug?: string;
}

const TraderTalkBadge = v.object({
  /** "top_trader", "position", or any other for a call: a side without a position. */
  kind: AnyText,
  side: maybe(Side),
  exactSizeUsd: orNull(KnownFigure),
  sizeBucket: MaybeText,
});
export type TraderTalkBadge = v.InferOutput<typeof TraderTalkBadge>;

const TraderTalkPreviewMessage = v.object({
  id: IdText,
  author: v.fallback(
    v.object({ profileId: maybe(IdText), username: AnyText, avatarUrl: MaybeText, reputationTier: Tier }),
    { username: '', reputationTier: 'new' },
  ),
  createdAt: AnyText,
  excerpt: FilledText,
  badge: orNull(TraderTalkBadge),
  reactions: v.fallback(plainObject({ helpful: FigureOrZero, challenge: FigureOrZero }), {
    helpful: 0,
    challenge: 0,
  }),
  viewerReaction: orNull(Stance),
});
export type TraderTalkPreviewMessage = v.InferOutput<typeof TraderTalkPreviewMessage>;

export const TraderTalkPreviewSchema = v.object({
  /** "unready" while there is no talk to show yet. */
  state: AnyText,
  /** The room that the messages stand in. */
  roomId: maybe(IdText),
  messages: anyItems(TraderTalkPreviewMessage),
  status: v.fallback(v.string(), 'unavailable'),
  viewerCount: FigureOrZero,
});
export type TraderTalkPreview = v.InferOutput<typeof TraderTalkPreviewSchema>;

export const SupportInboxEntrySchema = v.object({
  roomId: IdText,
  ownerUserId: AnyText,
  ownerUsername: MaybeText,
  /** There while the room is resolved. */
  resolvedAt: MaybeText,
  lastMessageAt: MaybeText,
  messageCount: orNull(KnownFigure),
});
export type SupportInboxEntry = v.InferOutput<typeof SupportInboxEntrySchema>;
