import { segment } from '@/core/backendPaths';
import { joined, type Query } from '../transport/address';
import { readJson, readThrownBody } from '../transport/errors';
import { InsightsConnection } from './insightsRequest';

type List = readonly string[];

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
  getMarketIntelligence = <Answer = unknown>(marketId: string) =>
    this.#market<Answer>(marketId, 'intelligence');
  getLiquidityDepth = <Answer = unknown>(marketId: string, part: string) =>
    this.#market<Answer>(marketId, `liquidity/${segment(part)}`);
  getSpreadMetrics = <Answer = unknown>(marketId: string, part: string) =>
    this.#market<Answer>(marketId, `spread/${segment(part)}`);
  getTradeScore = <Answer = unknown>(marketId: string) => this.#market<Answer>(marketId, 'trade-score');
  getRiskAssessment = <Answer = unknown>(marketId: string) => this.#market<Answer>(marketId, 'risk');
  getUrgencyIndicator = <Answer = unknown>(marketId: string) => this.#market<Answer>(marketId, 'urgency');
  getSmartMoneyDirection = <Answer = unknown>(marketId: string) =>
    this.#market<Answer>(marketId, 'smart-money-direction');
  getMarketBadges = <Answer = unknown>(marketId: string) => this.#market<Answer>(marketId, 'badges');
  getEdgeScore = <Answer = unknown>(marketId: string) => this.#market<Answer>(marketId, 'edge-score');
  getMarketAlpha = <Answer = unknown>(marketId: string) => this.#market<Answer>(marketId, 'alpha');
  getMarketOrderbook = <Answer = unknown>(marketId: string) => this.#market<Answer>(marketId, 'orderbook');
  getMarketDetail = <Answer = unknown>(marketId: string) => this.#market<Answer>(marketId, 'detail');

  getMarketSmartMoney = <Answer = unknown>(marketId: string) =>
    this.#get<Answer>(`/markets/${segment(marketId)}/smart-money`);
  getSmartMoneyPrice = <Answer = unknown>(marketId: string) =>
    this.#get<Answer>(`/markets/${segment(marketId)}/smart-money-price`);
  getMarketSignals = <Answer = unknown>(marketId: string, params: { limit?: number; type?: string } = {}) =>
    this.#get<Answer>(`/markets/${segment(marketId)}/signals`, { limit: params.limit, type: params.type });
  getMarketActivities = <Answer = unknown>(
    marketId: string,
    params: { limit?: number; type?: string } = {},
  ) =>
    this.#get<Answer>(`/markets/${segment(marketId)}/activities`, { limit: params.limit, type: params.type });

  getEfficiencyRankings = <Answer = unknown>(params: { limit?: number; sort?: string } = {}) =>
    this.#get<Answer>('/markets/efficiency-rankings', { limit: params.limit, sort: params.sort });
  getVolumeAnomalies = <Answer = unknown>(params: { limit?: number; minAnomaly?: number } = {}) =>
    this.#get<Answer>('/markets/volume-anomalies', { limit: params.limit, min_anomaly: params.minAnomaly });
  getMarketTiers = <Answer = unknown>(params: { limit?: number } = {}) =>
    this.#get<Answer>('/markets/tiers', { limit: params.limit });
  getScreener = <Answer = unknown>(
    params: { tier?: string; minVolume?: number; maxEndDate?: string; limit?: number; offset?: number } = {},
  ) =>
    this.#get<Answer>('/markets/screener', {
      tier: params.tier,
      min_volume: params.minVolume,
      max_end_date: params.maxEndDate,
      limit: params.limit,
      offset: params.offset,
    });
  getBatchEdgeScores = <Answer = unknown>(conditionIds: List) =>
    this.#post<Answer>('/markets/edge-scores', { conditionIds });

  getEventSmartMoney = <Answer = unknown>(id: string) =>
    this.#get<Answer>(`/events/${segment(id)}/smart-money`);
  getEventIntelligence = <Answer = unknown>(id: string) =>
    this.#get<Answer>(`/events/${segment(id)}/intelligence`);
  getBatchEventSmartMoney = <Answer = unknown>(conditionIds: List) =>
    this.#post<Answer>('/events/smart-money', { conditionIds });
  getEventAlpha = <Answer = unknown>(id: string) => this.#get<Answer>(`/event/${segment(id)}/alpha`);

  getWhalePositions = <Answer = unknown>(params: { limit?: number } = {}) =>
    this.#get<Answer>('/smart-money/whales', { limit: params.limit });
  getTopTraders = <Answer = unknown>(params: { limit?: number } = {}) =>
    this.#get<Answer>('/smart-money/top-traders', { limit: params.limit });
  getSmartMoneyForMarket = <Answer = unknown>(id: string) =>
    this.#get<Answer>(`/smart-money/market/${segment(id)}`);
  getConcentrationMetrics = <Answer = unknown>(id: string) =>
    this.#get<Answer>(`/smart-money/concentration/${segment(id)}`);

  getAIMarketSummary = <Answer = unknown>(marketId: string) =>
    this.#post<Answer>('/ai/market-summary', { marketId });
  getAITrendExplanation = <Answer = unknown>(marketId: string) =>
    this.#post<Answer>('/ai/trend-explanation', { marketId });
  getAIRiskFactors = <Answer = unknown>(marketId: string) =>
    this.#post<Answer>('/ai/risk-factors', { marketId });
  getAIResolutionAnalysis = <Answer = unknown>(marketId: string) =>
    this.#post<Answer>('/ai/resolution-analysis', { marketId });
  getAIEventSummary = <Answer = unknown>(eventId: string) =>
    this.#post<Answer>('/ai/event-summary', { eventId });

  getActivities = <Answer = unknown>(
    params: { limit?: number; cursor?: string; types?: List; minPriority?: number } = {},
  ) =>
    this.#get<Answer>('/activities', {
      limit: params.limit,
      cursor: params.cursor,
      types: joined(params.types),
      min_priority: params.minPriority,
    });
  getActivityStats = <Answer = unknown>() => this.#get<Answer>('/activities/stats');
  getActivity = <Answer = unknown>(id: string) => this.#get<Answer>(`/activities/${segment(id)}`);
  getEnrichedActivities = <Answer = unknown>(params: EnrichedActivitiesParams = {}) =>
    this.#get<Answer>('/enriched-activities', {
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

  getSignalsFeed = <Answer = unknown>(
    params: { limit?: number; minPriority?: number; signalTypes?: List } = {},
  ) =>
    this.#get<Answer>('/signals/feed', {
      limit: params.limit,
      minPriority: params.minPriority,
      signalTypes: joined(params.signalTypes),
    });
  getSignalAccuracyStats = <Answer = unknown>() => this.#get<Answer>('/signals/accuracy/stats');
  getSignalAccuracyTop = <Answer = unknown>() => this.#get<Answer>('/signals/accuracy/top');
  getSignalAccuracyByType = <Answer = unknown>(type: string) =>
    this.#get<Answer>(`/signals/accuracy/${segment(type)}`);
  getSignalBacktest = <Answer = unknown>() => this.#get<Answer>('/signals/backtest');
  getSignal = <Answer = unknown>(id: string) => this.#get<Answer>(`/signals/${segment(id)}`);
  getInsightsHealth = <Answer = unknown>() => this.#get<Answer>('/health');

  #market<Answer>(marketId: string, part: string): Promise<Answer> {
    return this.#get(`/market/${segment(marketId)}/${part}`);
  }

  #get<Answer>(path: string, query?: Query): Promise<Answer> {
    return this.#request('GET', path, query);
  }

  #post<Answer>(path: string, body: object): Promise<Answer> {
    return this.#request('POST', path, undefined, body);
  }

  async #request<Answer>(
    method: 'GET' | 'POST',
    path: string,
    query?: Query,
    body?: object,
  ): Promise<Answer> {
    const { token } = await this.resolveSender();
    const cookies: RequestInit = token ? {} : { credentials: 'include' };
    const response = await this.send('/api/v1', { method, path, query, body }, token, cookies);
    if (response.ok) return readJson(response);
    throw await readThrownBody(response, { error: response.statusText });
  }
}
