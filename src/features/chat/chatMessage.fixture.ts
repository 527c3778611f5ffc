import type { ChatMessage } from './chatRecords';
import { GLOBAL_ROOM_ID } from './chatRooms';

/** A message for tests, from somebody else unless the changes say otherwise. */
export function chatMessage(changes: Partial<ChatMessage> = {}): ChatMessage {
  const { id = 'message-1' } = changes;
  return {
    id,
    roomId: GLOBAL_ROOM_ID,
    authorId: 'user-grace',
    authorSnapshot: {
      username: 'grace',
      profileId: 'profile-grace',
      avatarUrl: undefined,
      walletShort: '0x12…ab',
      repTier: 'trader',
    },
    body: 'Turnout is what decides this one.',
    mentions: [],
    badges: {},
    reactions: {},
    viewerReaction: null,
    state: 'visible',
    clientMsgId: `from-${id}`,
    createdAt: '2026-03-05T12:00:00.000Z',
    ...changes,
  };
}

/** Messages with these ids, a second apart. */
export const chatMessages = (ids: readonly string[], changes: Partial<ChatMessage> = {}): ChatMessage[] =>
  ids.map((id) =>
    chatMessage({
      id,
      createdAt: new Date(Date.UTC(2026, 2, 5) + 1000 * Number(id)).toISOString(),
      ...changes,
    }),
  );
