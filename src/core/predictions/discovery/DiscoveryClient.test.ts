/*
 * Drives the discovery client, and the client for up-or-down rounds, against a simulated world
 * whose clock moves only as far as a test lets it. A fresh trader and sandbox stand behind every
 * test, while one stateless client serves them all. Most tests read the same fact by several
 * routes and expect the answers to agree; the later ones plant a damaged answer, a refusal or a
 * lost connection and check what is thrown. A planted answer is used up by the next request, so it
 * has to be planted directly before the call it is meant for.
 */
import * as v from 'valibot';
import { settleMarket, subscribeToMarkets } from '../../../../sandbox/world/markets/world.ts';
import { connectTrader, type Trader, told } from '../trader.fixture';
import type { UnifiedEvent } from '../unifiedRecords';
import { DiscoveryClient, type EventsPage } from './DiscoveryClient';
import { MarketActivityTrades, MarketHolders, MarketResolutions } from './marketDetail';
import { UpOrDownClient } from './UpOrDownClient';

/**
 * Paths are appended to this address as it stands, so it ends without a slash.
 */
const client = new DiscoveryClient('http://localhost:8787');

let trader: Trader;
// Each test moves time, settles markets or plants faults in its own world, so none of it may carry
// over to the next.
beforeEach(() => {
  trader = connectTrader();
});
afterEach(() => trader.sandbox.disconnect());

/** Answers the next request with this. */
const answerWith = (status: number, body: unknown, path = '/api') =>
  trader.sandbox.faults.add({ kind: 'error', status, path, body });

// Follows the cursor until the server reports no more, letting a minute pass between pages. A
// listing that was sorted anew for each page would repeat or skip events here as volumes change.
test('the feed pages through every open event once, busiest first, whatever moves meanwhile', async () => {
  const events: UnifiedEvent[] = [];
  let page: EventsPage | undefined;
  do {
    // The first round has no page yet and a page may carry a null cursor; both become undefined,
    // the only empty form that the parameter takes.
    const cursor = page?.cursor ?? undefined;
    page = await client.listEvents({
      status: 'active',
      sort: 'volume24h',
      limit: 12,
      includeCombos: true,
      cursor,
    });
    events.push(...page.data);
    // Times are in milliseconds: one minute goes by before the next page is asked for.
    trader.pass(60_000);
  } while (page.hasMore);
  // With 12 events to a page, more than 120 events means that at least eleven pages were joined.
  expect(events.length).toBeGreaterThan(120);
  // A set drops repeated ids, so equal sizes prove that no event came on two pages.
  expect(new Set(events.map(({ id }) => id)).size).toBe(events.length);
  const volumes = events.map(({ volume24h }) => volume24h);
  // The copy matters: sort works in place, and without it the list would be compared with itself.
  // Events of equal volume keep their order, so ties do not fail.
  expect(volumes).toEqual([...volumes].sort((one, other) => Number(other) - Number(one)));
  expect(new Set(events.map(({ platform }) => platform))).toEqual(new Set(['polymarket', 'kalshi']));
  expect(events[0]?.markets[0]?.comboEligibility).toBeDefined();
});

test('lists are filtered by category, venue and end', async () => {
  const crypto = await client.listEvents({ category: 'crypto', limit: 100 });
  // Some events come without tags.
  const tagged = crypto.data.filter(({ tags }) => tags.length > 0);
  // Guards the next check, since "every" is true of an empty list.
  expect(tagged.length).toBeGreaterThan(1);
  expect(tagged.every(({ tags }) => tags.includes('Crypto'))).toBe(true);
  const hip4 = await client.listEvents({ platform: ['hyperliquid'] });
  expect(hip4.data.every(({ id }) => id.startsWith('hyperliquid:'))).toBe(true);
  // Both bounds are UTC texts of the same form, so comparing them as text also compares them in
  // time.
  const [endDateMin, endDateMax] = ['2026-03-02T12:00:00.000Z', '2026-03-02T23:59:59.999Z'];
  const today = await client.listEvents({ status: 'active', sort: 'endDate', endDateMin, endDateMax });
  expect(today.data.length).toBeGreaterThan(5);
  // Some events do not say when they end.
  for (const { endDate } of today.data) expect((endDate ?? '') <= endDateMax).toBe(true);
  // One event for each status is enough to show that every one of the three filters finds
  // something.
  const statuses = await Promise.all(
    ['active', 'closed', 'resolved'].map((status) => client.listEvents({ status, limit: 1 })),
  );
  expect(statuses.map(({ data }) => data.length)).toEqual([1, 1, 1]);
});

// Takes one market and reads its price from the event, order book, history and midpoint. No time
// passes in between, so the figures have to match.
test('everything that is said about a market agrees', async () => {
  const market = trader.market();
  const [yes, no] = market.tokenIds;
  // The slug stands where the venue's own event id could also stand; the settlement test below
  // asks by id.
  const event = await client.getEvent(`polymarket:${market.event.slug}`);
  const listed = event.markets.find(({ slug }) => slug === market.slug);
  const price = listed?.outcomes[0]?.price;

  type Side = { price: string }[];
  type Book = { outcomes: { bids: Side; asks: Side }[] };
  const book = await told<Book>(client.getMarketOrderbook(`polymarket:${market.id}`));
  // The first entry of a side is taken as its best price. An empty side gives NaN, which fails the
  // closeness checks below instead of slipping through.
  const best = (side: Side | undefined) => Number(side?.[0]?.price);
  const [first, second] = book.outcomes;
  // The list may leave it out.
  expect([null, best(first?.bids)]).toContain(listed?.bestBid);
  // The listed price is the middle of the book: a bid of 0.41 and an ask of 0.43 make 0.42. Six
  // digits leave room for floating-point error.
  expect((best(first?.bids) + best(first?.asks)) / 2).toBeCloseTo(price ?? 0, 6);
  // The two outcomes mirror each other: an ask of 0.43 on the first is a bid of 0.57 on the
  // second.
  expect(best(second?.bids)).toBeCloseTo(1 - best(first?.asks), 6);

  const { history } = await trader.client.getPriceHistory(yes, '1d');
  expect(history.at(-1)?.p).toBe(price);
  expect(history.length).toBeGreaterThan(100);
  // The midpoint arrives as text and the listed price as a number, hence the conversion.
  expect((await trader.client.getMidpoint(no)).mid).toBe(String(listed?.outcomes[1]?.price));
  const batch = await trader.client.getBatchPriceHistory({ tokenIds: [yes, no], interval: '1w' });
  // The batch is keyed by token id; both sides are sorted because the order of the keys does not
  // matter.
  expect(Object.keys(batch).sort()).toEqual([yes, no].sort());

  // The client hands this answer on as unknown, so the schema is applied here, as a caller would
  // do it.
  const { items } = v.parse(
    MarketActivityTrades,
    await client.getMarketActivityTrades(market.conditionId, { limit: 5 }),
  );
  expect(items).toHaveLength(5);
  const { outcomes } = v.parse(
    MarketHolders,
    await client.getMarketHolders(market.conditionId, { limit: 5, minShares: 100 }),
  );
  // Holders are grouped by outcome, in the same order as the market's token ids.
  expect(outcomes.map(({ tokenId }) => tokenId)).toEqual([yes, no]);
});

test('the world moves, and tells those who listen', async () => {
  const kinds = new Set<string>();
  const release = subscribeToMarkets(trader.sandbox, ({ kind }) => kinds.add(kind));
  const market = trader.market();
  // Sixty steps of one second each, rather than one jump of a minute.
  for (let second = 0; second < 60; second++) trader.pass(1000);
  // An exact match: before anything is settled, no "resolved" may be heard.
  expect(kinds).toEqual(new Set(['price', 'trade']));

  // The last argument is the index of the winning outcome, so the second one wins and the prices
  // end at 0 and 1.
  settleMarket(trader.sandbox, market, 1);
  trader.pass(1000);
  // Listening stops only after the step that follows the settlement, so the news of it can still
  // arrive.
  release();
  expect(kinds).toContain('resolved');
  const event = await client.getEvent(`polymarket:${market.event.id}`);
  const settled = event.markets.find(({ slug }) => slug === market.slug);
  expect(settled).toMatchObject({
    tradingActive: false,
    status: 'resolved',
    outcomes: [{ price: 0 }, { price: 1 }],
  });
  const { items } = v.parse(
    MarketResolutions,
    await client.getMarketResolutions({ conditionIds: [market.conditionId] }),
  );
  // The resolution names the winner by its outcome text, not by its index.
  expect(items).toEqual([expect.objectContaining({ status: 'resolved', finalOutcome: market.outcomes[1] })]);
});

test('search, tags and the explore taxonomy lead to events', async () => {
  const found = await client.search('bitcoin above', { limit: 3, includeCombos: true });
  expect(found.data).toHaveLength(3);
  const { categories } = await client.getExplore();
  const politics = categories.find(({ slug }) => slug === 'politics');
  expect(politics?.subtopics.map(({ slug }) => slug)).toContain('elections');
  expect((await client.discoverTags()).featuredTags?.length).toBeGreaterThan(0);
  expect(await told<unknown[]>(client.listTags({ limit: 5, isCarousel: true }))).toHaveLength(5);
  expect(await told<{ data: unknown[] }>(client.listComboMarkets({ limit: 5 }))).toHaveProperty('data');
  expect(await client.getMarketSocialEvidence(trader.market().id)).toHaveProperty('recentTrades');
});

test('the sports home is read once and then only when it has changed', async () => {
  type Home = { body: { revision: string; live: unknown[]; upcoming: unknown[] } };
  const first = await told<Home>(client.getSportsHome());
  expect(first.body.live.length + first.body.upcoming.length).toBeGreaterThan(10);
  const { revision } = first.body;
  // The revision goes out in quotes as If-None-Match, and the same quoted text comes back as the
  // etag. No body is handed over in this case.
  expect(await client.getSportsHome({ revision })).toEqual({ status: 'unchanged', etag: `"${revision}"` });
  // Ten minutes are enough for the home to change, so the old revision now brings a full answer.
  trader.pass(600_000);
  expect(await client.getSportsHome({ revision })).toMatchObject({ status: 'fresh' });

  type Page = { gamesById: Record<string, { league: string }>; nextCursor: string | null };
  const page = await told<Page>(client.getSportsPage('nba', { limit: 2, cursor: null }));
  expect(Object.values(page.gamesById).map(({ league }) => league)).toEqual(['nba', 'nba']);
  const [gameId = ''] = Object.keys(page.gamesById);
  expect(await client.getSportsGame(gameId, { includeCombos: true })).toMatchObject({ gameId });
  expect(await client.getLeagueDetail('nba', { fields: 'summary', limit: 1 })).toMatchObject({
    games: [expect.anything()],
  });
  // A cursor that the server does not know is a conflict with a code of its own, which tells a
  // caller to start again from the first page.
  await expect(client.getSportsPage('nba', { cursor: 'gone' })).rejects.toMatchObject({
    status: 409,
    error: { code: 'SPORTS_PAGE_STALE_CURSOR' },
  });
});

test('HIP-4 outcomes come in forms that hold up, or not at all', async () => {
  const page = await client.getHip4Events({ limit: 100 });
  expect(new Set(page.data.map(({ status }) => status))).toEqual(
    new Set(['open', 'partially_settled', 'settled']),
  );
  const book = await client.getHip4Orderbook(101);
  expect(book.data.sides[0].bids.length).toBeGreaterThan(3);
  // The span is 86,400,000 ms, one day. At one candle an hour that is about 24, so more than 20
  // allows for a few gaps.
  const endTime = Date.parse('2026-03-02T12:00:00Z');
  const span = { interval: '1h', startTime: endTime - 86_400_000, endTime } as const;
  const history = await client.getHip4History(101, { side: 'YES', ...span });
  expect(history.data.candles.length).toBeGreaterThan(20);

  // Shared by the cases below: an answer with status 200 that does not hold up is refused, and may
  // be asked for again.
  const refused = { name: 'Hip4ContractError', code: 'HIP4_INVALID_RESPONSE', retryable: true };
  // A well-formed history for YES answers a request for NO. Only the comparison with what was
  // asked can catch it.
  answerWith(200, history);
  await expect(client.getHip4History(101, { side: 'NO', ...span })).rejects.toMatchObject(refused);
  // Likewise a sound book, but of outcome 101 where 102 was asked for.
  answerWith(200, book);
  await expect(client.getHip4Orderbook(102)).rejects.toMatchObject(refused);
  answerWith(200, { ...page, cursor: undefined });
  await expect(client.getHip4Events()).rejects.toMatchObject(refused);
  const [first, ...others] = page.data;
  // One unreadable event among sound ones is dropped and the page marked partial; alone on its
  // page, it makes the whole page fail.
  const damaged = { ...first, title: null };
  answerWith(200, { ...page, data: [damaged, ...others] });
  expect(await client.getHip4Events()).toEqual({ ...page, data: others, isPartial: true });
  answerWith(200, { ...page, data: [damaged] });
  await expect(client.getHip4Events()).rejects.toMatchObject(refused);
  // An error status keeps its own number and does not turn into a contract error.
  answerWith(503, {});
  await expect(client.getHip4Events()).rejects.toMatchObject({ status: 503, retryable: true });
});

test('rounds are live, have a past, and an end that their price decides', async () => {
  const rounds = new UpOrDownClient('http://localhost:8787/');
  type Live = { data: { current5m: { slug: string; openPrice: number; candleEndTime: number } }[] };
  const { data } = await told<Live>(rounds.listMarkets({ asset: 'BTC' }));
  const slug = data[0]?.current5m.slug ?? '';
  // 330 seconds outlast a round of five minutes by 30, wherever in the round the test began.
  trader.pass(330_000);
  type Round = {
    market: { lifecycle: string; targetPrice: number; resolution: { outcome: string; finalPrice: number } };
  };
  const { market } = await told<Round>(rounds.getMarketBySlug(slug));
  expect(market.lifecycle).toBe('RESOLVED');
  const { outcome, finalPrice } = market.resolution;
  // A tie counts as up: a final price equal to the target gives UP.
  expect(outcome).toBe(finalPrice >= market.targetPrice ? 'UP' : 'DOWN');
  const history = await told<{ points: { price: number }[] }>(
    rounds.getMarketPriceHistory(slug, {
      maxPoints: 50,
    }),
  );
  expect(history.points.at(-1)?.price).toBe(finalPrice);
  expect(await rounds.getSupportedAssets()).toHaveProperty('data');
  expect(await rounds.listGroupedMarkets({ timeframe: '5m', includeOrderbook: true })).toHaveProperty('data');
  // The slug holds a space and a slash, and must still lead to an ordinary "not found".
  await expect(rounds.getMarketBySlug('no such/round')).rejects.toMatchObject({
    status: 404,
    code: 'NOT_FOUND',
  });
});

test('a refusal is thrown as the server sent it, with its status beside it', async () => {
  answerWith(410, { code: 'GONE', hint: 1 });
  // Turns the rejection into a value so that two checks can look at the same failure.
  const failure = await client.listEvents().catch((thrown: unknown) => thrown);
  // toEqual looks at enumerable fields only. Together with the next check it shows that status and
  // responseObserved can be read, yet do not show up among the fields the server sent.
  expect(failure).toEqual({ code: 'GONE', hint: 1 });
  expect(failure).toMatchObject({ status: 410, responseObserved: true });
});

test('whatever a read throws says what HTTP knew', async () => {
  const rounds = new UpOrDownClient('http://localhost:8787');
  // Functions rather than promises, because fetch is replaced before each call is made.
  const reads = [
    () => client.listEvents(),
    () => client.getSportsPage('nba'),
    () => client.getSportsHome(),
    () => rounds.getSupportedAssets(),
  ];
  // Kept so that the fetch in place before the loop can be put back after it.
  const toSandbox = globalThis.fetch;
  for (const read of reads) {
    globalThis.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
    await expect(read()).rejects.toMatchObject({ status: 0, code: 'NETWORK_ERROR', responseObserved: false });
    // A Response built this way has status 200, but its body is not JSON. The read reports 502 all
    // the same, and says that a response was observed.
    globalThis.fetch = async () => new Response('<html>');
    const unreadable = { name: 'SyntaxError', status: 502, code: 'INVALID_RESPONSE', responseObserved: true };
    await expect(read()).rejects.toMatchObject(unreadable);
  }
  globalThis.fetch = toSandbox;
});

test('a lost connection can be tried again; giving up is not an error of the network', async () => {
  // Two lost answers, one for each of the two calls that follow.
  trader.sandbox.faults.add({ kind: 'lose-answer', path: '/api', times: 2 });
  await expect(client.getSportsHome()).rejects.toMatchObject({
    status: 0,
    code: 'NETWORK_ERROR',
    retryable: true,
    message: '/api/sports/home failed before a response was received.',
  });
  await expect(client.getHip4Events()).rejects.toMatchObject({ code: 'NETWORK_ERROR' });
  const caller = new AbortController();
  // Aborted before the calls start, so they must end as an AbortError and not as NETWORK_ERROR,
  // which would invite another try.
  caller.abort();
  const { signal } = caller;
  for (const call of [client.getSportsHome({ signal }), client.getHip4Events({ signal })]) {
    await expect(call).rejects.toMatchObject({ name: 'AbortError' });
  }
});
