/*
 * Turns each analytics question into one backend call and hands the answer back as `unknown`,
 * unread. The public arrow fields only choose a path and name the options for the query;
 * `#market`, `#get` and `#post` lead to `#request`, the single place where a sender is resolved
 * and the call goes out under `/api/v1`. Token lookup, sending and the shaping of errors come from
 * `InsightsConnection`, which also holds the only state.
 */
import { segment } from '@/core/backendPaths';
import { joined, type Query } from '../transport/address';
import { InsightsConnection } from './insightsRequest';

type List = readonly string[];

/**
 * What is left undefined does not reach the address. Each list travels as one comma-joined value,
 * not as repeated parameters.
 */
interface EnrichedActivitiesParams {
  limit?: number;
  offset?: number;
  types?: List;
  marketIds?: List;
  conditionIds?: List;
  minSeverity?: number | string;
  minAlphaScore?: number;
  since?: string | number;
  traderTiers?: List;
  timeRange?: string;
  minPositionSize?: number;
  alphaSignals?: List;
  minWinRate?: number;
}

/** Market intelligence: analytics of markets and events, smart money, written summaries and signals. */
export class InsightsClient extends InsightsConnection {
  /**
   * Being arrow fields and not prototype methods, these keep `this` bound when one is passed on
   * detached, for instance as a callback.
   */
  getMarketIntelligence = (marketId: string) => this.#market(marketId, 'intelligence');
  /**
   * `part` needs its own `segment` call because `#market` encodes only the id: 'a/b' with 'YES'
   * gives `/market/a%2Fb/liquidity/YES`.
   */
  getLiquidityDepth = (marketId: string, part: string) =>
    this.#market(marketId, `liquidity/${segment(part)}`);
  getSpreadMetrics = (marketId: string, part: string) => this.#market(marketId, `spread/${segment(part)}`);
  getTradeScore = (marketId: string) => this.#market(marketId, 'trade-score');
  getRiskAssessment = (marketId: string) => this.#market(marketId, 'risk');
  getUrgencyIndicator = (marketId: string) => this.#market(marketId, 'urgency');
  getSmartMoneyDirection = (marketId: string) => this.#market(marketId, 'smart-money-direction');
  getMarketBadges = (marketId: string) => this.#market(marketId, 'badges');
  getEdgeScore = (marketId: string) => this.#market(marketId, 'edge-score');
  getMarketAlpha = (marketId: string) => this.#market(marketId, 'alpha');
  getMarketOrderbook = (marketId: string) => this.#market(marketId, 'orderbook');
  getMarketDetail = (marketId: string) => this.#market(marketId, 'detail');

  /**
   * The path now starts with the plural `/markets/`, which `#market` does not build, so these go
   * straight to `#get` and must encode the id themselves.
   */
  getMarketSmartMoney = (marketId: string) => this.#get(`/markets/${segment(marketId)}/smart-money`);
  getSmartMoneyPrice = (marketId: string) => this.#get(`/markets/${segment(marketId)}/smart-money-price`);
  getMarketSignals = (marketId: string, params: { limit?: number; type?: string } = {}) =>
    this.#get(`/markets/${segment(marketId)}/signals`, { limit: params.limit, type: params.type });
  getMarketActivities = (marketId: string, params: { limit?: number; type?: string } = {}) =>
    this.#get(`/markets/${segment(marketId)}/activities`, { limit: params.limit, type: params.type });

  getEfficiencyRankings = (params: { limit?: number; sort?: string } = {}) =>
    this.#get('/markets/efficiency-rankings', { limit: params.limit, sort: params.sort });
  getVolumeAnomalies = (params: { limit?: number; minAnomaly?: number } = {}) =>
    this.#get('/markets/volume-anomalies', { limit: params.limit, min_anomaly: params.minAnomaly });
  getMarketTiers = (params: { limit?: number } = {}) => this.#get('/markets/tiers', { limit: params.limit });
  getScreener = (
    params: { tier?: string; minVolume?: number; maxEndDate?: string; limit?: number; offset?: number } = {},
  ) =>
    this.#get('/markets/screener', {
      tier: params.tier,
      min_volume: params.minVolume,
      max_end_date: params.maxEndDate,
      limit: params.limit,
      offset: params.offset,
    });
  getBatchEdgeScores = (conditionIds: List) => this.#post('/markets/edge-scores', { conditionIds });

  getEventSmartMoney = (id: string) => this.#get(`/events/${segment(id)}/smart-money`);
  getEventIntelligence = (id: string) => this.#get(`/events/${segment(id)}/intelligence`);
  getBatchEventSmartMoney = (conditionIds: List) => this.#post('/events/smart-money', { conditionIds });
  /**
   * Singular `/event/`, unlike the plural of its neighbours, so a shared prefix for event calls
   * would change this address.
   */
  getEventAlpha = (id: string) => this.#get(`/event/${segment(id)}/alpha`);

  getWhalePositions = (params: { limit?: number } = {}) =>
    this.#get('/smart-money/whales', { limit: params.limit });
  getTopTraders = (params: { limit?: number } = {}) =>
    this.#get('/smart-money/top-traders', { limit: params.limit });
  getSmartMoneyForMarket = (id: string) => this.#get(`/smart-money/market/${segment(id)}`);
  getConcentrationMetrics = (id: string) => this.#get(`/smart-money/concentration/${segment(id)}`);

  getAIMarketSummary = (marketId: string) => this.#post('/ai/market-summary', { marketId });
  getAITrendExplanation = (marketId: string) => this.#post('/ai/trend-explanation', { marketId });
  getAIRiskFactors = (marketId: string) => this.#post('/ai/risk-factors', { marketId });
  getAIResolutionAnalysis = (marketId: string) => this.#post('/ai/resolution-analysis', { marketId });
  getAIEventSummary = (eventId: string) => this.#post('/ai/event-summary', { eventId });

  /**
   * `cursor` comes from the page before; without it the first page is asked for. `minPriority` is
   * sent as `min_priority` here, but under its own name by `getSignalsFeed`.
   */
  getActivities = (params: { limit?: number; cursor?: string; types?: List; minPriority?: number } = {}) =>
    this.#get('/activities', {
      limit: params.limit,
      cursor: params.cursor,
      types: joined(params.types),
      min_priority: params.minPriority,
    });
  getActivityStats = () => this.#get('/activities/stats');
  getActivity = (id: string) => this.#get(`/activities/${segment(id)}`);
  /**
   * Here the query names equal the option names and only the lists are converted. Switching to
   * snake case, as in `getScreener`, would change what is sent.
   */
  getEnrichedActivities = (params: EnrichedActivitiesParams = {}) =>
    this.#get('/enriched-activities', {
      limit: params.limit,
      offset: params.offset,
      types: joined(params.types),
      marketIds: joined(params.marketIds),
      conditionIds: joined(params.conditionIds),
      minSeverity: params.minSeverity,
      minAlphaScore: params.minAlphaScore,
      since: params.since,
      traderTiers: joined(params.traderTiers),
      timeRange: params.timeRange,
      minPositionSize: params.minPositionSize,
      alphaSignals: joined(params.alphaSignals),
      minWinRate: params.minWinRate,
    });

  getSignalsFeed = (params: { limit?: number; minPriority?: number; signalTypes?: List } = {}) =>
    this.#get('/signals/feed', {
      limit: params.limit,
      minPriority: params.minPriority,
      signalTypes: joined(params.signalTypes),
    });
  getSignalAccuracyStats = () => this.#get('/signals/accuracy/stats');
  getSignalAccuracyTop = () => this.#get('/signals/accuracy/top');
  getSignalAccuracyByType = (type: string) => this.#get(`/signals/accuracy/${segment(type)}`);
  getSignalBacktest = () => this.#get('/signals/backtest');
  getSignal = (id: string) => this.#get(`/signals/${segment(id)}`);
  getInsightsHealth = () => this.#get('/health');

  /**
   * `part` goes into the path as it stands, so a caller must encode whatever in it is not a
   * literal.
   */
  #market(marketId: string, part: string): Promise<unknown> {
    return this.#get(`/market/${segment(marketId)}/${part}`);
  }

  #get(path: string, query?: Query): Promise<unknown> {
    return this.#request('GET', path, query);
  }

  #post(path: string, body: object): Promise<unknown> {
    return this.#request('POST', path, undefined, body);
  }

  async #request(method: 'GET' | 'POST', path: string, query?: Query, body?: object): Promise<unknown> {
    // The sender is settled first, so a failed token lookup or a change of user rejects before
    // anything is sent. No renewal callback is passed, unlike in `TraderInsightsClient`.
    const sender = await this.resolveSender();
    // `as const` keeps 'include' a literal, which `InsightsRequest` demands; a plain string would
    // not type-check. The tests see `credentials` go out only when there is no token.
    const request = { method, path, query, body, sender, credentials: 'include' } as const;
    // The fallback stands in when a refusal has no readable body: the status text 'Broken' is then
    // thrown as `{ error: 'Broken' }`.
    return await this.send('/api/v1', request, (error) => ({ error }));
  }
}
