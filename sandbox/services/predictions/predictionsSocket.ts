/*
 * Accepts sockets and gives each connection its own handlers, merged from three feeds and keyed by
 * message type. A frame is parsed, checked against the fields of its type and passed to the
 * handler of that name. Misuse goes back to the sender as an error message, while other exceptions
 * are thrown on. The price and account feeds keep their state in closures, so connections don't
 * share it.
 */
import { predictionsSocketPath } from '../../../src/core/backendPaths.ts';
import type { Json } from '../../api.ts';
import { isTexts } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { findToken, subscribeToMarkets } from '../../world/markets/world.ts';
import { connectionOver, type LiveFamily } from '../live/liveFamily.ts';
import { marketFeed } from '../live/marketFeed.ts';
import { userFeed } from '../live/userFeed.ts';

/** What goes wrong with one message, said to whoever sent it. */
class Misuse extends Error {}

/** The fields that each message carries besides its type; others are refused. */
const FIELDS: Record<string, readonly string[]> = {
  SUBSCRIBE_POLYMARKET_ORDERBOOK: ['tokenIds'],
  UNSUBSCRIBE_POLYMARKET_ORDERBOOK: ['tokenIds'],
  SUBSCRIBE_POLYMARKET_TRADES: ['tokenIds'],
  UNSUBSCRIBE_POLYMARKET_TRADES: ['tokenIds'],
  SUBSCRIBE_POLYMARKET_USER: ['userId', 'conditionIds'],
  UNSUBSCRIBE_POLYMARKET_USER: [],
  SUBSCRIBE_POLYMARKET_PRICES: [],
  UNSUBSCRIBE_POLYMARKET_PRICES: [],
};

function readMessage(sandbox: Sandbox, frame: string): Json & { type: string } {
  let message: unknown;
  try {
    message = JSON.parse(frame);
  } catch {
    throw new Misuse('This is no JSON.');
  }
  // The text `null` is valid JSON, but taking it apart would throw a TypeError instead of a
  // Misuse. As an empty object it is refused as an unknown type.
  const { type, ...given } = (message ?? {}) as Json;
  // Only own keys count, so an inherited name such as 'toString' doesn't pass for a type.
  const fields = typeof type === 'string' && Object.hasOwn(FIELDS, type) ? FIELDS[type] : undefined;
  if (typeof type !== 'string' || !fields) throw new Misuse('This type of message is not known.');
  const names = Object.keys(given);
  // Equal counts and every field present together mean exactly these names: neither a missing nor
  // an extra one gets through.
  if (names.length !== fields.length || !fields.every((name) => names.includes(name))) {
    throw new Misuse(`${type} carries ${fields.join(' and ') || 'nothing else'}.`);
  }
  for (const name of ['tokenIds', 'conditionIds']) {
    if (name in given && !isTexts(given[name])) throw new Misuse(`${name} must be a list of texts.`);
  }
  // One unknown token refuses the whole message, and the first one found is named.
  const unknown = isTexts(given.tokenIds) && given.tokenIds.find((id) => !findToken(sandbox, id));
  if (unknown) throw new Misuse(`No outcome has the token ${unknown}.`);
  return { type, ...given };
}

/** Every outcome's price, whenever it moves. */
const priceFeed: LiveFamily = (sandbox, { send, onTick, onClose }) => {
  let end: (() => void) | undefined;
  // The latest price of each token since the last tick. Several moves between two ticks leave only
  // the last.
  let moved: Record<string, number> = {};
  const stop = () => {
    end?.();
    end = undefined;
  };
  // Without this, the subscription would go on gathering prices after its socket has closed.
  onClose(stop);
  onTick(() => {
    if (Object.keys(moved).length === 0) return;
    send({ type: 'POLYMARKET_PRICES', data: { prices: moved, timestamp: String(sandbox.now()) } });
    moved = {};
  });
  return {
    SUBSCRIBE_POLYMARKET_PRICES() {
      // Subscribing twice keeps the first subscription. A second one would replace `end`, and the
      // first could no longer be stopped.
      end ??= subscribeToMarkets(sandbox, (change) => {
        if (change.kind !== 'price' || change.market.event.platform !== 'polymarket') return;
        const { price } = change.quote;
        const [first, second] = change.market.tokenIds;
        // One quote moves both tokens: 0.37 for the first makes 0.63 for the second.
        Object.assign(moved, { [first]: price, [second]: Number((1 - price).toFixed(4)) });
      });
    },
    UNSUBSCRIBE_POLYMARKET_PRICES: stop,
  };
};

/**
 * The app socket's feed of the person's own orders wants a token and an account with every message. Here the
 * socket's address has brought the token, and leaving ends all accounts.
 */
const ownFeed =
  (token: string | null): LiveFamily =>
  (sandbox, connection) => {
    const { SUBSCRIBE_POLYMARKET_USER: follow, UNSUBSCRIBE_POLYMARKET_USER: leave } = userFeed(
      sandbox,
      connection,
    );
    // The message for leaving carries no fields, so the accounts have to be remembered here. Being
    // a set, it leaves each of them once.
    const followed = new Set<unknown>();
    return {
      SUBSCRIBE_POLYMARKET_USER(message) {
        followed.add(message.userId);
        follow?.({ ...message, token });
      },
      UNSUBSCRIBE_POLYMARKET_USER() {
        for (const userId of followed) leave?.({ userId });
        followed.clear();
      },
    };
  };

/** The venue's messages for those who open a socket of their own. It says what it does not understand. */
export function predictionsSocket(sandbox: Sandbox): void {
  sandbox.onSocket(predictionsSocketPath, ({ socket, url, headers }) => {
    const connection = connectionOver(sandbox, { socket, headers, url });
    const answers: ReturnType<LiveFamily> = {
      ...marketFeed(sandbox, connection),
      ...ownFeed(url.searchParams.get('token'))(sandbox, connection),
      ...priceFeed(sandbox, connection),
    };
    socket.on('message', (frame) => {
      const text = String(frame);
      // This is bare text and no JSON, so it has to be answered before `readMessage` would refuse
      // it.
      if (text === 'PING') {
        socket.send('PONG');
        return;
      }
      try {
        const message = readMessage(sandbox, text);
        answers[message.type]?.(message);
      } catch (failure) {
        if (!(failure instanceof Misuse)) throw failure;
        connection.send({ type: 'POLYMARKET_SUBSCRIPTION_ERROR', error: failure.message });
      }
    });
  });
}
