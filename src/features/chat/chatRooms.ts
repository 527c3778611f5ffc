/** The text that names a room. Whoever knows it may ask for the room; the server decides who gets in. */
export type ChatRoomId = string;

export const GLOBAL_ROOM_ID: ChatRoomId = 'global';
/** Messages in a page of history. */
export const CHAT_PAGE_SIZE = 50;

const MARKET = 'market:';
const SOCIAL_POST = 'social-post:';
const SUPPORT = 'support:user:';
const GUILD = 'guild:';

export const buildMarketRoomId = (venue: string, marketId: string): ChatRoomId =>
  `${MARKET}${venue}:${marketId}`;
export const buildSocialPostRoomId = (postId: string): ChatRoomId => SOCIAL_POST + postId;
export const buildSupportRoomId = (userId: string): ChatRoomId => SUPPORT + userId;
export const buildGuildRoomId = (guildId: string): ChatRoomId => GUILD + guildId;

export const isMarketRoom = (roomId: string): boolean => roomId.startsWith(MARKET);
export const isSocialPostRoom = (roomId: string): boolean => roomId.startsWith(SOCIAL_POST);
export const isSupportRoom = (roomId: string): boolean => roomId.startsWith(SUPPORT);
export const isGuildRoom = (roomId: string): boolean => roomId.startsWith(GUILD);

export const guildOfRoom = (roomId: ChatRoomId): string => roomId.slice(GUILD.length);
/** Whose conversation with support it is. */
export const ownerOfSupportRoom = (roomId: ChatRoomId): string => roomId.slice(SUPPORT.length);

/** Why the chat server closes a socket. Each is followed by another attempt. */
export const WS_CLOSE = {
  UNAUTHENTICATED: 4001,
  BANNED: 4002,
  TOO_MANY_CONNECTIONS: 4003,
  RATE_LIMITED: 4004,
  BODY_TOO_LONG: 4005,
  SERVER_SHUTDOWN: 4009,
} as const;
