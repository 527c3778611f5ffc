/*
 * Asks the backend about traders, leaderboards, baskets and signals, with GET requests only.
 * Public methods name the options for the query and end in `#get`, which resolves a sender and
 * sends; questions about one trader pass through `#trader` first. Answers go back unread except in
 * `getDiscoveryFeed`, which checks a list of winners and reshapes it. When a token is refused,
 * `#renewToken` asks the callback for another and, where no session supplies tokens, keeps it for
 * later calls.
 */
import { segment } from '@/core/backendPaths';
import { isRecord } from '@/core/records';
import type { Query } from '../transport/address';
import { withHttpFacts } from '../transport/errors';
import { InsightsConnection, type InsightsOptions } from './insightsRequest';

interface TraderInsightsOptions extends InsightsOptions {
  /** Renews the token that a request was refused with. */
  onTokenRefresh?: (refusedToken?: string) => Promise<string>;
}

interface PageParams {
  limit?: number;
  offset?: number;
}

export interface EmergingWinnersParams extends PageParams {
  minTrades?: number;
  maxTrades?: number;
  sort?: string;
  skillLevel?: string;
  category?: string;
  minEvPerTrade?: number;
  decayStatus?: string;
  growthType?: string;
  minMultiplier?: number;
  depositTier?: string;
  minSharpe?: number;
  minSortino?: number;
  minWinRate?: number;
  minStreak?: number;
  activeWithin?: string | number;
  profitableOnly?: boolean;
  excludeBots?: boolean;
  hasProfile?: boolean;
  preset?: string;
}

export interface EmergingWinner {
  walletAddress: string;
  winRate: number;
  evPerTrade: number;
  tradeCount: number;
  lastTradeAt: string | number | null;
  confidence: { pointEstimate: number };
}

/**
 * Literal types such as `0`, `null` and 'active' mark the fields that `getDiscoveryFeed` fills
 * with constants, because `EmergingWinner` has no source for them.
 */
interface DiscoveryFeedItem {
  address: string;
  displayName: null;
  tier: 'active';
  winRate: number;
  roi: 0;
  netProfitUsd: number;
  totalTrades: number;
  activePositions: 0;
  avgPosition: 0;
  lastActiveAt: EmergingWinner['lastTradeAt'];
  categories: string[];
  score: number;
}

interface PolymarketLeaderboardParams {
  limit: number;
  offset: number;
  category?: string;
  timePeriod?: string;
  orderBy?: string;
  user?: string;
  userName?: string;
}

/**
 * Analytics of people who trade: their records, leaderboards, baskets and signals. Answers are handed on as
 * the backend sends them: the caller reads them by a schema.
 */
export class TraderInsightsClient extends InsightsConnection {
  readonly #onTokenRefresh: TraderInsightsOptions['onTokenRefresh'];

  constructor(options: TraderInsightsOptions) {
    super(options);
    this.#onTokenRefresh = options.onTokenRefresh;
  }

  getCopyScore(address: string): Promise<unknown> {
    return this.#trader(address, 'copy-score');
  }
  getPnlCurve(
    address: string,
    params: { interval?: string; fidelity?: number | string } = {},
  ): Promise<unknown> {
    return this.#trader(address, 'pnl-curve', { interval: params.interval, fidelity: params.fidelity });
  }
  getTraderPerformance(address: string): Promise<unknown> {
    return this.#trader(address, 'performance');
  }
  getTraderHighlights(address: string, params: { limit?: number } = {}): Promise<unknown> {
    return this.#trader(address, 'highlights', { limit: params.limit });
  }
  getWalletIntelligence(address: string): Promise<unknown> {
    return this.#trader(address, 'intelligence');
  }
  getTraderProfile(address: string): Promise<unknown> {
    return this.#trader(address, 'profile');
  }
  getTraderScore(address: string): Promise<unknown> {
    return this.#trader(address, 'score');
  }
  classifyTrader(address: string): Promise<unknown> {
    return this.#trader(address, 'classify');
  }
  getTraderDecay(address: string): Promise<unknown> {
    return this.#trader(address, 'decay');
  }
  getTraderAlerts(address: string): Promise<unknown> {
    return this.#trader(address, 'alerts');
  }

  getTrendingCategories(params: { limit?: number } = {}): Promise<unknown> {
    return this.#get('/v1/categories/trending', { limit: params.limit });
  }
  getTraderLeaderboard(params: { metric?: string } & PageParams = {}): Promise<unknown> {
    return this.#get('/v1/traders/leaderboard', { metric: params.metric, ...page(params) });
  }
  async getPolymarketLeaderboard(params: PolymarketLeaderboardParams): Promise<unknown> {
    const { category, timePeriod, orderBy, limit, offset, user, userName } = params;
    // The types demand both, but an untyped caller can still leave one out. Comparing with
    // undefined lets 0 through, and as the method is async the error arrives as a rejection,
    // before any request is made.
    if (limit === undefined || offset === undefined) throw new Error('limit and offset are required');
    const query = { category, timePeriod, orderBy, limit, offset, user, userName };
    return this.#get('/v1/traders/polymarket-leaderboard', query);
  }
  getHistoricalLeaderboard(params: { period?: string } & PageParams = {}): Promise<unknown> {
    return this.#get('/v1/leaderboards/historical', { ...page(params), period: params.period });
  }
  getCurrentPnlLeaderboard(params: PageParams = {}): Promise<unknown> {
    return this.#get('/v1/leaderboards/current-pnl', page(params));
  }
  getCombinedLeaderboard(params: PageParams = {}): Promise<unknown> {
    return this.#get('/v1/leaderboards/combined', page(params));
  }

  getEmergingWinners(params: EmergingWinnersParams = {}): Promise<unknown> {
    // Options are mapped one by one, so a new one must be added here as well as in the type.
    // Undefined ones are left out while 0 and false are sent: `{ limit: 0, maxTrades: 200,
    // profitableOnly: false }` gives `?limit=0&max_trades=200&profitable_only=false`.
    return this.#get('/v1/traders/emerging-winners', {
      limit: params.limit,
      offset: params.offset,
      min_trades: params.minTrades,
      max_trades: params.maxTrades,
      sort: params.sort,
      skill_level: params.skillLevel,
      category: params.category,
      min_ev_per_trade: params.minEvPerTrade,
      decay_status: params.decayStatus,
      growth_type: params.growthType,
      min_multiplier: params.minMultiplier,
      deposit_tier: params.depositTier,
      min_sharpe: params.minSharpe,
      min_sortino: params.minSortino,
      min_win_rate: params.minWinRate,
      min_streak: params.minStreak,
      active_within: params.activeWithin,
      profitable_only: params.profitableOnly,
      exclude_bots: params.excludeBots,
      has_profile: params.hasProfile,
      preset: params.preset,
    });
  }
  getDiscoveryPresets(): Promise<unknown> {
    return this.#get('/v1/traders/discovery/presets');
  }
  async getDiscoveryFeed(params: { limit?: number } = {}): Promise<DiscoveryFeedItem[]> {
    const answer = await this.getEmergingWinners({ limit: params.limit });
    // The profit is calculated, not reported: an `evPerTrade` of 2.5 over 4 trades gives 10. The
    // zeros, the null and the empty category list are fixed fillers and say nothing about the
    // trader.
    return readWinners(answer).map((trader) => ({
      address: trader.walletAddress,
      displayName: null,
      tier: 'active',
      winRate: trader.winRate,
      roi: 0,
      netProfitUsd: trader.evPerTrade * trader.tradeCount,
      totalTrades: trader.tradeCount,
      activePositions: 0,
      avgPosition: 0,
      lastActiveAt: trader.lastTradeAt,
      categories: [],
      score: trader.confidence.pointEstimate,
    }));
  }

  getBaskets(): Promise<unknown> {
    return this.#get('/v1/baskets');
  }
  getBasket(id: string | number): Promise<unknown> {
    return this.#get(`/v1/baskets/${segment(id)}`);
  }
  getBasketConsensus(id: string | number, params: PageParams = {}): Promise<unknown> {
    return this.#get(`/v1/baskets/${segment(id)}/consensus`, page(params));
  }
  getBasketSignals(params: PageParams = {}): Promise<unknown> {
    return this.#get('/v1/baskets/signals', page(params));
  }
  getSignalReplay(params: { signalType?: string } & PageParams = {}): Promise<unknown> {
    return this.#get('/v1/signals/replay', { ...page(params), signal_type: params.signalType });
  }
  getSignalThresholds(): Promise<unknown> {
    return this.#get('/v1/signals/thresholds');
  }
  getSmartMoneyPositions(marketId: string): Promise<unknown> {
    return this.#get(`/v1/markets/${segment(marketId)}/smart-money-positions`);
  }

  /**
   * Encodes the address but not `part`, which the callers pass as a literal: '../admin?x' with
   * 'profile' becomes `/v1/traders/..%2Fadmin%3Fx/profile`.
   */
  #trader(address: string, part: string, query?: Query): Promise<unknown> {
    return this.#get(`/v1/traders/${segment(address)}/${part}`, query);
  }

  async #get(path: string, query?: Query): Promise<unknown> {
    // `#renewToken` is handed over, not called. The tests see it run after a 401, and the request
    // made a second time.
    const sender = await this.resolveSender((refused) => this.#renewToken(refused));
    const request = { method: 'GET', path, query, sender } as const;
    // The paths here already start with `/v1`, hence a shorter prefix than in `InsightsClient`.
    // The fallback also differs: `error` is an object with a code, not a bare text.
    return await this.send('/api', request, (message) => ({ error: { code: 'UNKNOWN', message } }));
  }

  /**
   * Gives the token to try after a refusal, or null when the client was built without a callback.
   */
  async #renewToken(refused: string): Promise<string | null> {
    if (!this.#onTokenRefresh) return null;
    // An empty refused token is passed as undefined, so the callback never receives an empty
    // string.
    const renewed = await this.#onTokenRefresh(refused || undefined).catch((failure: unknown) => {
      // The failure of the callback keeps its own message but gains the facts of the refusal that
      // led to it, so callers still see status 401.
      throw withHttpFacts(failure, { status: 401, code: 'INVALID_ACCESS_TOKEN', responseObserved: true });
    });
    // With `getAccessToken` set, `resolveToken` does not read `token`, so storing it would have no
    // effect. Without it, the next call would send the refused token again if this line were
    // missing.
    if (!this.getAccessToken) this.token = renewed;
    return renewed;
  }
}

/**
 * Copies just the two paging fields, so a caller's other options do not slip into the query under
 * unmapped names: `signalType` is sent as `signal_type` alone.
 */
const page = ({ limit, offset }: PageParams): Query => ({ limit, offset });

/** The traders of an emerging-winners answer, which must at least be records with a confidence. */
function readWinners(answer: unknown): EmergingWinner[] {
  const traders = isRecord(answer) ? answer.traders : undefined;
  // One malformed entry rejects the whole list; it is not dropped silently. `every` holds for an
  // empty array, so an answer with no winners is valid and gives an empty feed.
  if (Array.isArray(traders) && traders.every((one) => isRecord(one) && isRecord(one.confidence))) {
    return traders;
  }
  // The server did answer, only not in a usable form, hence 502 with `responseObserved: true`. The
  // thrown body has the same `error.code` and `error.message` as the fallback in `#get`, so
  // callers can read both alike.
  const error = { code: 'INVALID_RESPONSE', message: 'The list of traders could not be read.' };
  throw withHttpFacts({ error }, { status: 502, code: error.code, responseObserved: true });
}
