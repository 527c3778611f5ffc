/*
 * Joins the feeds into one WebSocket endpoint. For each socket that opens, the families are built
 * anew over one shared connection object, and their handlers are merged into a table keyed by
 * message type. An incoming frame is parsed and handed to the handler of its type.
 */
import type { Json } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { activityFeed } from './activityFeed.ts';
import { commentFeed } from './commentFeed.ts';
import { connectionOver, type LiveFamily } from './liveFamily.ts';
import { marketFeed, marketFeedLevers } from './marketFeed.ts';
import { moneyFeed } from './moneyFeed.ts';
import { priceFeed, priceFeedLevers } from './priceFeed.ts';
import { roundFeed, roundFeedLevers } from './roundFeed.ts';
import { scoreFeed } from './scoreFeed.ts';
import { seasonXpFeed } from './seasonXpFeed.ts';
import { userFeed } from './userFeed.ts';

const families: readonly LiveFamily[] = [
  marketFeed,
  commentFeed,
  userFeed,
  moneyFeed,
  priceFeed,
  seasonXpFeed,
  roundFeed,
  scoreFeed,
  activityFeed,
];

/** The one socket that all live data of the app shares. */
export function liveSocket(sandbox: Sandbox): void {
  marketFeedLevers(sandbox);
  priceFeedLevers(sandbox);
  roundFeedLevers(sandbox);
  sandbox.onSocket('/api/v1/ws', (opened) => {
    const { socket } = opened;
    const connection = connectionOver(sandbox, opened);
    // Without a prototype, a type such as "constructor" finds nothing inherited. If two families
    // answered the same type, the later one in the list would win.
    const answers: Record<string, ((message: Json) => void) | undefined> = Object.assign(
      Object.create(null),
      ...families.map((family) => family(sandbox, connection)),
    );
    socket.on('message', (frame) => {
      const text = String(frame);
      // The bare word is not JSON, so it has to be answered before parsing.
      if (text === 'PING') {
        socket.send('PONG');
        return;
      }
      const message = readMessage(text);
      // Text that cannot be read looks up the key "undefined"; a type without a handler is dropped
      // without a reply.
      answers[String(message?.type)]?.(message ?? {});
    });
  });
}

/** Anything but one JSON object is ignored. */
function readMessage(text: string): Json | undefined {
  try {
    const message: unknown = JSON.parse(text);
    return typeof message === 'object' && message !== null ? (message as Json) : undefined;
  } catch {
    return undefined;
  }
}
