/*
 * Checks what `PredictionsTransport` sends and how it reports each kind of failure, without a
 * network. A replaced `fetch` records every request in `sent` and takes its answer from the queue
 * `answers`, while `who` is the person signed in at that moment. Tests fill the queue in the order
 * of the requests they expect, make the call, and then look at the result, or at what `failureOf`
 * caught, and at the number of requests. All three variables are set anew before each test, and
 * the real `fetch` is put back after it.
 */
import { provideSessionIdentity } from '@/core/session/owner';
import { parseError, parsePredictionsApiError } from './errors';
import { type PredictionsClientOptions, PredictionsTransport } from './PredictionsTransport';

/**
 * A response is returned and an error is thrown, as `fetch` does for a lost connection. A function
 * gets the request's `init`, so it can wait for the signal or change who is signed in before it
 * answers.
 */
type Answer = Response | Error | ((init: RequestInit) => Promise<Response>);

const realFetch = globalThis.fetch;
let sent: { url: string; init: RequestInit; headers: Headers }[];
let answers: Answer[];
let who: string | null;

beforeEach(() => {
  sent = [];
  answers = [];
  who = 'ada';
  // `who` is read each time the identity is asked for, so assigning to it in the middle of a call
  // acts as another person signing in.
  provideSessionIdentity(() => ({ subject: who, generation: 0 }));
  globalThis.fetch = async (input, init = {}) => {
    // Noted before an answer is chosen, so lost and silent requests count in `sent` too.
    sent.push({ url: String(input), init, headers: new Headers(init.headers) });
    // With an empty queue the answer is 200 with `{}`, so a test that only looks at what was sent
    // need not queue anything.
    const answer = answers.shift() ?? json({});
    if (answer instanceof Error) throw answer;
    if (typeof answer === 'function') return answer(init);
    // A ready answer is still withheld when the signal has already ended, as the real `fetch`
    // would do.
    init.signal?.throwIfAborted();
    return answer;
  };
});
afterEach(() => {
  globalThis.fetch = realFetch;
  jest.useRealTimers();
});

const json = (body: unknown, status = 200, statusText = '') =>
  new Response(JSON.stringify(body), { status, statusText });
const refused = () => json({ error: { code: 'EXPIRED', message: 'Token expired' } }, 401, 'Unauthorized');

/** Never answers, but gives up like a real request. */
const silence = (init: RequestInit) =>
  new Promise<Response>((_, reject) => {
    const giveUp = () => reject(new DOMException('Aborted', 'AbortError'));
    // A listener added after the abort is never called. Without this check a request begun with an
    // aborted signal would hang until the test itself timed out.
    if (init.signal?.aborted) giveUp();
    init.signal?.addEventListener('abort', giveUp);
  });

const connect = (options: Partial<PredictionsClientOptions> = {}) =>
  new PredictionsTransport({
    baseUrl: 'https://api.test',
    timeout: 1000,
    getAccessToken: async () => 'first',
    onTokenRefresh: async () => 'second',
    ...options,
  });

/**
 * Gives back whatever the call threw, be it an error or a plain record. The last throw stands
 * outside the `try`; inside it, its own `catch` would take it for the failure looked for.
 */
const failureOf = async (work: Promise<unknown>): Promise<Record<string, unknown>> => {
  try {
    await work;
  } catch (failure) {
    return failure as Record<string, unknown>;
  }
  throw new Error('It did not fail');
};

test('version 1 carries the token, the key and the query; without a token it asks for cookies', async () => {
  await connect().request('POST', '/orders', {
    query: { limit: 0, live: false, cursor: undefined },
    body: {},
    headers: { 'X-Extra': '1' },
    idempotencyKey: 'key',
  });
  // 0 and false are real values and stay in the query; only undefined is left out. A check for
  // truth would lose the first two.
  expect(sent[0]?.url).toBe('https://api.test/api/v1/orders?limit=0&live=false');
  expect(sent[0]?.init).toMatchObject({ method: 'POST', body: '{}' });
  expect(Object.fromEntries(sent[0]?.headers ?? [])).toMatchObject({
    authorization: 'Bearer first',
    'x-idempotency-key': 'key',
    'x-extra': '1',
  });
  // The transport passes `credentials: 'include'` with every version 1 call, yet with a token
  // nothing of it reaches `fetch`. Only the request without a token, below, keeps it.
  expect(sent[0]?.init.credentials).toBeUndefined();

  await connect({ getAccessToken: async () => null }).request('GET', '/orders');
  expect(sent[1]?.headers.has('authorization')).toBe(false);
  expect(sent[1]?.init.credentials).toBe('include');
});

describe('after a refused token', () => {
  test('the request goes out once more with a new one, and never a third time', async () => {
    const onTokenRefresh = jest.fn(async () => 'second');
    answers = [refused(), json({ fine: true })];
    expect(await connect({ onTokenRefresh }).request('GET', '/a')).toEqual({ fine: true });
    expect(onTokenRefresh).toHaveBeenCalledWith('first');
    expect(sent.map(({ headers }) => headers.get('authorization'))).toEqual([
      'Bearer first',
      'Bearer second',
    ]);

    answers = [refused(), json({ error: 'Still no' }, 401)];
    expect(await failureOf(connect({ onTokenRefresh }).request('GET', '/a'))).toEqual({
      error: { code: 'UNKNOWN', message: 'Still no' },
    });
    // One mock serves both calls: one renewal for the first and one for the second make 2. A
    // renewal after the second refusal would make it 3.
    expect(onTokenRefresh).toHaveBeenCalledTimes(2);
  });

  test('writes that must not be sent twice fail at once', async () => {
    answers = [refused()];
    const call = connect().request('POST', '/a', { refreshOnUnauthorized: false, structuredErrors: true });
    expect(await failureOf(call)).toMatchObject({ status: 401, code: 'EXPIRED', responseObserved: true });
    expect(sent).toHaveLength(1);
  });

  test.each(['before', 'during'])(
    'nothing is repeated as somebody who signed in %s the renewal',
    async (when) => {
      answers = [
        async () => {
          // The person changes while the refused answer is under way, so the renewal must not even
          // be asked for.
          if (when === 'before') who = 'grace';
          return refused();
        },
      ];
      const onTokenRefresh = jest.fn(async () => {
        // Here the person changes while the renewal runs. A new token is then in hand, but it
        // belongs to somebody else and must not carry this request.
        who = 'grace';
        return 'token of grace';
      });
      const failure = await failureOf(connect({ onTokenRefresh }).request('POST', '/a', { body: { a: 1 } }));
      expect(failure).toMatchObject({ status: 401, error: { code: 'EXPIRED' } });
      expect(sent).toHaveLength(1);
      expect(onTokenRefresh).toHaveBeenCalledTimes(when === 'before' ? 0 : 1);
    },
  );
});

test('a request that one person began never leaves with the token of the next', async () => {
  // The person changes while the token is awaited, so the token that arrives is not that of the
  // person who began the call.
  const getAccessToken = async () => {
    who = 'grace';
    return 'token of grace';
  };
  for (const send of [
    (api: PredictionsTransport) => api.request('POST', '/a', { structuredErrors: true }),
    (api: PredictionsTransport) => api.request('POST', '/a'),
    (api: PredictionsTransport) => api.requestV2('POST', '/a'),
    (api: PredictionsTransport) => api.requestBinary('GET', '/a'),
  ]) {
    // The round before left `who` as the other person, so it is set back for each way of sending.
    who = 'ada';
    expect(await failureOf(send(connect({ getAccessToken })))).toMatchObject({
      code: 'REQUEST_ABORTED',
      status: 0,
      responseObserved: false,
    });
  }
  expect(sent).toHaveLength(0);
});

test('plain failures are plain records that still carry what HTTP knew', async () => {
  answers = [json({ message: 'No', details: null }, 422, 'Unprocessable')];
  const failure = await failureOf(connect().request('GET', '/a'));
  expect(failure).not.toBeInstanceOf(Error);
  // `toEqual` compares enumerable properties only. It passes because the HTTP facts are kept out
  // of them, which is why the status is read by itself below.
  expect(failure).toEqual({ error: { code: 'UNKNOWN', message: 'No', details: null } });
  expect(failure.status).toBe(422);
  expect(failure.responseObserved).toBe(true);

  const lost = new TypeError('Failed to fetch');
  answers = [lost];
  // The very same error object comes back, with the facts added to it, so its type and stack are
  // kept.
  expect(await failureOf(connect().request('GET', '/a'))).toBe(lost);
  expect(lost).toMatchObject({ status: 0, code: 'NETWORK_UNAVAILABLE', responseObserved: false });
});

test.each<[string, Answer, object]>([
  [
    'lost',
    new TypeError('Failed to fetch'),
    { status: 0, code: 'NETWORK_UNAVAILABLE', responseObserved: false },
  ],
  ['unreadable', new Response('<html>'), { status: 502, code: 'INVALID_RESPONSE', responseObserved: true }],
  ['timed out', silence, { status: 0, code: 'REQUEST_ABORTED', responseObserved: false }],
])('a structured call whose answer is %s says that the outcome is open', async (_, answer, expected) => {
  answers = [answer];
  // The 20 ms matter only to the silent answer; the other two arrive at once.
  const call = connect({ timeout: 20 }).request('POST', '/a', { structuredErrors: true });
  expect(await failureOf(call)).toMatchObject({
    ...expected,
    retryable: false,
    message: 'Purchase response unavailable. Check the saved purchase status.',
  });
});

test('waiting for a token takes nothing from the time that an answer has', async () => {
  const getAccessToken = async () => {
    await new Promise((resolve) => setTimeout(resolve, 60));
    return 'late';
  };
  // The token takes 60 ms, twice the limit of 30 ms. The call succeeds because the limit starts
  // only once the token is there.
  expect(await connect({ timeout: 30, getAccessToken }).request('POST', '/orders')).toEqual({});
  expect(sent[0]?.headers.get('authorization')).toBe('Bearer late');
});

test('a change is accepted without a word, but nothing is read or bought without one', async () => {
  const empty = () => new Response(null, { status: 204 });
  // The same empty answer three times. Only the plain write may take it for success; the read and
  // the structured call need JSON and find none.
  answers = [empty(), empty(), empty()];
  expect(await connect().request('POST', '/a')).toBeUndefined();
  const invalid = { status: 502, code: 'INVALID_RESPONSE' };
  expect(await failureOf(connect().request('GET', '/a'))).toMatchObject(invalid);
  const purchase = connect().request('POST', '/a', { structuredErrors: true });
  expect(await failureOf(purchase)).toMatchObject(invalid);
});

test('time limits: one for each call, none for 0, and the caller may always cancel', async () => {
  answers = [silence];
  // The 10 ms of the call replace the 5000 ms of the client, and the message names the limit that
  // applied.
  expect(await failureOf(connect({ timeout: 5000 }).request('GET', '/a', { timeoutMs: 10 }))).toEqual({
    error: { code: 'TIMEOUT', message: 'Request timeout after 10ms' },
  });
  const caller = new AbortController();
  answers = [silence];
  const call = connect({ timeout: 0 }).request('GET', '/a', { signal: caller.signal });
  setTimeout(() => caller.abort(), 5);
  expect(await failureOf(call)).toMatchObject({ error: { code: 'TIMEOUT' } });
  // With a limit of 0 no controller is put in between, so `fetch` gets the caller's own signal and
  // not one derived from it.
  expect(sent[1]?.init.signal).toBe(caller.signal);
});

describe('version 2', () => {
  test('sends its contract and hands back the data, null included', async () => {
    answers = [json({ data: null })];
    const options = { body: null, idempotencyKey: 'key', contractVersion: 'contract-1' };
    // In version 2 null counts as a value both ways: it is sent as the text `null`, and a `data`
    // of null is handed back instead of being taken for a missing one.
    expect(await connect().requestV2('POST', '/a', options)).toBeNull();
    expect(sent[0]).toMatchObject({ url: 'https://api.test/api/v2/a', init: { body: 'null' } });
    expect(Object.fromEntries(sent[0]?.headers ?? [])).toMatchObject({
      'idempotency-key': 'key',
      'x-nuvra-contract-version': 'contract-1',
    });
  });

  // Shared by the answers that did arrive but break the contract, hence `responseObserved: true`.
  const invalid = { status: 502, code: 'INVALID_RESPONSE', responseObserved: true };
  test.each<[string, Answer, object]>([
    [
      'another success',
      json({ data: 1 }),
      { ...invalid, message: 'The V2 prediction response status is invalid.' },
    ],
    ['no data', json({}, 201), { ...invalid, message: 'The V2 prediction response is invalid.' }],
    ['a list', json([], 201), invalid],
    ['no JSON', new Response('x', { status: 201 }), invalid],
    ['a refused token', refused(), { status: 401, code: 'EXPIRED' }],
    ['a lost connection', new TypeError('x'), { status: 0, code: 'NETWORK_UNAVAILABLE', retryable: true }],
    [
      'silence',
      silence,
      { status: 408, code: 'TIMEOUT', retryable: true, message: 'Request timeout after 30ms' },
    ],
  ])('%s fails the call after one request', async (_, answer, expected) => {
    answers = [answer];
    // Since 201 is expected, even a well-formed `{data: 1}` with status 200 is refused.
    const call = connect({ timeout: 30 }).requestV2('POST', '/a', { expectedStatus: 201 });
    expect(await failureOf(call)).toMatchObject(expected);
    expect(sent).toHaveLength(1);
  });

  test('a caller who gave up and a missing token are told apart', async () => {
    const caller = new AbortController();
    caller.abort();
    answers = [silence];
    expect(await failureOf(connect().requestV2('GET', '/a', { signal: caller.signal }))).toMatchObject({
      code: 'REQUEST_ABORTED',
      message: 'The V2 prediction request was aborted.',
    });
    const anonymous = connect({ getAccessToken: async () => null });
    expect(await failureOf(anonymous.requestV2('GET', '/a'))).toMatchObject({
      code: 'INVALID_ACCESS_TOKEN',
      responseObserved: false,
    });
    // Only the call with the aborted signal reached `fetch`; a missing token fails the other one
    // before anything is sent.
    expect(sent).toHaveLength(1);
  });
});

test('downloads come with their type and name', async () => {
  const headers = { 'Content-Type': 'text/csv', 'Content-Disposition': 'attachment; filename="trades.csv"' };
  answers = [new Response('a,b', { headers }), new Response('', { status: 404, statusText: 'Not Found' })];
  const { data, ...rest } = await connect().requestBinary('GET', '/export');
  expect(new TextDecoder().decode(data)).toBe('a,b');
  expect(rest).toEqual({ contentType: 'text/csv', filename: 'trades.csv' });
  expect(await failureOf(connect().requestBinary('GET', '/export'))).toMatchObject({ status: 404 });
});

test('error bodies of every shape are read', async () => {
  const plain = async (body: unknown) => (await parseError(json(body, 400, 'Bad Request'))).error;
  expect(await plain([1])).toEqual({ code: 'UNKNOWN', message: 'Bad Request' });
  expect(await plain({ error: 'Text' })).toEqual({ code: 'UNKNOWN', message: 'Text' });
  // Here empty texts are kept as the server gave them. The structured reader below treats an empty
  // code as missing and takes the outer one.
  expect(await plain({ error: { code: '', message: '' } })).toEqual({ code: '', message: '' });

  const structured = (body: unknown, status = 503) => parsePredictionsApiError(json(body, status));
  // `JSON.stringify(undefined)` gives undefined, so this response has no body at all. Code,
  // message and `retryable` must then come from the status 503.
  expect(await structured(undefined)).toMatchObject({
    code: 'UNKNOWN',
    message: 'Request failed with status 503',
    retryable: true,
  });
  expect(
    await structured({ code: 'OUTER', error: { code: '', retryable: false, details: 1 } }),
  ).toMatchObject({
    code: 'OUTER',
    retryable: false,
    details: 1,
    error: { code: 'OUTER', details: 1 },
  });
});
