import { SigningError } from '../errors';
import { TSSSession } from './TSSSession';
import { WSClient } from './WSClient';

/** A socket whose other end is the test. */
class TestSocket {
  static opened: TestSocket[] = [];
  sent: unknown[] = [];
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  onerror?: () => void;
  onclose?: (event: { code: number; reason: string }) => void;
  readonly url: string;
  constructor(url: string) {
    this.url = url;
    TestSocket.opened.push(this);
  }
  send(text: string) {
    this.sent.push(JSON.parse(text));
  }
  close() {
    this.onclose?.({ code: 1000, reason: '' });
  }
  refuse() {
    this.onerror?.();
    this.onclose?.({ code: 1006, reason: '' });
  }
  answer(message: object) {
    this.onmessage?.({ data: JSON.stringify(message) });
  }
}

const socket = (at = 0) => TestSocket.opened[at] as TestSocket;
const realWebSocket = globalThis.WebSocket;
beforeEach(() => {
  jest.useFakeTimers();
  TestSocket.opened = [];
  globalThis.WebSocket = TestSocket as unknown as typeof WebSocket;
});
afterEach(() => {
  jest.useRealTimers();
  globalThis.WebSocket = realWebSocket;
});

test('what is sent too early goes out in order, and a closed socket is opened again', async () => {
  const client = new WSClient({ url: 'wss://mpc', authToken: 'a+b/c=' });
  client.send({ n: 1 });
  client.send({ n: 2 });
  const connecting = client.connect();
  expect(socket().url).toBe('wss://mpc?token=a%2Bb%2Fc%3D');
  socket().onopen?.();
  await connecting;
  expect(socket().sent).toEqual([{ n: 1 }, { n: 2 }]);
  socket().close();
  client.send({ n: 3 });
  await jest.advanceTimersByTimeAsync(1000);
  socket(1).onopen?.();
  expect(socket(1).sent).toEqual([{ n: 3 }]);
});

test('a service that refuses is asked five more times, ever more slowly, and never after closing', async () => {
  const client = new WSClient({ url: 'wss://mpc', authToken: '' });
  client.connect().catch(() => undefined);
  for (let attempt = 1; attempt <= 5; attempt += 1) {
    socket(attempt - 1).refuse();
    await jest.advanceTimersByTimeAsync(attempt * 1000 - 1);
    expect(TestSocket.opened).toHaveLength(attempt);
    await jest.advanceTimersByTimeAsync(1);
    expect(TestSocket.opened).toHaveLength(attempt + 1);
  }
  socket(5).refuse();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(TestSocket.opened).toHaveLength(6);

  const closed = new WSClient({ url: 'wss://mpc', authToken: '' });
  closed.connect().catch(() => undefined);
  socket(6).refuse();
  closed.close();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(TestSocket.opened).toHaveLength(7);
});

test('one key generation and one signature run side by side; an error ends both', async () => {
  const progress: string[][] = [];
  const session = new TSSSession({
    wsUrl: 'wss://mpc',
    authToken: '',
    onProgress: (...words) => progress.push(words),
  });
  void session.connect();
  socket().onopen?.();
  const key = session.keygen('ed25519');
  const signature = session.sign('w1', 'aGFzaA==');
  await expect(session.sign('w1', 'b3RoZXI=')).rejects.toThrow('Signing already in progress');
  expect(socket().sent).toEqual([
    { type: 'keygen_start', curve: 'ed25519' },
    { type: 'sign_start', walletId: 'w1', messageHash: 'aGFzaA==' },
  ]);
  socket().answer({ type: 'sign_progress', sessionId: 's', progress: 2 });
  socket().answer({ type: 'keygen_progress' });
  expect(progress).toEqual([
    ['s', '2'],
    ['', ''],
  ]);
  socket().answer({ type: 'keygen_complete', walletId: 'w2', address: 'a', publicKey: 'p' });
  expect(await key).toEqual({ walletId: 'w2', address: 'a', publicKey: 'p' });
  const other = session.keygen('secp256k1');
  socket().answer({ type: 'error', error: 'Too busy' });
  await expect(signature).rejects.toThrow(new SigningError('Too busy'));
  await expect(other).rejects.toThrow('Too busy');
});

test('a late signature is never taken for the next one', async () => {
  const session = new TSSSession({ wsUrl: 'wss://mpc', authToken: '' });
  void session.connect();
  socket().onopen?.();
  const late = expect(session.sign('w', 'Zmlyc3Q=')).rejects.toThrow('Signing timeout');
  await jest.advanceTimersByTimeAsync(60_000);
  await late;
  const next = session.sign('w', 'c2Vjb25k');
  socket(1).onopen?.();
  socket().answer({ type: 'sign_complete', signature: 'of the first' });
  socket(1).answer({ type: 'sign_complete', signature: 'of the second' });
  expect(await next).toBe('of the second');
});
