import { discoveryPaths, segment } from '@/core/backendPaths';
import { joined, type Query } from '../transport/address';
import { parsePredictionsApiError, readJson } from '../transport/errors';
import type { UnifiedEvent } from '../unifiedRecords';
import type { MarketsExploreResponse, TagDiscovery } from './explore';
import {
  Hip4ContractError,
  type Hip4Envelope,
  type Hip4HistoryDto,
  type Hip4Interval,
  type Hip4OrderbookDto,
  type Hip4Page,
  type Hip4SideName,
  isHip4Envelope,
  isHip4EventDto,
  isHip4HistoryDto,
  isHip4OrderbookDto,
  isHip4Page,
} from './hip4Contract';
import type { MarketActivityTrades, MarketHolders, MarketOrderbook, MarketResolutions } from './marketDetail';
import { type ReadOptions, readPlainAnswer, sendCheckedRead, sendRead } from './reads';

export interface ListEventsParams {
  platform?: readonly string[];
  category?: string;
  status?: string;
  sort?: string;
  limit?: number;
  offset?: number;
  cursor?: string;
  /** ISO texts. */
  endDateMin?: string;
  endDateMax?: string;
  includeCombos?: boolean;
}

export interface EventsPage {
  data: UnifiedEvent[];
  hasMore: boolean;
  cursor?: string | null;
}

/** The search result; the backend may add fields. */
interface EventSearchResult {
  data: UnifiedEvent[];
  [field: string]: unknown;
}

interface SportsReadOptions extends ReadOptions {
  includeCombos?: boolean;
  /** "cards" asks for the short form of games. */
  view?: string;
  refresh?: boolean;
}

interface SportsPageOptions {
  view?: string;
  limit?: number;
  cursor?: string | null;
  locale?: string;
  utcOffsetMinutes?: number;
  includeCombos?: boolean;
}

type SportsHomeAnswer<Home> =
  { status: 'fresh'; body: Home; etag: string | null } | { status: 'unchanged'; etag: string | null };

/** A list filter of the combo screens; lists are joined by ",". */
export type ComboMarketsFilter = Readonly<
  Record<string, string | number | boolean | readonly string[] | null | undefined>
>;

const eventListQuery = ({ platform, ...params }: ListEventsParams): Query => ({
  platform: joined(platform),
  category: params.category,
  status: params.status,
  sort: params.sort,
  limit: params.limit,
  offset: params.offset,
  cursor: params.cursor,
  endDateMin: params.endDateMin,
  endDateMax: params.endDateMax,
  includeCombos: params.includeCombos,
});

const sportsQuery = ({ includeCombos, view, refresh }: SportsReadOptions): Query => ({
  includeCombos,
  view,
  refresh,
});

/**
 * The catalogue of prediction events: lists, search, market details, sports and the HIP-4 outcomes. Read
 * only, the same for everybody. Where a method has a type parameter, the caller names the shape it reads.
 */
export class DiscoveryClient {
  readonly #baseUrl: string;

  constructor(baseUrl: string) {
    this.#baseUrl = baseUrl;
  }

  listEvents(params: ListEventsParams = {}): Promise<EventsPage> {
    return this.request('/events', eventListQuery(params));
  }

  listMarkets<Answer = unknown>(params: ListEventsParams = {}): Promise<Answer> {
    return this.request('/markets', eventListQuery(params));
  }

  /** `id` is a unified event id; a venue slug may stand in the place of the venue's id. */
  getEvent(id: string, options: { includeCombos?: boolean } & ReadOptions = {}): Promise<UnifiedEvent> {
    const { includeCombos } = options;
    return this.request(discoveryPaths.event(id), { includeCombos }, options);
  }

  search(
    query: string,
    options: { platform?: readonly string[]; limit?: number; includeCombos?: boolean } & ReadOptions = {},
  ): Promise<EventSearchResult> {
    const { platform, limit, includeCombos } = options;
    const sent = { q: query, platform: joined(platform), limit, includeCombos };
    return this.request(discoveryPaths.search, sent, options);
  }

  getExplore(): Promise<MarketsExploreResponse> {
    return this.request(discoveryPaths.explore);
  }

  listTags<Answer = unknown>(
    params: {
      limit?: number;
      offset?: number;
      order?: string;
      ascending?: boolean;
      isCarousel?: boolean;
    } = {},
  ): Promise<Answer> {
    const { limit, offset, order, ascending, isCarousel } = params;
    return this.request('/predictions/tags', { limit, offset, order, ascending, isCarousel });
  }

  discoverTags(): Promise<TagDiscovery> {
    return this.request(discoveryPaths.tagDiscovery);
  }

  listComboMarkets<Answer = unknown>(
    filter: ComboMarketsFilter = {},
    options: ReadOptions = {},
  ): Promise<Answer> {
    const entries = Object.entries(filter).map(([name, value]) => [
      name,
      typeof value === 'object' && value !== null ? value.join(',') : value,
    ]);
    return this.request(discoveryPaths.comboMarkets, Object.fromEntries(entries), options);
  }

  /** `market` is the platform key, a colon and the market id. */
  getMarketOrderbook(market: string, options: ReadOptions = {}): Promise<MarketOrderbook> {
    return this.request(discoveryPaths.orderBook(market), undefined, options);
  }

  getMarketHolders(
    market: string,
    options: { limit?: number; minShares?: number } & ReadOptions = {},
  ): Promise<MarketHolders> {
    const { limit, minShares } = options;
    return this.request(discoveryPaths.holders(market), { limit, minShares }, options);
  }

  getMarketActivityTrades(
    conditionId: string,
    options: { limit?: number } & ReadOptions = {},
  ): Promise<MarketActivityTrades> {
    return this.request(discoveryPaths.trades(conditionId), { limit: options.limit }, options);
  }

  getMarketResolutions(
    selector: { eventId: string } | { conditionIds: readonly string[] },
    options: ReadOptions = {},
  ): Promise<MarketResolutions> {
    const query =
      'eventId' in selector ? { eventId: selector.eventId } : { conditionIds: joined(selector.conditionIds) };
    return this.request(discoveryPaths.resolutions, query, options);
  }

  getMarketSocialEvidence<Answer = unknown>(
    marketId: string,
    options: { holdersPerOutcome?: number; recentTrades?: number; postLimit?: number } & ReadOptions = {},
  ): Promise<Answer> {
    const { holdersPerOutcome, recentTrades, postLimit } = options;
    const path = `/predictions/polymarket/markets/${segment(marketId)}/social-evidence`;
    return this.request(path, { holdersPerOutcome, recentTrades, postLimit }, options);
  }

  /** Reads the sports home only when it differs from the revision that the caller holds. */
  async getSportsHome<Home = unknown>(
    options: { revision?: string } & ReadOptions = {},
  ): Promise<SportsHomeAnswer<Home>> {
    const headers: Record<string, string> =
      options.revision === undefined ? {} : { 'If-None-Match': `"${options.revision}"` };
    const response = await this.fetchSports('/api/sports/home', undefined, options, headers);
    const etag = response.headers.get('ETag');
    if (response.status === 304) return { status: 'unchanged', etag };
    if (!response.ok) throw await parsePredictionsApiError(response);
    return { status: 'fresh', body: await readJson<Home>(response), etag };
  }

  getSportsPage<Page = unknown>(slug: string, options: SportsPageOptions = {}): Promise<Page> {
    const { view, limit, cursor, locale, utcOffsetMinutes, includeCombos } = options;
    const query = { view, limit, cursor, locale, utcOffsetMinutes, includeCombos };
    return this.requestSports(`/pages/${segment(slug)}`, query);
  }

  getSportsDiscovery<Answer = unknown>(options: SportsReadOptions = {}): Promise<Answer> {
    return this.requestSports('/discover', sportsQuery(options), options);
  }

  getSportsHierarchy<Answer = unknown>(options: { refresh?: boolean } = {}): Promise<Answer> {
    return this.requestSports('/hierarchy', { refresh: options.refresh });
  }

  getLiveGames<Answer = { games: unknown[] }>(options: SportsReadOptions = {}): Promise<Answer> {
    return this.requestSports('/live', sportsQuery(options), options);
  }

  getUpcomingGames<Answer = { games: unknown[] }>(options: SportsReadOptions = {}): Promise<Answer> {
    return this.requestSports('/upcoming', sportsQuery(options), options);
  }

  getSportsGame<Game = unknown>(gameId: string, options: SportsReadOptions = {}): Promise<Game> {
    return this.requestSports(`/games/${segment(gameId)}`, sportsQuery(options), options);
  }

  /** `fields` "summary" asks for the league with at most `limit` games. */
  getLeagueDetail<League = unknown>(
    leagueId: string,
    options: { fields?: 'summary'; limit?: number; includeCombos?: boolean } & ReadOptions = {},
  ): Promise<League> {
    const { fields, limit, includeCombos } = options;
    return this.requestSports(`/leagues/${segment(leagueId)}`, { fields, limit, includeCombos }, options);
  }

  getHip4Events(options: { limit?: number; cursor?: string } & ReadOptions = {}): Promise<Hip4Page> {
    const { limit, cursor } = options;
    const check = (value: unknown): value is Hip4Page => isHip4Page(value, isHip4EventDto);
    return this.requestHip4(discoveryPaths.hip4Events, check, { limit, cursor }, options);
  }

  getHip4Orderbook(
    outcomeId: number | string,
    options: ReadOptions = {},
  ): Promise<Hip4Envelope<Hip4OrderbookDto>> {
    const check = (value: unknown): value is Hip4Envelope<Hip4OrderbookDto> =>
      isHip4Envelope(value, isHip4OrderbookDto) && String(value.data.outcomeId) === String(outcomeId);
    return this.requestHip4(`${this.hip4OutcomePath(outcomeId)}/orderbook`, check, undefined, options);
  }

  /** Candles of one side; times in milliseconds. */
  getHip4History(
    outcomeId: number | string,
    options: {
      side: Hip4SideName;
      interval: Hip4Interval;
      startTime: number;
      endTime: number;
    } & ReadOptions,
  ): Promise<Hip4Envelope<Hip4HistoryDto>> {
    const { side, interval, startTime, endTime } = options;
    const check = (value: unknown): value is Hip4Envelope<Hip4HistoryDto> =>
      isHip4Envelope(value, isHip4HistoryDto) &&
      String(value.data.outcomeId) === String(outcomeId) &&
      value.data.side === side &&
      value.data.interval === interval;
    const query = { side, interval, startTime, endTime };
    return this.requestHip4(`${this.hip4OutcomePath(outcomeId)}/history`, check, query, options);
  }

  /** The path of one HIP-4 outcome, below "/api/v1". */
  hip4OutcomePath(outcomeId: number | string): string {
    return discoveryPaths.hip4Outcome(outcomeId);
  }

  async request<Answer>(path: string, query?: Query, options?: ReadOptions): Promise<Answer> {
    return readPlainAnswer(await sendRead(`${this.#baseUrl}/api/v1${path}`, query, options));
  }

  async requestSports<Answer>(path: string, query?: Query, options?: ReadOptions): Promise<Answer> {
    return readPlainAnswer(await sendRead(`${this.#baseUrl}/api/sports${path}`, query, options));
  }

  async requestHip4<Answer>(
    path: string,
    check: (value: unknown) => value is Answer,
    query?: Query,
    options: ReadOptions = {},
  ): Promise<Answer> {
    const lost = 'HIP-4 request failed before a response was received.';
    const response = await sendCheckedRead(`${this.#baseUrl}/api/v1${path}`, query, options, lost);
    if (!response.ok) throw await parsePredictionsApiError(response);
    const body: unknown = await response.json().catch((failure: unknown) => {
      if (options.signal?.aborted) throw failure;
      return undefined;
    });
    if (!check(body)) throw new Hip4ContractError();
    return body;
  }

  /** `path` carries its own "/api" prefix; the answer is returned whatever its status. */
  fetchSports(
    path: string,
    query?: Query,
    options: ReadOptions = {},
    headers: Record<string, string> = {},
  ): Promise<Response> {
    const lost = `${path} failed before a response was received.`;
    return sendCheckedRead(`${this.#baseUrl}${path}`, query, options, lost, headers);
  }
}

let discovery: DiscoveryClient | undefined;

/** The one discovery client of the process; only the first call needs the address. */
export function getDiscovery(baseUrl?: string): DiscoveryClient {
  if (!discovery) {
    if (!baseUrl) throw new Error('getDiscovery(): baseUrl is required on first call');
    discovery = new DiscoveryClient(baseUrl);
  }
  return discovery;
}
