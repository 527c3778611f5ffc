/*
 * Drives both clients through a stubbed global `fetch` and checks addresses, headers and the shape
 * of what is thrown. Each stubbed call is recorded in `sent` and takes the next entry of
 * `answers`, so a test must queue its answers in the order in which the requests go out. Both
 * lists are emptied before each test, and the real `fetch` is put back after it.
 */
import { provideSessionIdentity } from '@/core/session/owner';
import { InsightsClient } from './InsightsClient';
import { TraderInsightsClient } from './TraderInsightsClient';

const realFetch = globalThis.fetch;
let sent: { url: string; init: RequestInit; headers: Headers }[];
let answers: Response[];

beforeEach(() => {
  sent = [];
  answers = [];
  // With nothing queued, the answer is an empty JSON object with status 200, which is enough for
  // tests that only look at what was sent.
  globalThis.fetch = async (input, init = {}) => {
    sent.push({ url: String(input), init, headers: new Headers(init.headers) });
    return answers.shift() ?? Response.json({});
  };
});
afterEach(() => {
  globalThis.fetch = realFetch;
});

/**
 * The slash at the end exercises the trimming in the constructor: the addresses below have a
 * single slash before `api`.
 */
const baseUrl = 'https://api.test/';

test('ids become single path segments, options the names that the backend knows', async () => {
  const traders = new TraderInsightsClient({ baseUrl });
  const insights = new InsightsClient({ baseUrl });
  await traders.getTraderProfile('../admin?x');
  await traders.getEmergingWinners({ limit: 0, maxTrades: 200, profitableOnly: false });
  await traders.getSignalReplay({ signalType: 'whale' });
  await insights.getLiquidityDepth('a/b', 'YES');
  await insights.getActivities({ types: ['a', 'b'], minPriority: 2 });
  await insights.getAIEventSummary('1');
  expect(sent.map(({ url, init }) => `${init.method} ${url.replace('https://api.test/api', '')}`)).toEqual([
    'GET /v1/traders/..%2Fadmin%3Fx/profile',
    'GET /v1/traders/emerging-winners?limit=0&max_trades=200&profitable_only=false',
    'GET /v1/signals/replay?signal_type=whale',
    'GET /v1/market/a%2Fb/liquidity/YES',
    'GET /v1/activities?types=a%2Cb&min_priority=2',
    'POST /v1/ai/event-summary',
  ]);
  expect(sent[5]?.init.body).toBe('{"eventId":"1"}');
  // `as never` gets the missing `offset` past the type checker and on to the run-time check. The
  // count staying at six shows that nothing was sent.
  await expect(traders.getPolymarketLeaderboard({ limit: 5 } as never)).rejects.toThrow('required');
  expect(sent).toHaveLength(6);
});

test('without a token only market insights ask for cookies', async () => {
  await new TraderInsightsClient({ baseUrl, getAccessToken: async () => null }).getBaskets();
  await new InsightsClient({ baseUrl, getAccessToken: async () => null }).getInsightsHealth();
  await new InsightsClient({ baseUrl, token: 'mine' }).getInsightsHealth();
  expect(sent.map(({ init, headers }) => [init.credentials, headers.get('authorization')])).toEqual([
    [undefined, null],
    ['include', null],
    [undefined, 'Bearer mine'],
  ]);
});

test('a refused token is renewed once; what then fails is thrown as sent', async () => {
  const onTokenRefresh = jest.fn(async () => 'second');
  const traders = new TraderInsightsClient({ baseUrl, token: 'first', onTokenRefresh });
  // The 401 meets the first try and the JSON the repeat after renewal, so `getBaskets` resolves as
  // if it had never been refused.
  answers = [new Response('', { status: 401 }), Response.json({ fine: true })];
  expect(await traders.getBaskets()).toEqual({ fine: true });
  expect(onTokenRefresh).toHaveBeenCalledWith('first');

  const page = { status: 500, statusText: 'Broken' };
  answers = [
    new Response('<html>', page),
    new Response('<html>', page),
    Response.json({ a: 1 }, { status: 404 }),
  ];
  const thrown = (work: Promise<unknown>) => work.catch((failure: unknown) => failure);
  expect(await thrown(traders.getBaskets())).toEqual({ error: { code: 'UNKNOWN', message: 'Broken' } });
  // No `getAccessToken` was given, so the renewed token was stored and this later call starts out
  // with it.
  expect(sent.at(-1)?.headers.get('authorization')).toBe('Bearer second');
  expect(await thrown(new InsightsClient({ baseUrl }).getInsightsHealth())).toEqual({ error: 'Broken' });
  const missing = await thrown(traders.getBasket('x'));
  // Both expectations can hold only if the status is not an ordinary enumerable field: `toEqual`
  // skips non-enumerable properties, while `toMatchObject` reads `status` by name.
  expect(missing).toEqual({ a: 1 });
  expect(missing).toMatchObject({ status: 404 });
});

test('a failure without an answer from the server says what HTTP knew', async () => {
  const reads = [
    () => new InsightsClient({ baseUrl }).getInsightsHealth(),
    () => new TraderInsightsClient({ baseUrl }).getBaskets(),
  ];
  // Both responses have status 200, but HTML is not JSON: a good response with an unreadable body
  // is reported as 502.
  answers = [new Response('<html>'), new Response('<html>')];
  for (const read of reads) await expect(read()).rejects.toMatchObject({ status: 502 });

  const onTokenRefresh = () => Promise.reject(new Error('Sign in with your current account'));
  answers = [new Response('', { status: 401 })];
  const refused = new TraderInsightsClient({ baseUrl, token: 'first', onTokenRefresh }).getBaskets();
  await expect(refused).rejects.toMatchObject({
    message: 'Sign in with your current account',
    status: 401,
    code: 'INVALID_ACCESS_TOKEN',
  });

  // Now there is no response at all, hence status 0 and `responseObserved: false`.
  globalThis.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
  for (const read of reads) {
    await expect(read()).rejects.toMatchObject({ status: 0, code: 'NETWORK_ERROR', responseObserved: false });
  }
});

test('what one person asked never leaves with the token of the next', async () => {
  let subject = 'ada';
  provideSessionIdentity(() => ({ subject, generation: 0 }));
  // The user changes while the token is being fetched. The request was begun for 'ada' and would
  // carry the token of 'grace', so it is given up with `REQUEST_ABORTED`.
  const getAccessToken = async () => {
    subject = 'grace';
    return 'token of grace';
  };
  for (const read of [
    () => new InsightsClient({ baseUrl, getAccessToken }).getInsightsHealth(),
    () => new TraderInsightsClient({ baseUrl, getAccessToken }).getBaskets(),
  ]) {
    // The read before left the subject at 'grace'; without this reset the second client would see
    // no change of user.
    subject = 'ada';
    await expect(read()).rejects.toMatchObject({
      status: 0,
      code: 'REQUEST_ABORTED',
      responseObserved: false,
    });
  }
  expect(sent).toEqual([]);
});

// In order: no list, a list that is no array, a trader without `confidence`, and an answer that is
// itself an array. As the table mixes objects with an array, Jest passes each entry whole and does
// not spread it into arguments.
test.each([{}, { traders: {} }, { traders: [{ walletAddress: '0xa' }] }, []])(
  'a damaged list of winners is said to be one: %j',
  async (answer) => {
    answers = [Response.json(answer)];
    const feed = new TraderInsightsClient({ baseUrl }).getDiscoveryFeed();
    await expect(feed).rejects.toMatchObject({ status: 502, error: { code: 'INVALID_RESPONSE' } });
  },
);

test('an emerging winner becomes an item of the discovery feed', async () => {
  const winner = { walletAddress: '0xa', winRate: 0.6, evPerTrade: 2.5, tradeCount: 4, lastTradeAt: 1 };
  answers = [Response.json({ traders: [{ ...winner, confidence: { pointEstimate: 0.7 } }] })];
  expect(await new TraderInsightsClient({ baseUrl }).getDiscoveryFeed({ limit: 1 })).toMatchObject([
    { address: '0xa', tier: 'active', netProfitUsd: 10, totalTrades: 4, score: 0.7, categories: [] },
  ]);
});
