import type { ChatMessage } from './chatRecords';

/** How a room's messages come together, oldest first, whichever way and however often each of them arrives. */

const isLocal = (message: ChatMessage): boolean => message.localStatus !== undefined;

/** The server's message in place of what was known of it. */
function renew(known: ChatMessage, message: ChatMessage): ChatMessage {
  const previews = new Map(known.attachments?.map(({ id, localUri }) => [id, localUri]));
  return {
    ...message,
    viewerReaction: message.viewerReaction === undefined ? known.viewerReaction : message.viewerReaction,
    ...(message.attachments && {
      attachments: message.attachments.map((image) => {
        const localUri = image.localUri ?? previews.get(image.id);
        return localUri ? { ...image, localUri } : image;
      }),
    }),
  };
}

/**
 * Whether `known` is the sender's copy of their `message`. Everybody sees each other's ids, so that alone the id proves
 * nothing: only what the person has sent themselves may be replaced by it.
 */
const isCopyOf = (known: ChatMessage, message: ChatMessage): boolean =>
  known.clientMsgId !== '' &&
  known.clientMsgId === message.clientMsgId &&
  (isLocal(known) || known.authorId === message.authorId);

/** Adds a message at the end, or puts it in place of what was known of it. Unsent copies stay last. */
export function withMessage(
  messages: readonly ChatMessage[],
  message: ChatMessage,
  isOwn: boolean,
): { messages: ChatMessage[]; isNew: boolean } {
  const isSame = (known: ChatMessage) => known.id === message.id || (isOwn && isCopyOf(known, message));
  const index = messages.findIndex(isSame);
  const known = messages[index];
  if (known) {
    const others = messages.filter((other, at) => at === index || !isSame(other));
    return {
      messages: others.map((other) => (other === known ? renew(known, message) : other)),
      isNew: false,
    };
  }
  const end = isLocal(message) ? messages.length : messages.findLastIndex((other) => !isLocal(other)) + 1;
  return { messages: [...messages.slice(0, end), message, ...messages.slice(end)], isNew: true };
}

/**
 * The newest page joined with what was there. Older pages stay only when the new one reaches back to them: otherwise
 * messages would be missing in between, and nothing would ever load them. Unsent copies stay until the server has them.
 */
export function withNewestPage(
  messages: readonly ChatMessage[],
  page: readonly ChatMessage[],
  ownUserId: string | null,
): { messages: ChatMessage[]; reachesBack: boolean } {
  const inPage = new Set(page.map(({ id }) => id));
  const sent = messages.filter((message) => !isLocal(message));
  const copies = messages.filter(isLocal);
  const firstOfPage = sent.findIndex(({ id }) => id === page[0]?.id);
  const older = sent.slice(0, Math.max(firstOfPage, 0));
  const lastTime = page.findLast(({ createdAt }) => createdAt !== '')?.createdAt ?? '';
  const findKnown = (message: ChatMessage) =>
    sent.find(({ id }) => id === message.id) ??
    (message.authorId === ownUserId ? copies.find((copy) => isCopyOf(copy, message)) : undefined);
  const delivered = new Set(page.map(findKnown));
  return {
    reachesBack: firstOfPage >= 0,
    messages: [
      ...older,
      ...page.map((message) => renew(findKnown(message) ?? message, message)),
      // Arrived while the page was on its way.
      ...sent.slice(older.length).filter(({ id, createdAt }) => !inPage.has(id) && createdAt >= lastTime),
      ...copies.filter((copy) => !delivered.has(copy)),
    ],
  };
}

/** What the page has that came after all that was known. A room of which nothing was known has no news. */
export function newsIn(page: readonly ChatMessage[], known: readonly ChatMessage[]): ChatMessage[] {
  const latest = known.findLast((message) => !isLocal(message));
  if (!latest) return [];
  return page.filter(
    ({ id, createdAt }) => createdAt >= latest.createdAt && known.every((one) => one.id !== id),
  );
}

export function withOlderPage(messages: readonly ChatMessage[], page: readonly ChatMessage[]): ChatMessage[] {
  const known = new Set(messages.map(({ id }) => id));
  return [...page.filter(({ id }) => !known.has(id)), ...messages];
}

/** The oldest message that the server knows: history is paged from it, never from an unsent copy. */
export const oldestSent = (messages: readonly ChatMessage[]): ChatMessage | undefined =>
  messages.find((message) => !isLocal(message));
