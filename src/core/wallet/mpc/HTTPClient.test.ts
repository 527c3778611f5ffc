/*
 * Drives HTTPClient through a fake global fetch, so no request leaves the process. Each test sets
 * `answer` to the response it wants, and `asked` keeps the options of the latest request for later
 * checks. The fake also rejects when the request's signal aborts, which lets the client's 20 ms
 * limit be tested for real.
 */
import { NetworkError, SigningError } from './errors';
import { HTTPClient } from './HTTPClient';

const realFetch = globalThis.fetch;
let answer: () => Response | Promise<Response>;
let asked: RequestInit | undefined;
beforeEach(() => {
  globalThis.fetch = async (_, init) => {
    asked = init;
    // Without this race the slow answer would simply arrive after 100 ms and no timeout would be
    // reported.
    return Promise.race([
      Promise.resolve(answer()),
      new Promise<never>((_, reject) =>
        init?.signal?.addEventListener('abort', () => reject(new Error('Aborted'))),
      ),
    ]);
  };
});
afterEach(() => {
  globalThis.fetch = realFetch;
});

const client = new HTTPClient({ baseUrl: 'https://mpc', timeout: 20 });
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const json = (body: object | null, status = 200) => new Response(JSON.stringify(body), { status });

// A row holds the case's name, the response served, the call made and the fields expected on the
// error.
test.each<[string, () => Response | Promise<Response>, () => Promise<unknown>, object]>([
  [
    'a status',
    () => new Response('Busy', { status: 500 }),
    () => client.listWallets(),
    { message: 'HTTP 500: ', details: { status: 500, body: 'Busy' } },
  ],
  [
    'no answer in time',
    () => pause(100).then(() => json({})),
    () => client.listWallets(),
    { message: 'Request timeout', details: { timeout: 20 } },
  ],
  [
    'an answer that is not JSON',
    () => new Response('<html>'),
    () => client.listWallets(),
    { message: 'Network request failed' },
  ],
  [
    'success without a wallet',
    () => json({ success: true }),
    () => client.getWallet('w'),
    { message: 'Failed to get wallet' },
  ],
  ['an empty answer', () => json(null), () => client.listWallets(), { message: 'Failed to list wallets' }],
  [
    'a reason',
    () => json({ success: false, error: 'In use' }),
    () => client.deleteWallet('w'),
    { message: 'In use' },
  ],
  [
    'a forbidden backup',
    () => json({}, 403),
    () => client.downloadApprovalKeyBackup('w'),
    { details: { status: 403, body: '{}' } },
  ],
])('%s is a failure of its own', async (_, given, call, failure) => {
  answer = given;
  // If the call resolved, its result would land here and fail the NetworkError check.
  const error = await call().catch((reason: unknown) => reason);
  expect(error).toBeInstanceOf(NetworkError);
  expect(error).toMatchObject({ code: 'NETWORK_ERROR', ...failure });
});

test('what is missing without a fault reads as nothing', async () => {
  answer = () => json({ success: true });
  expect(await client.listWallets()).toEqual([]);
  answer = () => json({}, 404);
  expect(await client.downloadApprovalKeyBackup('w')).toBeUndefined();
});

test('a refused signature says so; without an approval none is mentioned', async () => {
  answer = () => json({ success: false });
  await expect(client.signSimple('w', 'aGFzaA==')).rejects.toThrow(new SigningError('Signing failed'));
  // JSON.stringify drops the undefined `approval`, so the body holds the hash alone.
  expect(asked?.body).toBe('{"messageHash":"aGFzaA=="}');
});

test('an answer has to be whole in time', async () => {
  answer = () => {
    const start = (body: ReadableStreamDefaultController) =>
      asked?.signal?.addEventListener('abort', () => body.error(new Error('Aborted')));
    // The response itself comes at once but its body stays open until the abort, so the limit must
    // still run while the body is read.
    return new Response(new ReadableStream({ start }));
  };
  await expect(client.listWallets()).rejects.toMatchObject({ message: 'Request timeout' });
});
