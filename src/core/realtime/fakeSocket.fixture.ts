/** For tests: sockets whose other side is the test, and a clock that it moves. */

export class FakeSocket {
  static readonly OPEN = 1;
  static all: FakeSocket[] = [];
  readyState = 0;
  /** What the app sent: bare texts, or the messages. */
  sent: (string | Record<string, unknown>)[] = [];
  /** A dead link: `close` is asked for, and its event comes only with `drop`. */
  isDead = false;
  onopen?: () => void;
  onmessage?: (event: { data: unknown }) => void;
  onclose?: () => void;

  constructor(readonly url: string) {
    FakeSocket.all.push(this);
  }
  send(text: string) {
    this.sent.push(text.startsWith('{') ? (JSON.parse(text) as Record<string, unknown>) : text);
  }
  close() {
    if (this.isDead) this.readyState = 2;
    else this.drop();
  }

  open() {
    this.readyState = 1;
    this.onopen?.();
  }
  receive(frame: unknown) {
    const isMessage = typeof frame === 'object' && frame !== null;
    this.onmessage?.({ data: isMessage ? JSON.stringify(frame) : frame });
  }
  /** The other side, or the network, ends it. */
  drop() {
    if (this.readyState === 3) return;
    this.readyState = 3;
    this.onclose?.();
  }
  /** The messages of one type, in order. */
  messages(type: string): Record<string, unknown>[] {
    return this.sent.filter((message) => typeof message === 'object').filter((one) => one.type === type);
  }
}

export const latestSocket = (): FakeSocket => {
  const socket = FakeSocket.all.at(-1);
  if (!socket) throw new Error('No socket was opened');
  return socket;
};

/** Opens the latest socket and lets the connect listeners run. */
export function connectLatest(): FakeSocket {
  const socket = latestSocket();
  socket.open();
  jest.advanceTimersByTime(500);
  return socket;
}

/** Call at the top of a test file. */
export function withFakeSockets(): void {
  const realSocket = globalThis.WebSocket;
  beforeEach(() => {
    jest.useFakeTimers();
    FakeSocket.all = [];
    globalThis.WebSocket = FakeSocket as unknown as typeof WebSocket;
  });
  afterEach(() => {
    // What a module still waits for must not be lost with this clock.
    jest.advanceTimersByTime(61_000);
    jest.useRealTimers();
    globalThis.WebSocket = realSocket;
  });
}
