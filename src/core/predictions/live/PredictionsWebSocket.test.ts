/*
 * Drives `PredictionsWebSocket` without a network. A fake class replaces the global `WebSocket`
 * and records its instances, which the tests open, close and feed by hand, while fake timers make
 * reconnection waits and pings exact.
 */
import { PredictionsWebSocket } from './PredictionsWebSocket';

/** A socket whose other side is the test. */
class FakeSocket {
  /**
   * `isConnected` compares with `WebSocket.OPEN`, which is this field while the fake is installed.
   */
  static readonly OPEN = 1;
  static all: FakeSocket[] = [];
  readyState = 0;
  sent: string[] = [];
  onopen?: () => void;
  onmessage?: (event: { data: unknown }) => void;
  onclose?: () => void;
  onerror?: (event: unknown) => void;
  constructor(readonly url: string) {
    FakeSocket.all.push(this);
  }
  send(text: string) {
    this.sent.push(text);
  }
  open() {
    // Must be set before `onopen` runs: the subscriptions are sent from there, and `send` drops
    // messages unless the socket is open.
    this.readyState = 1;
    this.onopen?.();
  }
  close() {
    // Closing twice tells of it once; `connect()` also closes the socket it replaces, even one
    // already closed.
    if (this.readyState === 3) return;
    this.readyState = 3;
    this.onclose?.();
  }
}

const realSocket = globalThis.WebSocket;
const latest = () => FakeSocket.all.at(-1) as FakeSocket;

beforeEach(() => {
  jest.useFakeTimers();
  FakeSocket.all = [];
  globalThis.WebSocket = FakeSocket as unknown as typeof WebSocket;
});
afterEach(() => {
  jest.useRealTimers();
  globalThis.WebSocket = realSocket;
});

const types = (socket: FakeSocket) => socket.sent.map((text) => (JSON.parse(text) as { type: string }).type);

test('subscriptions outlive the connection, released ones do not', () => {
  const socket = new PredictionsWebSocket({ url: 'ws://test' });
  const seen: string[] = [];
  // Notes how many messages had gone out by then: 2 shows that subscriptions are sent before
  // `connected` is told.
  socket.on('connected', () => seen.push(`connected after ${latest().sent.length}`));
  const release = socket.subscribePolymarketOrderbook(['1']);
  socket.connect();
  socket.subscribePolymarketUser('0xabc');
  latest().open();
  expect(seen).toEqual(['connected after 2']);
  expect(JSON.parse(latest().sent[1] ?? '')).toEqual({
    type: 'SUBSCRIBE_POLYMARKET_USER',
    userId: '0xabc',
    conditionIds: [],
  });
  release();
  expect(types(latest()).at(-1)).toBe('UNSUBSCRIBE_POLYMARKET_ORDERBOOK');

  latest().close();
  jest.advanceTimersByTime(2000);
  latest().open();
  expect(types(latest())).toEqual(['SUBSCRIBE_POLYMARKET_USER']);
  jest.advanceTimersByTime(10_000);
  expect(latest().sent.at(-1)).toBe('PING');
});

test('reconnecting waits longer each time, and ends when told so', () => {
  const socket = new PredictionsWebSocket({ url: 'ws://test', maxReconnectAttempts: 3 });
  const gaveUp = jest.fn();
  socket.on('maxReconnectAttemptsReached', gaveUp);
  socket.connect();
  // The default delay of 2000 doubles with each attempt. No socket opens in between, which would
  // set the count back to zero.
  for (const wait of [2000, 4000, 8000]) {
    latest().close();
    const { length } = FakeSocket.all;
    jest.advanceTimersByTime(wait - 1);
    expect(FakeSocket.all).toHaveLength(length);
    jest.advanceTimersByTime(1);
    expect(FakeSocket.all).toHaveLength(length + 1);
  }
  // The fourth close finds all three attempts used.
  latest().close();
  expect(gaveUp).toHaveBeenCalledTimes(1);
});

test('leaving and coming back never leaves two sockets open', () => {
  const socket = new PredictionsWebSocket({ url: 'ws://test' });
  socket.connect();
  latest().open();
  // This close starts a wait of 2000 ms, which `disconnect` has to cancel.
  latest().close();
  socket.disconnect();
  socket.connect();
  jest.advanceTimersByTime(60_000);
  expect(FakeSocket.all.filter(({ readyState }) => readyState !== 3)).toHaveLength(1);
});

test('a handler that connects again by itself is not cut off by the waiting reconnection', () => {
  const socket = new PredictionsWebSocket({ url: 'ws://test' });
  socket.connect();
  latest().open();
  socket.on('disconnected', () => socket.connect());
  latest().close();
  latest().open();
  jest.advanceTimersByTime(60_000);
  // Two sockets in all: the handler's own connection leaves no reconnection to schedule.
  expect(FakeSocket.all).toHaveLength(2);
  expect(socket.isConnected).toBe(true);
});

test('frames reach the handlers of their type, whatever the others do', () => {
  const socket = new PredictionsWebSocket({ url: 'ws://test' });
  const handler = jest.fn();
  socket
    .on('TRADE', () => {
      throw new Error('Faulty');
    })
    .on('TRADE', handler);
  socket.connect();
  latest().open();
  // Only the last frame has a string `type` at its top level and so reaches the handlers.
  for (const data of ['pong', 'Pong', '[{"type":"TRADE"}]', '{"a":1}', '{"type":"TRADE","size":2}']) {
    latest().onmessage?.({ data });
  }
  expect(handler.mock.calls).toEqual([[{ type: 'TRADE', size: 2 }]]);
  socket.off('TRADE', handler);
  latest().onmessage?.({ data: '{"type":"TRADE"}' });
  expect(handler).toHaveBeenCalledTimes(1);
});
