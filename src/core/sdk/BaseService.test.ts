import * as v from 'valibot';
import { listAnswer } from '@/core/schemas';
import { provideSessionIdentity } from '@/core/session/owner';
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { BaseService, type NuvraSDKConfig, type SdkConnection } from './BaseService';
import { NuvraError } from './NuvraError';

const baseUrl = 'http://localhost:8787/api';
let sandbox: ConnectedSandbox;
/** What left the device, in order. */
let sent: Request[];

/** A session as the service sees it: one person's token, and what renewing it gives. */
const session = { subject: 'ada' as string | null, generation: 0, token: null as string | null };
const onUnauthorized = jest.fn<Promise<string | null>, [string]>();

function createService(config: Partial<NuvraSDKConfig> = {}) {
  const sdk: SdkConnection = {
    getConfig: () => ({ baseUrl, ...config }),
    getAccessToken: async () => session.token,
    refreshAccessToken: onUnauthorized,
  };
  return new BaseService(sdk);
}

beforeEach(() => {
  sandbox = connectSandbox();
  sent = [];
  const toSandbox = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    const request = new Request(input, init);
    sent.push(request.clone());
    return toSandbox(request);
  };
  Object.assign(session, { subject: 'ada', generation: 0, token: sandbox.signIn().token });
  provideSessionIdentity(() => ({ subject: session.subject, generation: session.generation }));
  onUnauthorized.mockReset().mockResolvedValue(null);
});
afterEach(() => {
  sandbox.disconnect();
  jest.useRealTimers();
});

const failing = (status: number, body: unknown) =>
  sandbox.faults.add({ kind: 'error', path: '/api/user', status, body });

test('addresses carry a path’s own query first, lists as repeated pairs, and nothing absent', () => {
  const url = createService().buildUrl('/v2/tokens?chain=base', {
    tag: ['a&b', 'c'],
    limit: 0,
    cursor: undefined,
    after: null,
  });
  expect(url).toBe(`${baseUrl}/v2/tokens?chain=base&tag=a%26b&tag=c&limit=0`);
});

test('requests carry the token and say that they are JSON; only a truthy body is sent', async () => {
  const service = createService();
  await service.get('/user', { headers: { 'Content-Type': 'text/plain', 'X-Idempotency-Key': 'k' } });
  await service.post('/user', {});
  for (const nothing of [undefined, null, 0, false, '']) await service.post('/me/self-exclusion', nothing);
  const [first, second, ...others] = sent;
  expect(first?.headers.get('authorization')).toBe(`Bearer ${session.token}`);
  expect(first?.headers.get('content-type')).toBe('application/json');
  expect(first?.headers.get('x-idempotency-key')).toBe('k');
  expect(await second?.text()).toBe('{}');
  for (const request of others) expect(await request.text()).toBe('');
});

describe('time and network', () => {
  test('an answer that does not begin in time is given up', async () => {
    jest.useFakeTimers();
    sandbox.faults.add({ kind: 'late', path: '/api/user', delayMs: 60000 });
    const answer = createService({ timeout: 0 }).get('/user');
    const refused = expect(answer).rejects.toMatchObject({
      code: 'TIMEOUT',
      status: 408,
      message: 'Request timeout',
    });
    await jest.advanceTimersByTimeAsync(29999);
    expect(jest.getTimerCount()).toBeGreaterThan(0);
    await jest.advanceTimersByTimeAsync(1);
    await refused;
  });

  test.each<[string, (service: BaseService) => Promise<unknown>]>([
    ['', (service) => service.post('/user', {})],
    [', also one that is read conditionally', (service) => service.getConditional('/user')],
  ])('an answer that has begun has to be whole in time%s', async (_, ask) => {
    jest.useFakeTimers();
    globalThis.fetch = async (_, { signal } = {}) => {
      const start = (body: ReadableStreamDefaultController) =>
        signal?.addEventListener('abort', () => body.error(signal.reason));
      return new Response(new ReadableStream({ start }));
    };
    const refused = expect(ask(createService({ timeout: 1000 }))).rejects.toMatchObject({ code: 'TIMEOUT' });
    await jest.advanceTimersByTimeAsync(1000);
    await refused;
  });

  test('an answer that breaks off on its way is lost, not empty; a refusal stays one', async () => {
    let status = 200;
    globalThis.fetch = async () => {
      const start = (body: ReadableStreamDefaultController) => body.error(new TypeError('terminated'));
      return new Response(new ReadableStream({ start }), { status });
    };
    const lost = { name: 'NuvraError', code: 'NETWORK_ERROR', status: 0 };
    await expect(createService().post('/user', {})).rejects.toMatchObject(lost);
    await expect(createService().getConditional('/user')).rejects.toMatchObject(lost);
    status = 409;
    await expect(createService().post('/user', {})).rejects.toMatchObject({ status });
  });

  test('a lost connection has status 0, and nothing is sent again', async () => {
    sandbox.faults.add({ kind: 'lose-answer', path: '/api/me' });
    await expect(createService().post('/me/self-exclusion')).rejects.toMatchObject({
      name: 'NuvraError',
      code: 'NETWORK_ERROR',
      status: 0,
      message: 'Failed to fetch',
    });
    expect(sent).toHaveLength(1);
  });
});

describe('answers', () => {
  test.each([
    [500, 'oops', 'UNKNOWN_ERROR', '', undefined],
    [400, { error: 'Too short' }, 'UNKNOWN_ERROR', 'Too short', undefined],
    [409, { error: { message: 'Taken', code: 'TAKEN', details: { by: 1 } } }, 'TAKEN', 'Taken', { by: 1 }],
    [
      422,
      { message: 'Outer', code: 'OUTER', details: 'outer', error: { message: 'Inner', code: 'INNER' } },
      'OUTER',
      'Outer',
      'outer',
    ],
    [401, { success: false }, 'AUTH_FAILED', 'Authentication failed (/user)', undefined],
  ])(
    'a %i with %j keeps its status and says what the server said',
    async (status, body, code, message, details) => {
      failing(status, body);
      const error = await createService()
        .get('/user', { params: { page: 1 } })
        .catch((thrown: unknown) => thrown);
      expect(error).toBeInstanceOf(NuvraError);
      expect(error).toMatchObject({ status, code, message, responseBody: body });
      expect((error as NuvraError).details).toEqual(details);
      expect(sent).toHaveLength(1);
    },
  );

  test.each([
    ['[1]', [1]],
    ['7', 7],
    ['', {}],
    ['<html>', {}],
  ])('a success whose body is %j gives %j', async (text, body) => {
    globalThis.fetch = async () => new Response(text);
    await expect(createService().get('/user')).resolves.toEqual(body);
  });

  test('a success without any body is an empty record, which reads as an empty list', async () => {
    globalThis.fetch = async () => new Response(null, { status: 204 });
    const answer = await createService().get('/orders');
    expect([answer, v.parse(listAnswer(v.array(v.string())), answer)]).toEqual([{}, []]);
  });

  test('a conditional read tells what has not changed', async () => {
    const etags: (string | null)[] = [];
    globalThis.fetch = async (_, init) => {
      const known = new Headers(init?.headers).get('if-none-match');
      etags.push(known);
      return known === '"1"'
        ? new Response(null, { status: 304, headers: { etag: '"1"' } })
        : Response.json({ page: 1 }, { headers: { etag: '"1"' } });
    };
    const service = createService();
    await expect(service.getConditional('/user')).resolves.toEqual({
      status: 'fresh',
      body: { page: 1 },
      etag: '"1"',
    });
    await expect(service.getConditional('/user', '"1"')).resolves.toEqual({
      status: 'unchanged',
      etag: '"1"',
    });
    expect(etags).toEqual([null, '"1"']);
  });
});

describe('a refused token', () => {
  const refuse = (times = 1) => sandbox.faults.add({ kind: 'refuse-token', path: '/api', times });
  const renew = (token = `${sandbox.signIn().token}`) => {
    onUnauthorized.mockImplementation(async () => {
      session.token = token;
      return token;
    });
  };

  test('is renewed once, and the request repeated with the new one', async () => {
    refuse();
    const old = session.token;
    const { token } = sandbox.signIn('ada@example.com');
    renew(token);
    await expect(createService().post('/user', { avatar: 'a' })).resolves.toMatchObject({ success: true });
    expect(onUnauthorized).toHaveBeenCalledWith(old);
    expect(sent.map((request) => request.headers.get('authorization'))).toEqual([
      `Bearer ${old}`,
      `Bearer ${token}`,
    ]);
    expect(await sent[1]?.text()).toBe('{"avatar":"a"}');
  });

  test('that is refused again ends the request', async () => {
    refuse(3);
    renew();
    await expect(createService().get('/user')).rejects.toMatchObject({
      status: 401,
      message: 'Unauthorized (/user)',
    });
    expect(sent).toHaveLength(2);
    expect(onUnauthorized).toHaveBeenCalledTimes(1);
  });

  test.each([
    ['renewing gives nothing', async () => null],
    ['renewing gives the same token', async (token: string) => token],
  ])('is not tried again when %s; a raw answer is handed back as it is', async (_, answer) => {
    refuse(2);
    onUnauthorized.mockImplementation(answer);
    await expect(createService().get('/user')).rejects.toMatchObject({ status: 401 });
    const response = await createService().handleRequest('/user', { rawResponse: true });
    expect(response.status).toBe(401);
    expect(sent).toHaveLength(2);
  });

  test('is not renewed for somebody who sent none', async () => {
    session.token = null;
    await expect(createService().get('/user')).rejects.toMatchObject({ status: 401 });
    expect(onUnauthorized).not.toHaveBeenCalled();
  });
});

describe('after a change of person', () => {
  /** Lets the work that waits go on by so many steps. */
  const afterSteps = async (steps: number) => {
    for (let step = 0; step < steps; step += 1) await undefined;
  };
  const signInBen = () =>
    Object.assign(session, { subject: 'ben', generation: 1, token: sandbox.signIn('ben@example.com').token });

  test.each(['before the refusal arrives', 'while the token is renewed'])(
    'a refused request is never repeated as somebody else: %s',
    async (moment) => {
      sandbox.faults.add({ kind: 'refuse-token', path: '/api' });
      const toSandbox = globalThis.fetch;
      if (moment === 'before the refusal arrives') {
        globalThis.fetch = async (input, init) => {
          const answer = await toSandbox(input, init);
          signInBen();
          return answer;
        };
      }
      onUnauthorized.mockImplementation(async () => signInBen().token);
      await expect(createService().post('/me/self-exclusion')).rejects.toMatchObject({ status: 401 });
      expect(sent).toHaveLength(1);
      // The next person's session has nothing to do with it.
      expect(onUnauthorized).toHaveBeenCalledTimes(moment === 'while the token is renewed' ? 1 : 0);
    },
  );

  test('nor at any moment between the renewal and the repeat', async () => {
    const tokensOfBen: (string | null)[] = [];
    for (let steps = 0; steps < 12; steps += 1) {
      Object.assign(session, { subject: 'ada', generation: steps * 2, token: sandbox.signIn().token });
      sandbox.faults.add({ kind: 'refuse-token', path: '/api' });
      onUnauthorized.mockImplementation(async () => {
        session.token = sandbox.signIn().token;
        void afterSteps(steps).then(() => tokensOfBen.push(signInBen().token));
        return session.token;
      });
      await createService()
        .get('/user')
        .catch(() => undefined);
      await afterSteps(12);
    }
    expect(tokensOfBen).toHaveLength(12);
    const used = sent.map((request) => request.headers.get('authorization'));
    expect(used.filter((header) => tokensOfBen.some((token) => header === `Bearer ${token}`))).toEqual([]);
  });

  test('a request that still waits for its token is not sent at all', async () => {
    const service = new BaseService({
      getConfig: () => ({ baseUrl }),
      getAccessToken: async () => signInBen().token,
    });
    await expect(service.post('/me/self-exclusion')).rejects.toThrow('The signed-in person changed');
    expect(sent).toHaveLength(0);
  });
});
