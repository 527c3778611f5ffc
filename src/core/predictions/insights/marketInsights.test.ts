/*
 * Runs the analytics clients against a simulated world of markets and compares their answers with
 * that world's own state. One connection serves all tests and is closed at the end, while `market`
 * is chosen before each test. Two tests read figures, settle a market and read again, so the order
 * of their steps matters. Nothing here undoes a settlement, so a test must not count on a world
 * that no other has touched.
 */
import type { WorldMarket } from '@sandbox/world/markets/catalogue/worldModel.ts';
import { findMarket, quoteOf, settleMarket } from '@sandbox/world/markets/world.ts';
import { connectTrader, type Trader, told } from '../trader.fixture';
import { InsightsClient } from './InsightsClient';
import { TraderInsightsClient } from './TraderInsightsClient';

/** The analytics of markets, against the sandbox's world of markets. */

const baseUrl = 'http://localhost:8787';
let world: Trader;
let client: InsightsClient;
let market: WorldMarket;

beforeAll(() => {
  world = connectTrader();
  client = new InsightsClient({ baseUrl });
});
beforeEach(() => {
  market = world.market();
});
afterAll(() => world.sandbox.disconnect());

/**
 * The names of the client's public members that return a promise. `never[]` as the arguments lets
 * a function with any parameters match; `baseUrl` is no function and `setToken` returns nothing,
 * so both become `never` and drop out of the union.
 */
type Operation = {
  [Name in keyof InsightsClient]: InsightsClient[Name] extends (...args: never[]) => Promise<unknown>
    ? Name
    : never;
}[keyof InsightsClient];

interface Shown {
  id: string;
  type: string;
  conditionId: string;
  timestamp: number;
}
/**
 * One shape for several kinds of page, so a test reads just the fields that its own answer
 * carries. Activities continue by `cursor`, which is null at the end, and the signal replay by
 * `nextOffset`, which is then absent.
 */
interface Page<Row> {
  total: number;
  hasMore: boolean;
  cursor: string | null;
  nextOffset?: number;
  signals: Row[];
  activities: Row[];
}

test('every operation is answered about the market, event or signal that it names', async () => {
  const { conditionId, event, tokenIds } = market;
  const eventId = `polymarket:${event.id}`;
  // A signal and an activity are fetched first because later calls need an id, type and condition
  // that exist in this world; the same two objects then serve as the expected answers.
  const [signal] = (await told<Page<Shown>>(client.getSignalsFeed({ limit: 1 }))).signals;
  const [activity] = (await told<Page<Shown>>(client.getActivities({ limit: 1 }))).activities;
  if (!signal || !activity) throw new Error('Nothing happened');
  const one = { limit: 1 };
  const same = { conditionId };
  // `toMatchObject` compares arrays by length and order, so an event's answer must list each of
  // its markets once, in the order of the world.
  const all = { eventId, markets: event.markets.map((each) => ({ conditionId: each.conditionId })) };
  const id = `polymarket:${market.id}`;
  // Keyed by `Operation`, so an operation added to the client without an entry here fails the type
  // check. The calls all start while this object is being built. An `{}` in an expected array
  // stands for one element of whatever content, so `[{}, {}, {}, {}]` demands exactly four. For
  // the same reason the batch with the id 'unknown' must return a single score.
  const answers: Record<Operation, [answer: Promise<unknown>, expected: object]> = {
    getMarketIntelligence: [client.getMarketIntelligence(id), { ...same, risk: same, alpha: same }],
    getLiquidityDepth: [client.getLiquidityDepth(id, 'No'), { ...same, tokenId: tokenIds[1] }],
    getSpreadMetrics: [client.getSpreadMetrics(id, tokenIds[1]), { ...same, outcome: 'No' }],
    getTradeScore: [client.getTradeScore(id), same],
    getRiskAssessment: [client.getRiskAssessment(id), same],
    getUrgencyIndicator: [client.getUrgencyIndicator(id), { ...same, level: expect.any(String) }],
    getSmartMoneyDirection: [client.getSmartMoneyDirection(id), same],
    getMarketBadges: [client.getMarketBadges(id), { ...same, badges: expect.any(Array) }],
    getEdgeScore: [client.getEdgeScore(id), same],
    getMarketAlpha: [client.getMarketAlpha(id), same],
    getMarketOrderbook: [client.getMarketOrderbook(id), { outcomes: [{ tokenId: tokenIds[0] }, {}] }],
    getMarketDetail: [client.getMarketDetail(id), { id, question: market.question }],
    getMarketSmartMoney: [client.getMarketSmartMoney(id), same],
    getSmartMoneyPrice: [client.getSmartMoneyPrice(id), same],
    getMarketSignals: [
      client.getMarketSignals(signal.conditionId, { ...one, type: signal.type }),
      { signals: [signal] },
    ],
    getMarketActivities: [
      client.getMarketActivities(activity.conditionId, { ...one, type: activity.type }),
      { activities: [activity] },
    ],
    getEfficiencyRankings: [client.getEfficiencyRankings({ ...one, sort: 'volume' }), { markets: [{}] }],
    getVolumeAnomalies: [client.getVolumeAnomalies({ ...one, minAnomaly: 0.1 }), { markets: [{}] }],
    getMarketTiers: [client.getMarketTiers(one), { tiers: [{ tier: 'A', markets: [{}] }, {}, {}] }],
    getScreener: [
      client.getScreener({ tier: 'A', minVolume: 1000, maxEndDate: '2027-01-01', limit: 2, offset: 1 }),
      { markets: [{ tier: 'A' }, { tier: 'A' }] },
    ],
    getBatchEdgeScores: [client.getBatchEdgeScores([conditionId, 'unknown']), { scores: [same] }],
    getEventSmartMoney: [client.getEventSmartMoney(eventId), all],
    getEventIntelligence: [client.getEventIntelligence(eventId), all],
    getBatchEventSmartMoney: [client.getBatchEventSmartMoney([conditionId]), { markets: [same] }],
    getEventAlpha: [client.getEventAlpha(eventId), all],
    getWhalePositions: [client.getWhalePositions(one), { positions: [{ valueUsd: expect.any(Number) }] }],
    getTopTraders: [
      client.getTopTraders(one),
      { traders: [{ skillLevel: expect.stringMatching('WINNER') }] },
    ],
    getSmartMoneyForMarket: [client.getSmartMoneyForMarket(id), same],
    getConcentrationMetrics: [client.getConcentrationMetrics(id), same],
    getAIMarketSummary: [client.getAIMarketSummary(id), { marketId: id, text: expect.stringContaining('¢') }],
    getAITrendExplanation: [client.getAITrendExplanation(id), { marketId: id }],
    getAIRiskFactors: [client.getAIRiskFactors(id), { marketId: id }],
    getAIResolutionAnalysis: [client.getAIResolutionAnalysis(id), { marketId: id }],
    getAIEventSummary: [client.getAIEventSummary(eventId), { eventId }],
    getActivities: [client.getActivities(one), { activities: [activity] }],
    getActivityStats: [client.getActivityStats(), { total: expect.any(Number) }],
    getActivity: [client.getActivity(activity.id), activity],
    getEnrichedActivities: [
      client.getEnrichedActivities({ ...one, conditionIds: [signal.conditionId], types: [] }),
      { activities: [{ conditionId: signal.conditionId }] },
    ],
    getSignalsFeed: [client.getSignalsFeed({ ...one, signalTypes: [signal.type] }), { signals: [signal] }],
    getSignalAccuracyStats: [client.getSignalAccuracyStats(), { type: 'all' }],
    getSignalAccuracyTop: [client.getSignalAccuracyTop(), { types: [{}, {}, {}, {}] }],
    getSignalAccuracyByType: [client.getSignalAccuracyByType('whale'), { type: 'whale' }],
    getSignalBacktest: [client.getSignalBacktest(), { types: [{}, {}, {}, {}] }],
    getSignal: [client.getSignal(signal.id), signal],
    getInsightsHealth: [client.getInsightsHealth(), { status: 'ok' }],
  };
  // Wrapping both sides under the operation's name makes a failed comparison show which call it
  // was.
  for (const [name, [answer, expected]] of Object.entries(answers)) {
    expect({ [name]: await answer }).toMatchObject({ [name]: expected });
  }
});

test('figures of a market follow its price, and a verdict ends them', async () => {
  // Read before the settlement below, since the quote is compared with the figures of a market
  // that still trades.
  const { bid, ask, price } = quoteOf(world.sandbox, market);
  // This test names the market by its slug and the outcome in lower case, where the one above used
  // a prefixed id and 'No'.
  expect(await client.getSpreadMetrics(market.slug, 'yes')).toMatchObject({ bid, ask });
  expect(await client.getSmartMoneyPrice(market.slug)).toMatchObject({ marketPrice: price });
  const { event } = market;
  // The last argument is the index of the winning outcome: 1 is 'No', as the event summary
  // confirms at the end.
  settleMarket(world.sandbox, market, 1);
  // With the market decided there is no quote left: bid and ask are null, not 0, whereas the depth
  // and the trade score do fall to 0.
  expect(await client.getSpreadMetrics(market.slug, 'yes')).toMatchObject({ bid: null, ask: null });
  expect(await client.getLiquidityDepth(market.slug, 'yes')).toMatchObject({ bidDepthUsd: 0, levels: 0 });
  expect(await client.getTradeScore(market.slug)).toMatchObject({ tradeScore: 0 });
  expect(await client.getUrgencyIndicator(market.slug)).toMatchObject({ level: 'CLOSED' });
  expect(await client.getAIEventSummary(event.slug)).toMatchObject({
    text: expect.stringContaining('was decided: No'),
  });
});

test('a verdict proves signals right or wrong, wherever they are counted', async () => {
  interface Replayed extends Shown {
    side: string;
    outcome: string;
    result: string;
    priceNow: number;
  }
  const traders = new TraderInsightsClient({ baseUrl });
  // Collects the whole replay, 100 signals at a time, following `nextOffset` until a page has
  // none. One page would not do, as the totals below are compared with figures for all signals.
  const replay = async () => {
    const signals: Replayed[] = [];
    let offset: number | undefined = 0;
    while (offset !== undefined) {
      const page: Page<Replayed> = await told(traders.getSignalReplay({ limit: 100, offset }));
      signals.push(...page.signals);
      offset = page.nextOffset;
    }
    return signals;
  };
  const accuracy = () => told<{ decided: number; correct: number }>(client.getSignalAccuracyStats());

  // Only an open signal can still change through a verdict, and for a BUY it is plain which
  // verdict proves it right: the outcome that was bought.
  const bought = (await replay()).find(({ side, result }) => side === 'BUY' && result === 'open');
  // `about` can be set only if `bought` was found, so the one check after it covers both.
  const about = bought && findMarket(world.sandbox, bought.conditionId);
  if (!about) throw new Error('Nothing is open');
  // Must be awaited before the settlement, or the comparison at the end would have no earlier
  // count.
  const before = await accuracy();
  // Settles in favour of what was bought: if that is the first outcome the index is 0, otherwise
  // 1. The signal must then read 'won' at a price of 1.
  settleMarket(world.sandbox, about, about.outcomes[0] === bought.outcome ? 0 : 1);

  const after = await replay();
  expect(after.find(({ id }) => id === bought.id)).toMatchObject({ result: 'won', priceNow: 1 });
  // Counted by hand from the replay: decided is whatever is no longer open, correct is what was
  // won. The accuracy figures must agree with both, though they come from the other client.
  const decided = after.filter(({ result }) => result !== 'open').length;
  const correct = after.filter(({ result }) => result === 'won').length;
  expect(await accuracy()).toMatchObject({ decided, correct });
  // Strictly greater, because at least the signal picked above has moved from open to decided.
  expect(decided).toBeGreaterThan(before.decided);
});

test('activities are paged by cursor, newest first, and filtered as asked', async () => {
  const seen: Shown[] = [];
  // Undefined asks for the first page, and null from the backend ends the loop. The option does
  // not accept null, hence the `?? undefined` in the call.
  let cursor: string | null | undefined;
  do {
    const asked = client.getActivities({ limit: 100, cursor: cursor ?? undefined });
    const page: Page<Shown> = await told(asked);
    seen.push(...page.activities);
    cursor = page.cursor;
  } while (cursor);
  const { total } = await told<{ total: number }>(client.getActivityStats());
  // Distinct ids are counted, so an activity repeated on two pages could not hide one that is
  // missing.
  expect(new Set(seen.map(({ id }) => id)).size).toBe(total);
  // `sort` works in place, so it gets a copy; otherwise `seen` would be compared with itself.
  // Activities with equal timestamps keep their order, as the sort is stable.
  expect(seen).toEqual([...seen].sort((one, other) => other.timestamp - one.timestamp));

  const whales = await told<Page<Shown & { trader: { winRate: number } }>>(
    client.getEnrichedActivities({
      minWinRate: 55,
      minSeverity: 'MEDIUM',
      timeRange: '24h',
      limit: 100,
    }),
  );
  // Without this, an empty answer would pass, since the loop below would check nothing.
  expect(whales.activities.length).toBeGreaterThan(0);
  for (const { timestamp, trader } of whales.activities) {
    expect(trader.winRate).toBeGreaterThanOrEqual(55);
    // 24 × 60 × 60 × 1000 = 86,400,000 milliseconds, the '24h' asked for, measured by the
    // sandbox's clock and not the machine's.
    expect(timestamp).toBeGreaterThanOrEqual(world.sandbox.now() - 86_400_000);
  }
});

test('what makes no sense is refused with its status', async () => {
  // The written type makes each entry a pair of promise and status; inference alone would give
  // arrays that mix the two. An unknown id in a batch of two was merely left out earlier, whereas
  // the batch of 51 is refused as a whole. The forged token needs a client of its own, as the
  // shared one has none.
  const refusals: [Promise<unknown>, number][] = [
    [client.getRiskAssessment('no-such-market'), 404],
    [client.getSpreadMetrics(market.id, 'Maybe'), 404],
    [client.getEfficiencyRankings({ sort: 'luck' }), 400],
    [client.getActivities({ cursor: 'elsewhere' }), 400],
    [client.getSignalAccuracyByType('luck'), 404],
    [client.getBatchEdgeScores(Array.from({ length: 51 }, String)), 400],
    [new InsightsClient({ baseUrl, token: 'forged' }).getInsightsHealth(), 401],
  ];
  for (const [answer, status] of refusals) await expect(answer).rejects.toMatchObject({ status });
});
