/*
 * Reports a chat message when sending is requested, when it is delivered and when it fails. Each
 * event names the room through `describeRoom`, and none takes the text of the message.
 */
import { ANALYTICS_EVENTS } from '../events';
import { track } from '../track';

export type ChatRoomKind = 'trade_discussion' | 'market' | 'support' | 'global' | 'other';

/**
 * Only yes-or-no facts about the content are sent, and no transport, which the two later events do
 * carry.
 */
export function trackChatMessageSendRequested(message: {
  roomKind: ChatRoomKind;
  hasReply: boolean;
  hasAttachment: boolean;
  sharesPosition: boolean;
}): Promise<void> {
  return track(ANALYTICS_EVENTS.CHAT_MESSAGE_SEND_REQUESTED, {
    ...describeRoom(message.roomKind),
    has_reply: message.hasReply,
    has_attachment: message.hasAttachment,
    shares_position: message.sharesPosition,
  });
}

export function trackChatMessageDelivered(message: {
  roomKind: ChatRoomKind;
  transport: string;
}): Promise<void> {
  return track(ANALYTICS_EVENTS.CHAT_MESSAGE_DELIVERED, {
    ...describeRoom(message.roomKind),
    transport: message.transport,
  });
}

export function trackChatMessageFailed(message: {
  roomKind: ChatRoomKind;
  transport: string;
}): Promise<void> {
  return track(ANALYTICS_EVENTS.CHAT_MESSAGE_FAILED, {
    ...describeRoom(message.roomKind),
    transport: message.transport,
  });
}

/**
 * A "trade_discussion" room counts towards "social" and every other kind towards "chat";
 * `room_kind` keeps the exact kind.
 */
function describeRoom(roomKind: ChatRoomKind) {
  return { feature: roomKind === 'trade_discussion' ? 'social' : 'chat', room_kind: roomKind };
}
