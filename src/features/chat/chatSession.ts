import { BACKEND_URL } from '@/core/sdk/environment';
import { getAccessToken } from '@/core/session';
import { noteOwner, OwnerChangedError } from '@/core/session/owner';
import { onSignedOut } from '@/core/signOut';

/** The chat API's host. Every path below it begins with "/api/v1/chat". */
export const CHAT_BASE_URL = BACKEND_URL;

type TokenProvider = () => Promise<string | null>;

let provideToken: TokenProvider = getAccessToken;
let cachedToken: string | null = null;
/** Grows whenever somebody else, or nobody, is chatting from now on. What was asked before is then refused. */
let epoch = 0;

export const getChatSessionEpoch = (): number => epoch;

export function invalidateChatSession(): number {
  epoch += 1;
  return epoch;
}

export function setChatTokenProvider(provider: TokenProvider): void {
  provideToken = provider;
  cachedToken = null;
}

/** The last token that was asked for: for addresses that can't wait, the socket's and those of images. */
export const getCachedChatToken = (): string | null => cachedToken;

class ChatSessionChangedError extends OwnerChangedError {
  override message = 'Chat session changed';
}

/** Notes whose chat this is. Call `assertCurrent` after every wait, and before anything is sent or kept. */
export function noteChatSession() {
  const noted = epoch;
  const owner = noteOwner();
  return {
    assertCurrent() {
      if (noted !== epoch || !owner.isCurrent()) throw new ChatSessionChangedError();
    },
  };
}

/** Throws when the session changes meanwhile: one person's token must not go with what another has written. */
export async function requestChatToken(): Promise<string | null> {
  const session = noteChatSession();
  const token = await provideToken().catch(() => null);
  session.assertCurrent();
  cachedToken = token;
  return token;
}

/** Fetches a token for the socket and for images. */
export const primeChatAccessToken = (): Promise<string | null> => requestChatToken().catch(() => null);

/**
 * The socket's address, or null while there is no token. It holds the token: hand it to the socket, and to nothing that
 * is logged or reported.
 */
export function getChatWsUrl(): string | null {
  const token = cachedToken;
  // The next attempt then has a fresh one.
  void primeChatAccessToken();
  if (!token) return null;
  return `${CHAT_BASE_URL.replace(/^http/, 'ws')}/api/v1/chat/ws?token=${encodeURIComponent(token)}`;
}

onSignedOut('chat session', () => {
  invalidateChatSession();
  cachedToken = null;
});
