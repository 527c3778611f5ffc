/*
 * Serves the exchange's WebSocket: clients subscribe to feeds, get a snapshot and then whatever is
 * new. Each socket has its own map of subscriptions, and closing it releases them all. Incoming
 * frames are validated and routed to subscribing, unsubscribing or a pong. Outgoing news is pulled
 * rather than pushed: the sandbox's tick asks each open socket to deliver, and that asks each due
 * feed for its next value.
 */
import * as v from 'valibot';
import type { WebSocket } from 'ws';
import type { Sandbox } from '../../sandbox.ts';
import { noteSubscription, type Request, refusalOf } from '../../world/hyperliquid/traffic.ts';
import { type Feed, openFeed } from './channels.ts';
import { Typed } from './wire.ts';

const Message = v.pipe(
  v.string(),
  v.parseJson(),
  v.variant('method', [
    v.object({ method: v.literal('ping') }),
    v.object({ method: v.picklist(['subscribe', 'unsubscribe']), subscription: Typed }),
  ]),
);

/** A user's own changes go out with the next tick; markets, which never stand still, at this pace. */
const MARKET_PACE_MS = 500;

interface Subscription {
  feed: Feed;
  paceMs: number;
  dueAt: number;
  forget(): void;
}

/** The same for one subscription, however its fields are ordered and its address is spelled. */
function nameOf(request: Request): string {
  // {type, coin} and {coin, type} get the same name because the sorted key list also sets the
  // order in which the text is written.
  const named = typeof request.user === 'string' ? { ...request, user: request.user.toLowerCase() } : request;
  return JSON.stringify(named, Object.keys(named).sort());
}

function serve(sandbox: Sandbox, socket: WebSocket) {
  const subscriptions = new Map<string, Subscription>();
  // JSON leaves out undefined data, so a pong is exactly {"channel":"pong"}.
  const send = (channel: string, data?: unknown) => socket.send(JSON.stringify({ channel, data }));
  // Clients find the request that an error belongs to by the copy of it in the text.
  const complain = (words: string, request: Request) => send('error', `${words} ${JSON.stringify(request)}`);

  // The first next() happens inside the try, so a request that the feed finds invalid counts as
  // refused. Any other error is a real failure and is passed on.
  function start(request: Request): { feed: Feed; snapshot: unknown } | undefined {
    if (refusalOf(sandbox, 'subscription', request.type)) return undefined;
    try {
      const feed = openFeed(sandbox, request);
      return { feed, snapshot: feed.next() };
    } catch (error) {
      if (v.isValiError(error)) return undefined;
      throw error;
    }
  }

  function subscribe(request: Request) {
    if (subscriptions.has(nameOf(request))) return complain('Already subscribed:', request);
    const started = start(request);
    if (!started) return complain('Invalid subscription', request);
    const { feed, snapshot } = started;
    const paceMs = 'user' in request ? 0 : MARKET_PACE_MS;
    // Noted only after the feed has opened, so refused requests never appear among the open
    // subscriptions. The function it returns takes the note back.
    const forget = noteSubscription(sandbox, request);
    subscriptions.set(nameOf(request), { feed, paceMs, dueAt: sandbox.now() + paceMs, forget });
    // The confirmation goes out before the snapshot, so a client knows its subscription stands
    // when data arrives.
    send('subscriptionResponse', { method: 'subscribe', subscription: request });
    if (snapshot !== undefined) send(feed.channel, snapshot);
  }

  function unsubscribe(request: Request) {
    const subscription = subscriptions.get(nameOf(request));
    if (!subscription) return complain('Already unsubscribed:', request);
    subscription.forget();
    subscriptions.delete(nameOf(request));
    send('subscriptionResponse', { method: 'unsubscribe', subscription: request });
  }

  socket.on('message', (frame) => {
    const { success, output } = v.safeParse(Message, String(frame));
    if (!success) send('error', 'Error parsing JSON into valid websocket request');
    else if (output.method === 'ping') send('pong');
    else if (output.method === 'subscribe') subscribe(output.subscription);
    else unsubscribe(output.subscription);
  });
  socket.on('close', () => {
    for (const { forget } of subscriptions.values()) forget();
  });

  return function deliver(): void {
    for (const subscription of subscriptions.values()) {
      if (sandbox.now() < subscription.dueAt) continue;
      // Counts from now, not from the missed due time, so a late tick isn't followed by a burst:
      // due at 1500 but served at 1620, a market feed is next due at 2120.
      subscription.dueAt = sandbox.now() + subscription.paceMs;
      const news = subscription.feed.next();
      if (news !== undefined) send(subscription.feed.channel, news);
    }
  };
}

export function exchangeSocket(sandbox: Sandbox, path: string): void {
  const deliveries = new Set<() => void>();
  sandbox.onSocket(path, ({ socket }) => {
    const deliver = serve(sandbox, socket);
    deliveries.add(deliver);
    // Without this, ticks would go on sending to a closed socket and its feeds would stay in
    // memory.
    socket.on('close', () => deliveries.delete(deliver));
  });
  sandbox.onTick(0, () => {
    for (const deliver of deliveries) deliver();
  });
}
