/*
 * Runs the assistant client against a fake socket, a fake session request and Jest's fake clock,
 * so that cuts, silence and long waits play out without a network. `setUp` joins these: it
 * collects the events and statuses that the client tells, and its `open` walks a connection from
 * session to open socket. A test then speaks as the assistant through `says`, ends the link with
 * `cut` or lets it die with `isDead`, and moves the clock by hand. The sockets gather in one
 * shared list, emptied before each test, whose length shows how often the client has dialled.
 */
import type { AssistantConnectionStatus, AssistantServerEvent } from './assistantProtocol';
import { marketArtifact } from './assistantRecords.fixture';
import {
  type AssistantSocket,
  PredictionAssistantClient,
  type PredictionAssistantClientOptions,
} from './PredictionAssistantClient';

/** A socket whose other side is the test. */
class FakeSocket {
  /**
   * Uses the numbers of the real WebSocket: 0 while opening, 1 once open, 3 when closed.
   */
  readyState = 0;
  sent: { type: string; [field: string]: unknown }[] = [];
  /** A dead link: it takes whatever is sent, and its end is not heard of. */
  isDead = false;
  closedWith: unknown[] | undefined;
  onopen?: () => void;
  onmessage?: (event: { data: unknown }) => void;
  onerror?: () => void;
  onclose?: () => void;
  constructor(
    readonly url: string,
    readonly protocols: string[],
  ) {}
  send(text: string) {
    const frame = JSON.parse(text);
    this.sent.push(frame);
    // The pong arrives inside the very `send` that carried the ping, so a live fake is never
    // silent, whatever the clock does.
    if (frame.type === 'ping' && !this.isDead) this.onmessage?.({ data: 'pong' });
  }
  open() {
    this.readyState = 1;
    this.onopen?.();
  }
  close(...reason: unknown[]) {
    this.closedWith = reason;
    // Android says nothing of a socket that was still opening.
    if (this.readyState === 1 && !this.isDead) this.cut();
  }
  cut() {
    this.readyState = 3;
    this.onclose?.();
  }
  /**
   * `fields` is spread last, so a test can also overwrite the envelope, for instance with a
   * foreign `conversationId` or an `eventId` that is no text.
   */
  says(sequence: number, type: string, fields: object = {}) {
    const common = { protocolVersion: 1, conversationId: 'rain', eventId: `e${sequence}`, createdAt: 'now' };
    this.onmessage?.({ data: JSON.stringify({ ...common, sequence, type, ...fields }) });
  }
  get types() {
    return this.sent.map(({ type }) => type);
  }
}

const session = {
  protocolVersion: 1,
  ticket: 'secret-ticket',
  websocketUrl: 'wss://assistant.test/c',
  limits: { maxPromptCharacters: 5, maxContextItems: 1, maxHistoryMessages: 1 },
  capabilities: {},
};

let sockets: FakeSocket[];
const latest = () => sockets.at(-1) as FakeSocket;
/**
 * Moves the clock by nothing, yet lets pending promises run, which brings a connection through its
 * token and session up to the new socket.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);
const answer = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });

function setUp(options: Partial<PredictionAssistantClientOptions> = {}) {
  // Each call builds its own `Response`, because a body can be read only once and reconnecting
  // asks for a session again.
  const request = jest.fn<Promise<Response>, Parameters<typeof fetch>>(async () => answer(session));
  const client = new PredictionAssistantClient({
    baseUrl: 'https://backend.test/',
    token: 'first',
    fetch: request,
    webSocketFactory: (url, protocols) => {
      sockets.push(new FakeSocket(url, protocols));
      return latest() as unknown as AssistantSocket;
    },
    ...options,
  });
  const events: AssistantServerEvent[] = [];
  const statuses: AssistantConnectionStatus[] = [];
  // Registered before the collecting listener, so every event that a test counts has first passed
  // one that throws.
  client.onEvent(() => {
    throw new Error('Faulty');
  });
  client.onEvent((event) => events.push(event));
  client.onStatus((status) => statuses.push(status));
  const open = async (conversationId = 'rain') => {
    // Not awaited here: `connect` settles only after the socket opens, and that happens two lines
    // below. Awaiting it at once would hang the test.
    const connecting = client.connect(conversationId);
    await settle();
    latest().open();
    await connecting;
  };
  return { client, request, events, statuses, open };
}

const tokenOf = (sent?: RequestInit) => new Headers(sent?.headers).get('Authorization');
const turn = { clientTurnId: 't', text: 'Why?' };

beforeEach(() => {
  jest.useFakeTimers();
  sockets = [];
});
afterEach(() => jest.useRealTimers());

test('a question goes out once the socket is open, under a ticket that only the socket sees', async () => {
  const { client, request, statuses, open } = setUp();
  // Nothing has been asked for yet, so the missing conversation is reported before any limit or
  // socket is looked at.
  expect(() => client.sendTurn(turn)).toThrow('No active conversation');
  await open();
  const [address, sent] = request.mock.calls[0] ?? [];
  expect(address).toBe('https://backend.test/api/v1/predictions/assistant/session');
  expect(sent).toMatchObject({ method: 'POST', body: '{"protocolVersion":1,"conversationId":"rain"}' });
  expect(tokenOf(sent)).toBe('Bearer first');
  expect(latest().url).toBe('wss://assistant.test/c');
  expect(latest().protocols).toEqual(['nuvra-assistant-v1', 'nuvra-ticket.secret-ticket']);
  expect(statuses).toEqual(['idle', 'connecting', 'connected']);

  client.sendTurn({ ...turn, text: '12345' });
  client.cancelTurn();
  client.syncCheckpoint({ a: 1 });
  // One ping period by default, so exactly one ping joins the three frames before it. `toEqual`
  // overlooks nothing here: the absent `turnId` and `checkpoint` were already left out by
  // `JSON.stringify`.
  await jest.advanceTimersByTimeAsync(15_000);
  const common = { protocolVersion: 1, conversationId: 'rain' };
  expect(latest().sent).toEqual([
    { type: 'turn.create', ...common, clientTurnId: 't', text: '12345', context: [], history: [] },
    { type: 'turn.cancel', ...common },
    { type: 'context.sync', ...common, checkpoint: { a: 1 } },
    { type: 'ping', ...common, sentAt: expect.stringMatching(/^\d{4}-.*Z$/) },
  ]);

  const item = { kind: 'sports_game', gameId: '1', label: 'A game' } as const;
  const said = { role: 'user', text: 'Hi', private: false } as const;
  // Each case goes one past its limit: 6 characters where 5 may go, 2 items or messages where 1
  // may. The text of exactly 5 characters above went through.
  for (const [changes, error] of [
    [{ text: '123456' }, 'Prompt exceeds 5 characters'],
    [{ context: [item, item] }, 'Context exceeds 1 items'],
    [{ history: [said, said] }, 'History exceeds 1 messages'],
  ] as const) {
    expect(() => client.sendTurn({ ...turn, ...changes })).toThrow(error);
  }
  // Still the four frames from before, so a question over the limit is stopped ahead of the
  // socket.
  expect(latest().sent).toHaveLength(4);

  client.disconnect();
  expect(latest().closedWith).toEqual([1000, 'client disconnect']);
  // Far longer than any wait before reconnecting, which shows that a wanted end starts no new
  // attempt.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(statuses.at(-1)).toBe('disconnected');
  expect(sockets).toHaveLength(1);
});

test('an answer that is cut in the middle arrives whole, with nothing doubled', async () => {
  const { events, statuses, open, client } = setUp();
  await open();
  latest().says(1, 'session.ready');
  latest().says(2, 'turn.accepted', { clientTurnId: 't', turnId: 'T' });
  latest().says(3, 'response.delta', { delta: 'It ' });
  latest().cut();
  expect(statuses.at(-1)).toBe('reconnecting');
  await jest.advanceTimersByTimeAsync(1000);
  latest().open();
  expect(latest().sent).toEqual([
    { type: 'stream.resume', protocolVersion: 1, conversationId: 'rain', afterSequence: 3 },
  ]);
  // The first mark of the replay has the newest number, and must not shut out what is repeated after it.
  latest().says(6, 'session.ready', { eventId: 'replay' });
  latest().says(3, 'response.delta', { delta: 'It ' });
  latest().says(4, 'response.delta', { delta: 'will ' });
  latest().says(5, 'response.delta', { delta: 'rain.' });
  latest().says(6, 'session.ready', { eventId: 'replay' });
  // Numbers 7 and 8 never come. A gap is accepted, while the second 9 is dropped as a repetition.
  latest().says(9, 'turn.completed', { turnId: 'T' });
  latest().says(9, 'turn.completed', { turnId: 'T' });
  expect(events.map((event) => event.sequence)).toEqual([1, 2, 3, 4, 5, 6, 9]);

  // Asking for the same conversation again goes on, too; another one begins anew.
  await open();
  // The last number taken, 9, outlives the change of socket within one conversation, so the new
  // socket begins by resuming. For "snow" the count is back at 0, and nothing is sent.
  expect(latest().types).toEqual(['stream.resume']);
  await open('snow');
  expect(latest().sent).toEqual([]);
  expect(client.resumeAfterSequence).toBe(0);
  // The first socket was cut, the next two were closed by the following `connect`, and only the
  // one for "snow" is open.
  expect(sockets.map(({ readyState }) => readyState)).toEqual([3, 3, 3, 1]);
});

test('a connection that answers no ping is replaced, and the conversation goes on', async () => {
  const { statuses, open } = setUp();
  await open();
  latest().says(1, 'session.ready');
  // Eight ping periods, each answered, must not cost the connection.
  await jest.advanceTimersByTimeAsync(120_000);
  expect(sockets).toHaveLength(1);
  const dead = latest();
  dead.isDead = true;
  await jest.advanceTimersByTimeAsync(45_000);
  expect(dead.closedWith).toEqual([1000, 'connection timeout']);
  expect(statuses.at(-1)).toBe('reconnecting');
  await jest.advanceTimersByTimeAsync(1000);
  latest().open();
  expect(latest().types).toEqual(['stream.resume']);
  // The end of the old link is heard only now. Its handler finds another socket in its place and
  // leaves the status alone.
  dead.cut();
  expect(statuses.at(-1)).toBe('connected');
});

test('what is malformed or foreign is dropped, and a refused event still counts', async () => {
  const { client, events, open } = setUp();
  await open();
  const socket = latest();
  // None of these yields a valid envelope: bare words, broken JSON, JSON of the wrong shape, and
  // data that is no text at all.
  for (const data of ['pong', 'PONG', '{', 'null', '[]', new ArrayBuffer(2)]) socket.onmessage?.({ data });
  socket.says(1, 'session.ready', { conversationId: 'snow' });
  socket.says(1, 'session.ready', { protocolVersion: 2 });
  socket.says(1, 'session.ready', { eventId: 1 });
  socket.says(1.5, 'session.ready');
  expect(client.resumeAfterSequence).toBe(0);
  // The envelope is sound but the artifact is not. Its number is taken all the same, and so is
  // that of the unknown type after it, which moves the count to 5.
  socket.says(4, 'artifact.upserted', { artifact: marketArtifact({ status: '' }) });
  socket.says(5, 'advice.given');
  expect(client.resumeAfterSequence).toBe(5);
  // This artifact is sound, but 4 lies behind the 5 already taken, so it comes too late. Number 6
  // is the first to be delivered.
  socket.says(4, 'artifact.upserted', { artifact: marketArtifact() });
  expect(events).toEqual([]);
  socket.says(6, 'artifact.upserted', { artifact: marketArtifact() });
  expect(events).toHaveLength(1);
});

test('reconnecting waits longer each time, then gives up without an error', async () => {
  const { statuses, open } = setUp();
  await open();
  latest().cut();
  // The wait doubles from 1000, and the fifth would be 16,000 but is held at 15,000. Checking one
  // millisecond early pins each wait exactly.
  for (const wait of [1000, 2000, 4000, 8000, 15_000]) {
    const { length } = sockets;
    await jest.advanceTimersByTimeAsync(wait - 1);
    expect(sockets).toHaveLength(length);
    await jest.advanceTimersByTimeAsync(1);
    expect(sockets).toHaveLength(length + 1);
    expect(statuses.at(-1)).toBe('reconnecting');
    // Cut before it ever opened, so the count of attempts is not set back and the next wait is
    // longer.
    latest().cut();
    await settle();
  }
  expect(statuses.at(-1)).toBe('failed');
});

test('asking again during a reconnection leaves one socket, and the older attempt changes nothing', async () => {
  const answers: ((response: Response) => void)[] = [];
  const { client, request, statuses, open } = setUp();
  await open();
  latest().cut();
  // From here a session request hangs until the test answers it, which lets the answers come in
  // the wrong order.
  request.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  await jest.advanceTimersByTimeAsync(1000);
  const connecting = client.connect('rain');
  await settle();
  expect(answers).toHaveLength(2);
  answers[1]?.(answer(session));
  await settle();
  latest().open();
  await connecting;
  // The older attempt gets its session last. It has been overtaken, so it makes no third socket.
  answers[0]?.(answer(session));
  await jest.advanceTimersByTimeAsync(10_000);
  expect(sockets).toHaveLength(2);
  expect(client.connected).toBe(true);
  client.sendTurn(turn);
  expect(statuses.at(-1)).toBe('connected');
});

test('leaving while it connects is final, even for a socket that opens afterwards', async () => {
  const { client, statuses } = setUp();
  const waitingForSocket = client.connect('rain');
  await settle();
  client.disconnect();
  // The fake, like Android, kept quiet when closed while opening. Only this late opening gives the
  // client the chance to close it for good.
  latest().open();
  await waitingForSocket;
  expect(latest().readyState).toBe(3);

  // Here the leaving falls into the wait for the token, before any session is asked for. Hence
  // there is no second socket and no second "connecting".
  const waitingForToken = client.connect('rain');
  client.disconnect();
  await waitingForToken;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(sockets).toHaveLength(1);
  expect(statuses).toEqual(['idle', 'connecting', 'disconnected']);
});

test('a refused token is replaced once', async () => {
  const onTokenRefresh = jest.fn(async () => 'second');
  const { client, request, open } = setUp({ onTokenRefresh });
  request.mockResolvedValueOnce(answer({}, 401));
  await open();
  expect(onTokenRefresh.mock.calls).toEqual([['first']]);
  expect(tokenOf(request.mock.calls[1]?.[1])).toBe('Bearer second');
  // Now the renewed token is refused as well. The second call of `onTokenRefresh` belongs to this
  // `connect`, which then fails instead of trying on.
  request.mockImplementation(async () => answer({ code: 'EXPIRED', message: 'Sign in again' }, 401));
  await expect(client.connect('rain')).rejects.toMatchObject({ status: 401, code: 'EXPIRED' });
  expect(onTokenRefresh).toHaveBeenCalledTimes(2);
  expect(client.status).toBe('failed');
});

const refusedTicket = () => {
  throw new SyntaxError("The subprotocol 'nuvra-ticket.secret-ticket' is invalid.");
};
/**
 * Answers nothing and ends only when its signal is aborted, so the time limit of the request is
 * what must end it.
 */
const never: typeof fetch = (_, init) =>
  new Promise((_resolve, reject) => {
    init?.signal?.addEventListener('abort', () => reject(init.signal?.reason));
  });

test.each<[string, Partial<PredictionAssistantClientOptions>, string, AssistantConnectionStatus]>([
  ['nobody is signed in', { getAccessToken: async () => null }, 'Authentication is required', 'idle'],
  [
    'the session is of another version',
    { fetch: async () => answer({ ...session, protocolVersion: 2 }) },
    'Assistant session returned an unsupported protocol',
    'failed',
  ],
  [
    'the session is no JSON',
    { fetch: async () => new Response('secret-ticket') },
    'Assistant session returned an unsupported protocol',
    'failed',
  ],
  ['no session comes', { fetch: never }, 'Assistant session request timed out', 'failed'],
  ['no socket opens', {}, 'Assistant WebSocket connection timed out', 'failed'],
  [
    'the ticket is refused',
    { webSocketFactory: refusedTicket },
    'Assistant WebSocket connection failed',
    'failed',
  ],
])('connecting fails when %s', async (_, options, message, status) => {
  const { client } = setUp(options);
  // The failure is caught before the clock moves, since a rejection during the advance would
  // otherwise count as unhandled.
  const failure = client.connect('rain').catch((error: unknown) => error);
  await jest.advanceTimersByTimeAsync(10_000);
  expect(await failure).toMatchObject({ message });
  expect(client.status).toBe(status);
  await jest.advanceTimersByTimeAsync(60_000);
  // Every socket that was made has been closed by the client. Where the failure came before the
  // dialling, the list is simply empty.
  expect(sockets.filter(({ closedWith }) => !closedWith)).toEqual([]);
});
