/*
 * Builds a complete chat message on the device from what the sender knows, so that it can stand in
 * the list before the server has answered. The client id ties it to the stored message that later
 * replaces it.
 */
import { serverNow } from '@/core/serverClock';
import type { ChatAttachment, ChatMessage } from '../chatRecords';
import type { ChatRoomId } from '../chatRooms';

export interface OptimisticMessage {
  clientMsgId: string;
  roomId: ChatRoomId;
  authorId: string;
  username: string;
  avatarUrl?: string;
  walletShort: string;
  repTier: ChatMessage['authorSnapshot']['repTier'];
  body: string;
  mentions?: string[];
  replyTo?: ChatMessage['replyTo'];
  attachments?: ChatAttachment[];
}

/** The sender's own copy of a message, shown until the server's takes its place. */
export function optimisticMessage({
  username,
  avatarUrl,
  walletShort,
  repTier,
  mentions = [],
  ...message
}: OptimisticMessage): ChatMessage {
  // The remaining fields pass through unchanged, `clientMsgId` among them: `abc` gives the id
  // `pending-abc`.
  return {
    ...message,
    id: `pending-${message.clientMsgId}`,
    authorSnapshot: { username, profileId: undefined, avatarUrl, walletShort, repTier },
    mentions,
    badges: {},
    reactions: {},
    viewerReaction: null,
    state: 'visible',
    createdAt: new Date(serverNow()).toISOString(),
    localStatus: 'pending',
  };
}
