/*
 * Checks the insights client's answers against one another and against the state of a sandbox. One
 * sandbox and one client without a token are made before the tests and shared by them, so a
 * settled market or an advanced clock stays that way for later tests. Traders and markets are
 * therefore picked at run time through small helpers, and a test that needs a signed-in person
 * builds a client of its own.
 */
import { holdersOf } from '@sandbox/world/markets/marketViews.ts';
import { findMarket, isTrading, resolutionOf, settleMarket } from '@sandbox/world/markets/world.ts';
import { credit, predictionCash } from '@sandbox/world/money/holdings.ts';
import { issueAccessToken } from '@sandbox/world/people/people.ts';
import { placeOrder, redeem } from '@sandbox/world/venue/venueAccount.ts';
import { connectTrader, type Trader, told } from '../trader.fixture';
import { type EmergingWinner, TraderInsightsClient } from './TraderInsightsClient';

/** The analytics of people who trade, against the sandbox's world of markets and its crowd. */

const MINUTE = 60_000;
const baseUrl = 'http://localhost:8787';
let world: Trader;
let client: TraderInsightsClient;

beforeAll(() => {
  world = connectTrader();
  client = new TraderInsightsClient({ baseUrl });
});
afterAll(() => world.sandbox.disconnect());

interface MarketNames {
  conditionId: string;
  title: string;
}
/**
 * Holds just the fields that the tests read. `netProfitUsd` and `bayesian` may be missing, which
 * is why one test needs a trader who has both.
 */
interface Performance {
  data: {
    walletAddress: string;
    label: string;
    totalResolvedTrades: number;
    netProfitUsd?: number;
    bayesian?: { skillLevel: string; evPerTrade: number };
    intelligence: {
      activePositions: (MarketNames & { position: string; currentValue: number; investedUsd: number })[];
      summary: { activePositionsCount: number; activePositionsValue: number; totalUnrealizedPnl: number };
    };
  };
}
interface Highlights {
  best: (MarketNames & { outcome: string; realizedPnlUsd: number })[];
  worst: Highlights['best'];
}
/**
 * One shape for several lists: the rows come under `traders`, `wallets` or `signals`, depending on
 * the operation. The type promises all three, so read the one that belongs to the call.
 */
interface Page<Row> {
  total: number;
  hasMore: boolean;
  nextOffset?: number;
  traders: Row[];
  wallets: Row[];
  signals: Row[];
}

type Winner = EmergingWinner & { skillLevel: string };
/**
 * Keeps the order of the answer and sorts nothing, so "best" means first in the server's list.
 */
const bestTraders = async (limit: number) =>
  (await told<Page<Winner>>(client.getEmergingWinners({ limit }))).traders;

/**
 * Asks anew on each call. Settling a market may change who comes first, so a test should keep the
 * address it got.
 */
async function bestTrader(): Promise<Winner> {
  const [best] = await bestTraders(1);
  if (!best) throw new Error('Nobody wins');
  return best;
}

/** The best of those whose record lacks nothing. */
async function bestKnownTrader(): Promise<{ winner: Winner; record: Performance['data'] }> {
  // Asks for one record at a time and stops at the first complete one, after 20 at most. Comparing
  // with `undefined` lets a net profit of 0 count as known.
  for (const winner of await bestTraders(20)) {
    const { data: record } = await told<Performance>(client.getTraderPerformance(winner.walletAddress));
    if (record.netProfitUsd !== undefined && record.bayesian) return { winner, record };
  }
  throw new Error('Of nobody everything is known');
}

/**
 * The names of the client's public methods that return a promise. Each member maps to its own name
 * or to `never`, and indexing by all the keys joins what is left into a union. `never[]` as
 * arguments matches a method whatever its parameters are.
 */
type Operation = {
  [Name in keyof TraderInsightsClient]: TraderInsightsClient[Name] extends (
    ...args: never[]
  ) => Promise<unknown>
    ? Name
    : never;
}[keyof TraderInsightsClient];

test('every operation is answered about the trader, basket or market that it names', async () => {
  const { walletAddress: address } = await bestTrader();
  // Offset 1 skips the first row, so ranks begin at 2 and a full page of three ends at 4.
  const page = { limit: 3, offset: 1 };
  const market = world.market().conditionId;
  const ofTrader = { address };
  // As a `Record` over `Operation`, the table fails type checking when the client gains a method
  // that has no row here. Building it starts all the requests at once.
  const answers: Record<Operation, [answer: Promise<unknown>, expected: object]> = {
    getCopyScore: [client.getCopyScore(address), ofTrader],
    getPnlCurve: [client.getPnlCurve(address, { interval: '7d', fidelity: '6h' }), ofTrader],
    getTraderPerformance: [client.getTraderPerformance(address), { data: { walletAddress: address } }],
    getTraderHighlights: [
      client.getTraderHighlights(address, { limit: 2 }),
      { best: [{}, {}].map(() => expect.objectContaining({ realizedPnlUsd: expect.any(Number) })) },
    ],
    getWalletIntelligence: [client.getWalletIntelligence(address), ofTrader],
    getTraderProfile: [client.getTraderProfile(address), ofTrader],
    getTraderScore: [client.getTraderScore(address), { data: ofTrader }],
    classifyTrader: [client.classifyTrader(address), { ...ofTrader, traderClass: 'WINNER' }],
    getTraderDecay: [client.getTraderDecay(address), ofTrader],
    getTraderAlerts: [client.getTraderAlerts(address), ofTrader],
    getTrendingCategories: [client.getTrendingCategories({ limit: 1 }), { categories: [{ slug: 'sports' }] }],
    getTraderLeaderboard: [
      client.getTraderLeaderboard({ metric: 'roi', ...page }),
      { traders: [{ rank: 2 }, {}, {}] },
    ],
    getPolymarketLeaderboard: [
      client.getPolymarketLeaderboard({ category: 'SPORTS', timePeriod: 'WEEK', orderBy: 'VOL', ...page }),
      { traders: [{ rank: 2 }, { rank: 3 }, { rank: 4 }] },
    ],
    getHistoricalLeaderboard: [
      client.getHistoricalLeaderboard({ period: 'month', ...page }),
      { wallets: [{ rank: 2 }, {}, {}] },
    ],
    getCurrentPnlLeaderboard: [client.getCurrentPnlLeaderboard(page), { wallets: [{ rank: 2 }, {}, {}] }],
    getCombinedLeaderboard: [client.getCombinedLeaderboard(page), { wallets: [{ rank: 2 }, {}, {}] }],
    getEmergingWinners: [client.getEmergingWinners({ limit: 1 }), { traders: [{ walletAddress: address }] }],
    getDiscoveryPresets: [client.getDiscoveryPresets(), { presets: expect.any(Array) }],
    getDiscoveryFeed: [client.getDiscoveryFeed({ limit: 1 }), [{ address, tier: 'active' }]],
    getBaskets: [client.getBaskets(), { baskets: [{ id: 1 }, { id: 2 }, { id: 3 }] }],
    getBasket: [client.getBasket(2), { basket: { id: 2, category: 'sports' } }],
    getBasketConsensus: [client.getBasketConsensus(1, page), { consensus: [{}, {}, {}] }],
    getBasketSignals: [client.getBasketSignals(page), { signals: [{}, {}, {}] }],
    getSignalReplay: [
      client.getSignalReplay({ signalType: 'whale', ...page }),
      { signals: [{ type: 'whale' }, {}, {}] },
    ],
    getSignalThresholds: [client.getSignalThresholds(), { thresholds: expect.any(Array) }],
    getSmartMoneyPositions: [client.getSmartMoneyPositions(market), { conditionId: market }],
  };
  // `toMatchObject` ignores additional fields but wants arrays of equal length, so `[{}, {}, {}]`
  // asks for exactly three rows. Putting the answer under its name makes a failure tell which
  // operation it was.
  for (const [name, [answer, expected]] of Object.entries(answers)) {
    expect({ [name]: await answer }).toMatchObject({ [name]: expected });
  }
});

test('lists, scores, records and curves tell the same of one trader', async () => {
  const { winner, record } = await bestKnownTrader();
  const { walletAddress: address } = winner;
  const { skillLevel, evPerTrade, tradeCount } = winner;
  expect(await client.getTraderScore(address)).toMatchObject({
    data: { skillLevel, evPerTrade, tradeCount },
  });
  expect(record).toMatchObject({ totalResolvedTrades: tradeCount, bayesian: { skillLevel, evPerTrade } });

  const { activePositions, summary } = record.intelligence;
  expect(summary.activePositionsCount).toBe(activePositions.length);
  // Unrealized profit is value less cost, summed over the open positions: 120 for 100 and 45 for
  // 50 give 20 - 5 = 15.
  const sum = activePositions.reduce((total, one) => total + one.currentValue - one.investedUsd, 0);
  // Precision 0 accepts a difference below 0.5; the precision of 1 further down accepts one below
  // 0.05.
  expect(summary.totalUnrealizedPnl).toBeCloseTo(sum, 0);

  interface Curve {
    points: { t: number; p: number }[];
  }
  const { points } = await told<Curve>(client.getPnlCurve(address, { interval: '1d', fidelity: '1h' }));
  // The curve ends at the sandbox's present, in seconds where `now()` gives milliseconds, so the
  // clock must not be moved between the request and this check. Its last value is realized and
  // unrealized profit together.
  expect(points.at(-1)).toEqual({
    t: world.sandbox.now() / 1000,
    p: expect.closeTo((record.netProfitUsd ?? 0) + summary.totalUnrealizedPnl, 1),
  });
  // Naming a user narrows the leaderboard to that trader: one row, although the page has room for
  // five.
  const pnlOver = async (timePeriod: string) => {
    const page = { timePeriod, user: address, limit: 5, offset: 0 };
    const { traders } = await told<Page<{ pnl: number }>>(client.getPolymarketLeaderboard(page));
    expect(traders).toHaveLength(1);
    return traders[0]?.pnl;
  };
  // A day's profit is the rise of the one-day curve: from 200 to 260 it is 60. The profit of all
  // time is the last point itself.
  expect(await pnlOver('DAY')).toBeCloseTo((points.at(-1)?.p ?? 0) - (points[0]?.p ?? 0), 0);
  expect(await pnlOver('ALL')).toBeCloseTo(points.at(-1)?.p ?? 0, 0);
});

test('a verdict moves the position of whoever held the outcome into their record', async () => {
  const { sandbox } = world;
  const { walletAddress: address } = await bestTrader();
  const before = (await told<Performance>(client.getTraderPerformance(address))).data;
  // Takes the first position whose market the sandbox knows, is still trading and is not
  // `negRisk`.
  const held = before.intelligence.activePositions
    .map((position) => ({ position, market: findMarket(sandbox, position.conditionId) }))
    .find(({ market }) => market && isTrading(sandbox, market) && !market.negRisk);
  if (!held?.market) throw new Error('Nothing is held');
  const { market, position } = held;
  // The position carries the outcome's name, while the sandbox wants its index. A name other than
  // the first counts as index 1.
  const outcome = market.outcomes[0] === position.position ? 0 : 1;
  expect(holdersOf(sandbox, market, outcome).map(({ wallet }) => wallet)).toContain(address);
  expect(await client.getSmartMoneyPositions(market.conditionId)).toMatchObject({
    positions: expect.arrayContaining([
      expect.objectContaining({ address, outcome: position.position, valueUsd: position.currentValue }),
    ]),
  });

  // The verdict goes to the outcome that the trader holds, so the position wins and must appear
  // among the best below. The record in `before` has to be read ahead of this.
  settleMarket(sandbox, market, outcome);
  world.pass(MINUTE);
  const after = (await told<Performance>(client.getTraderPerformance(address))).data;
  expect(after.totalResolvedTrades).toBeGreaterThan(before.totalResolvedTrades);
  expect(after.intelligence.activePositions.map(({ conditionId }) => conditionId)).not.toContain(
    market.conditionId,
  );
  const { best, worst } = await told<Highlights>(client.getTraderHighlights(address, { limit: 50 }));
  expect(best).toContainEqual(expect.objectContaining({ conditionId: market.conditionId }));
  for (const { conditionId, outcome: name, realizedPnlUsd } of [...best, ...worst]) {
    const decided = findMarket(sandbox, conditionId);
    // Daily rounds of past weeks are known by their record alone.
    const resolution = decided && resolutionOf(sandbox, decided);
    // Profit must be above zero exactly when the named outcome won: if index 0 of Yes and No wins,
    // a Yes row has to be positive and a No row zero or less. Rows without a known resolution are
    // passed over.
    if (resolution) expect(decided.outcomes[resolution.winner] === name).toBe(realizedPnlUsd > 0);
  }
});

test('filters narrow the list of winners, pages do not overlap, and presets are filters', async () => {
  const all = await told<Page<EmergingWinner>>(client.getEmergingWinners({ limit: 100 }));
  const few = await told<Page<EmergingWinner & { sharpeRatio: number }>>(
    client.getEmergingWinners({
      maxTrades: 50,
      minWinRate: 0.5,
      minSharpe: 1,
      profitableOnly: true,
      limit: 100,
    }),
  );
  expect(few.total).toBeGreaterThan(0);
  // Strictly fewer, so that filters which were ignored would fail here.
  expect(few.total).toBeLessThan(all.total);
  for (const trader of few.traders) {
    expect(trader.tradeCount).toBeLessThanOrEqual(50);
    // The filter takes a fraction and the row holds a percentage: 0.5 asked for means 50 or more
    // here.
    expect(trader.winRate).toBeGreaterThanOrEqual(50);
    expect(trader.sharpeRatio).toBeGreaterThanOrEqual(1);
  }
  const rest = await told<Page<EmergingWinner>>(
    client.getEmergingWinners({ limit: 100, offset: all.nextOffset }),
  );
  const seen = [...all.traders, ...rest.traders].map(({ walletAddress }) => walletAddress);
  // A trader on both pages would count once in the set and leave it short of the total. Two pages
  // of 100 are read, so this holds for up to 200 winners.
  expect(new Set(seen).size).toBe(all.total);

  const { presets } = await told<{ presets: { id: string; filters: object }[] }>(
    client.getDiscoveryPresets(),
  );
  for (const { id, filters } of presets) {
    const chosen = await told<Page<EmergingWinner>>(client.getEmergingWinners({ preset: id }));
    expect(chosen.total).toBeGreaterThan(0);
    // A preset's published filters, sent by hand, must give the very same answer as its id, total
    // included.
    expect(chosen).toEqual(await client.getEmergingWinners(filters));
  }
});

test('people find their own record by their private id, and nobody else does', async () => {
  const { sandbox } = world;
  const { person, token } = sandbox.signIn();
  // This client carries the person's token, while the shared `client` has none; the last check
  // depends on that difference.
  const own = new TraderInsightsClient({ baseUrl, token });
  const market = world.market();
  credit(sandbox, person.id, predictionCash(), 1_000_000_000n);
  const tokenId = market.tokenIds[0];
  placeOrder(sandbox, person.id, { tokenId, side: 'BUY', price: 0.99, shares: 20 }, false);
  // An order alone puts nothing into the highlights; both lists stay empty until the market is
  // settled.
  expect(await own.getTraderHighlights(person.id)).toEqual({ best: [], worst: [] });
  // Index 0 is the outcome that was bought, so the shares win. Settling comes before redeeming.
  settleMarket(sandbox, market, 0);
  redeem(sandbox, person.id, tokenId);
  expect(await own.getTraderHighlights(person.id)).toMatchObject({
    best: [{ conditionId: market.conditionId, outcome: market.outcomes[0] }],
    worst: [],
  });
  // Answered with 404, the status that an unknown trader gets, so the reply does not tell that the
  // id exists.
  await expect(client.getTraderHighlights(person.id)).rejects.toMatchObject({ status: 404 });
});

test('a wallet with a public profile has the same record under both', async () => {
  const { traders } = await told<Page<{ proxyWallet: string; nuvraProfileId: string | null }>>(
    client.getPolymarketLeaderboard({ limit: 100, offset: 0 }),
  );
  const known = traders.find(({ nuvraProfileId }) => nuvraProfileId);
  if (!known?.nuvraProfileId) throw new Error('Nobody has a profile');
  const { proxyWallet, nuvraProfileId } = known;
  expect(await client.getTraderProfile(proxyWallet)).toMatchObject({ nuvraProfileId });
  expect(await client.getTraderHighlights(nuvraProfileId)).toEqual(
    await client.getTraderHighlights(proxyWallet),
  );
  // Some wallets must lack a profile, which shows that the field tells them apart.
  expect(traders.some((one) => one.nuvraProfileId === null)).toBe(true);
});

test('what makes no sense is refused, and a spent token is renewed', async () => {
  // A malformed address gives 400 and a well-formed but unknown one 404. The value with `../` must
  // be refused as an address and not lead to another operation. A win rate of 60 is out of range
  // because the filter is a fraction.
  const refusals: [Promise<unknown>, number, string][] = [
    [client.getTraderScore('nobody'), 400, 'INVALID_REQUEST'],
    [client.getTraderScore(`0x${'0'.repeat(40)}`), 404, 'NOT_FOUND'],
    [client.getTraderScore('../leaderboard'), 400, 'INVALID_REQUEST'],
    [client.getTraderLeaderboard({ metric: 'luck' }), 400, 'INVALID_REQUEST'],
    [client.getEmergingWinners({ minWinRate: 60 }), 400, 'INVALID_REQUEST'],
    [client.getBasket(9), 404, 'NOT_FOUND'],
  ];
  for (const [answer, status, code] of refusals) {
    await expect(answer).rejects.toMatchObject({ status, error: { code } });
  }

  const { sandbox } = world;
  const { person, token } = sandbox.signIn();
  // Lets the token from signing in run out, so that the first request below needs a new one.
  world.pass(10 * MINUTE);
  const onTokenRefresh = jest.fn(async () => issueAccessToken(sandbox, person));
  const signedIn = new TraderInsightsClient({ baseUrl, token, onTokenRefresh });
  await expect(signedIn.getBaskets()).resolves.toMatchObject({ baskets: [{}, {}, {}] });
  await expect(signedIn.getBaskets()).resolves.toBeDefined();
  // One refresh for two requests, called with the old token: had the client not kept the new one,
  // the second request would have asked again.
  expect(onTokenRefresh.mock.calls).toEqual([[token]]);
});
