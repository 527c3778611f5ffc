/*
 * Runs `PredictionsWebSocket` over real connections to a sandbox that is started anew for each
 * test. Events from the client are collected in `heard`, and the tests poll that list until it
 * holds what they expect. Raising `ahead` moves the sandbox's clock, so hours of trading need no
 * waiting.
 */
import { startSandbox } from '@sandbox/server.ts';
import { setShareOfForms } from '@sandbox/world/forms.ts';
import type { WorldMarket } from '@sandbox/world/markets/catalogue/worldModel.ts';
import { tellNews } from '@sandbox/world/markets/quotes.ts';
import { allEvents, isTrading, quoteOf, settleMarket } from '@sandbox/world/markets/world.ts';
import { credit, predictionCash } from '@sandbox/world/money/holdings.ts';
import { issueAccessToken, personByEmail } from '@sandbox/world/people/people.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { placeOrder } from '@sandbox/world/venue/venueAccount.ts';
import { waitFor } from '@testing-library/react';
import { predictionsSocketPath } from '@/core/backendPaths';
import { isRecord } from '@/core/records';
import { PredictionsWebSocket } from './PredictionsWebSocket';

/** A socket's whole life against the sandbox, over a real connection. Its messages are compared as they come. */
setShareOfForms(0);

let ahead: number;
let world: Awaited<ReturnType<typeof startSandbox>>;
let client: PredictionsWebSocket;
let heard: { event: string; payload: unknown }[];

const soon = { timeout: 5000 };
const EVENTS = [
  'connected',
  'disconnected',
  'maxReconnectAttemptsReached',
  'POLYMARKET_BOOK',
  'POLYMARKET_PRICE_CHANGE',
  'POLYMARKET_LAST_TRADE',
  'POLYMARKET_MARKET_RESOLVED',
  'POLYMARKET_PRICES',
  'POLYMARKET_USER_ORDER',
  'POLYMARKET_USER_TRADE',
  'POLYMARKET_SUBSCRIPTION_CONFIRMED',
  'POLYMARKET_SUBSCRIPTION_ERROR',
];

beforeEach(async () => {
  ahead = 0;
  world = await startSandbox(0, { now: () => Date.now() + ahead });
  open();
});
// The client leaves first; otherwise it would take the stopped server for a lost connection and
// try again.
afterEach(async () => {
  client.disconnect();
  await world.stop();
});

function open(query = '') {
  // A list for each client: an earlier one may still tell of its end.
  const own: typeof heard = [];
  heard = own;
  // Replaces the first `http` only, so an `https` origin turns into `wss`.
  const url = `${world.origin.replace('http', 'ws')}${predictionsSocketPath}${query}`;
  client = new PredictionsWebSocket({ url, reconnectDelay: 50, maxReconnectAttempts: 3 });
  // Handlers are added before connecting, so that the first `connected` is not missed.
  for (const event of EVENTS) client.on(event, (payload) => own.push({ event, payload }));
  client.connect();
}

const count = (event: string) => heard.filter((one) => one.event === event).length;
/** What was told of one outcome. */
const told = (event: string, tokenId: string) =>
  heard.filter(
    ({ event: name, payload }) =>
      name === event && isRecord(payload) && isRecord(payload.data) && payload.data.asset_id === tokenId,
  );
/**
 * Waits for an exact number, counted since the list was last emptied or replaced: one event too
 * many fails as well. The name is compared along with it so that a failure shows which event was
 * awaited.
 */
const hears = (event: string, times = 1) =>
  waitFor(() => expect({ event, times: count(event) }).toEqual({ event, times }), soon);

/**
 * Two markets that end more than nine days from now, so the time that the tests skip, about an
 * hour at most, does not close them.
 */
function openMarkets(): [WorldMarket, WorldMarket] {
  const { sandbox } = world;
  const [first, second] = allEvents(sandbox)
    .filter(({ platform, odds }) => platform === 'polymarket' && odds.kind === 'single')
    .flatMap(({ markets }) => markets)
    .filter((market) => isTrading(sandbox, market) && market.event.endsAt > sandbox.now() + 9 * 86_400_000);
  if (!first || !second) throw new Error('No market is open');
  return [first, second];
}

test('books and trades arrive, move, survive a cut, and end when released', async () => {
  const [market, other] = openMarkets();
  const [yes] = market.tokenIds;
  // Read before subscribing, to be compared with the first book only, since later ones may have
  // moved.
  const { bid } = quoteOf(world.sandbox, market);
  client.subscribePolymarketOrderbook([yes]);
  client.subscribePolymarketTrades([yes]);
  client.subscribePolymarketPrices();
  const releaseOther = client.subscribePolymarketOrderbook([other.tokenIds[0]]);
  // On a busy machine the next ones are there before anybody looks.
  await waitFor(() => expect(told('POLYMARKET_BOOK', yes).length).toBeGreaterThan(0), soon);
  expect(told('POLYMARKET_BOOK', yes)[0]?.payload).toMatchObject({
    data: {
      market: market.conditionId,
      bids: expect.arrayContaining([{ price: String(bid), size: expect.any(String) }]),
    },
  });

  ahead += 3_600_000;
  await waitFor(() => expect(told('POLYMARKET_LAST_TRADE', yes).length).toBeGreaterThan(0), soon);
  await waitFor(() => expect(count('POLYMARKET_PRICES')).toBeGreaterThan(0), soon);

  world.sandbox.cutSockets();
  await hears('disconnected');
  expect(client.isConnected).toBe(false);
  // Released while the connection is down: the message to the server is dropped, but the
  // subscription is forgotten and so not repeated on reconnecting.
  releaseOther();
  // Empties the array in place. The handlers hold this very array, so a new one assigned to
  // `heard` would stay empty.
  heard.length = 0;
  await hears('connected');
  await waitFor(() => expect(told('POLYMARKET_BOOK', yes).length).toBeGreaterThan(0), soon);
  expect(told('POLYMARKET_BOOK', other.tokenIds[0])).toEqual([]);

  settleMarket(world.sandbox, market, 0);
  await hears('POLYMARKET_MARKET_RESOLVED');
  client.disconnect();
  await hears('disconnected');
  client.connect();
  // The second since the list was emptied: one after the cut, one after leaving on purpose.
  await hears('connected', 2);
  expect(count('POLYMARKET_SUBSCRIPTION_ERROR')).toBe(0);
}, 20_000);

test('releasing a subscription leaves what others follow', async () => {
  const [market, other] = openMarkets();
  const [yes, no] = market.tokenIds;
  await hears('connected');
  // Both subscriptions contain `no`. Releasing this one unsubscribes `yes` and `no` at the server,
  // so the client has to send the other again, or the verdict below would not arrive.
  const release = client.subscribePolymarketOrderbook([yes, no]);
  client.subscribePolymarketOrderbook([no, other.tokenIds[0]]);
  // Three different outcomes are followed, so at least three books are due.
  await waitFor(() => expect(count('POLYMARKET_BOOK')).toBeGreaterThanOrEqual(3), soon);
  release();
  heard.length = 0;
  settleMarket(world.sandbox, market, 1);
  await hears('POLYMARKET_MARKET_RESOLVED');
}, 20_000);

test('people hear of their own orders, and of nobody else’s', async () => {
  const { sandbox } = world;
  const { person } = personByEmail(sandbox, 'ada@example.com');
  const stranger = personByEmail(sandbox, 'eve@example.com').person;
  const own = '0x00000000000000000000000000000000000000aa';
  // Ties the address to this person, which decides whose token may follow it.
  profileOf(sandbox, person).polymarketProxyAddress = own;
  credit(sandbox, person.id, predictionCash(), 1_000_000_000n);
  const [market] = openMarkets();
  const buy = () =>
    placeOrder(
      sandbox,
      person.id,
      { tokenId: market.tokenIds[0], side: 'BUY', price: 0.99, shares: 10 },
      false,
    );

  // The same subscription is tried three times: without a token, with a stranger's and with the
  // owner's. Only the last is confirmed. Each `open` starts a new list, so the counts begin again
  // at 1.
  client.subscribePolymarketUser(own);
  await hears('POLYMARKET_SUBSCRIPTION_ERROR');
  client.disconnect();
  open(`?token=${issueAccessToken(sandbox, stranger)}`);
  client.subscribePolymarketUser(own);
  await hears('POLYMARKET_SUBSCRIPTION_ERROR');
  client.disconnect();

  open(`?token=${issueAccessToken(sandbox, person)}`);
  const release = client.subscribePolymarketUser(own, [market.conditionId]);
  await hears('POLYMARKET_SUBSCRIPTION_CONFIRMED');
  world.sandbox.cutSockets();
  // After the cut the client connects with the same token and repeats its subscription, which
  // brings the second confirmation.
  await hears('POLYMARKET_SUBSCRIPTION_CONFIRMED', 2);
  buy();
  // Each poll moves the clock on by another 500 ms, so the trade proceeds for as long as the test
  // is waiting.
  await waitFor(() => {
    // A trade takes its stages one round of news after the other.
    ahead += 500;
    expect(told('POLYMARKET_USER_TRADE', market.tokenIds[0]).length).toBeGreaterThan(1);
  }, soon);
  release();
  // The socket answers in order: once the book is here, the release has been heard.
  client.subscribePolymarketOrderbook([market.tokenIds[0]]);
  await waitFor(() => expect(count('POLYMARKET_BOOK')).toBeGreaterThan(0), soon);
  heard.length = 0;
  // A second order, placed after the release, of which nothing may be heard.
  buy();
  // Every round of news tells of prices first: after the second one a trade would have been told.
  for (const rounds of [1, 2]) {
    ahead += 10_000;
    tellNews(market.event, rounds * 0.3, sandbox.now());
    await waitFor(() => expect(count('POLYMARKET_PRICE_CHANGE')).toBeGreaterThanOrEqual(rounds), soon);
  }
  expect(count('POLYMARKET_USER_TRADE')).toBe(0);
}, 20_000);

test('a message that makes no sense is said to be wrong', async () => {
  await hears('connected');
  client.subscribePolymarketTrades(['7']);
  // The error stays in the list, so the unknown type below must bring the count to 2.
  await hears('POLYMARKET_SUBSCRIPTION_ERROR');
  client.send({ type: 'SUBSCRIBE_WEATHER' });
  await hears('POLYMARKET_SUBSCRIPTION_ERROR', 2);
});

test('frames that come as bytes are read like texts', async () => {
  // The letter ë takes two bytes in UTF-8, so reading each byte as a character would spoil the
  // name.
  world.sandbox.onSocket('/bytes', ({ socket }) => socket.send(Buffer.from('{"type":"HELLO","to":"Zoë"}')));
  const bytes = new PredictionsWebSocket({ url: `${world.origin.replace('http', 'ws')}/bytes` });
  // Listens before connecting, because the server greets as soon as the socket is there.
  const greeted = new Promise((resolve) => bytes.on('HELLO', resolve));
  bytes.connect();
  expect(await greeted).toEqual({ type: 'HELLO', to: 'Zoë' });
  bytes.disconnect();
});

test('a server that is gone is given up after the attempts that were allowed', async () => {
  await hears('connected');
  await world.stop();
  await hears('maxReconnectAttemptsReached');
  // The lost connection and three failed attempts, after waits of 50, 100 and 200 ms, each tell of
  // a `disconnected`. Giving up is told after the fourth.
  expect(count('disconnected')).toBe(4);
  expect(client.isConnected).toBe(false);
});
