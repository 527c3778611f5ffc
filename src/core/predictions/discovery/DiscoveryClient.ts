/*
 * Reads the prediction catalogue over HTTP and turns the answers into checked records, or hands
 * them on unchecked as unknown. A public method picks its query fields, builds a path and goes
 * through one of four senders: request for "/api/v1", requestSports for "/api/sports", requestHip4
 * for answers that must match what was asked, and fetchSports where the caller needs the status
 * and headers. Lists of events drop the items that cannot be read instead of failing whole. An
 * instance holds nothing but its base address, and getDiscovery keeps one instance for the whole
 * process.
 */
import * as v from 'valibot';
import { discoveryPaths, segment } from '@/core/backendPaths';
import { Flag, IdText, orNull, validItems } from '@/core/schemas';
import { readAnswer } from '@/core/sdk/readAnswer';
import { joined, type Query } from '../transport/address';
import { parsePredictionsApiError, readJson } from '../transport/errors';
import { FreshEventRecord, type UnifiedEvent } from '../unifiedRecords';
import { MarketsExploreResponse, TagDiscovery } from './explore';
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
import { type ReadOptions, readPlainAnswer, sendCheckedRead, sendRead } from './reads';

/**
 * Shared by listEvents and listMarkets, which send the same filters to different paths.
 */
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

/**
 * Reads in two steps: first the page with its items still unknown, then each item by itself. That
 * way the count of what was sent is still known after unreadable events are gone: of 20 sent with
 * 2 unreadable, data holds 18 and received says 20. A caller that pages by offset has to move on
 * by received, or it would get the last two again.
 */
const EventsPage = v.pipe(
  v.object({ data: v.array(v.unknown()), hasMore: Flag, cursor: orNull(IdText) }),
  v.transform(({ data, ...page }) => ({
    ...page,
    data: v.parse(validItems(FreshEventRecord), data),
    /** How many the server sent, with those that could not be read: the next page begins after them. */
    received: data.length,
  })),
);
/**
 * The schema and its type share one name; the value is used for parsing, the type in signatures.
 */
export type EventsPage = v.InferOutput<typeof EventsPage>;

/**
 * Search results have no cursor or count here, so unreadable events simply go missing from the
 * list.
 */
const EventSearchResult = v.object({ data: validItems(FreshEventRecord) });
type EventSearchResult = v.InferOutput<typeof EventSearchResult>;

/**
 * Mixes what goes into the query with what steers the read itself; sportsQuery separates the two.
 */
interface SportsReadOptions extends ReadOptions {
  includeCombos?: boolean;
  /** "cards" asks for the short form of games. */
  view?: string;
  refresh?: boolean;
}

/**
 * Does not extend ReadOptions, so a page read cannot be given a signal to cancel it.
 */
interface SportsPageOptions {
  view?: string;
  limit?: number;
  cursor?: string | null;
  locale?: string;
  utcOffsetMinutes?: number;
  includeCombos?: boolean;
}

/**
 * Only "fresh" has a body, so a caller must check the status before reading it. On "unchanged" it
 * goes on using the copy it holds.
 */
type SportsHomeAnswer =
  { status: 'fresh'; body: unknown; etag: string | null } | { status: 'unchanged'; etag: string | null };

/** A list filter of the combo screens; lists are joined by ",". */
export type ComboMarketsFilter = Readonly<
  Record<string, string | number | boolean | readonly string[] | null | undefined>
>;

/**
 * Names each field instead of spreading the rest, so a stray property on the caller's object does
 * not reach the address. A new filter has to be added both here and in ListEventsParams.
 */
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

/**
 * Picks out the query fields; the read options in the same object, such as the signal, must not
 * end up in the address.
 */
const sportsQuery = ({ includeCombos, view, refresh }: SportsReadOptions): Query => ({
  includeCombos,
  view,
  refresh,
});

/**
 * The catalogue of prediction events: lists, search, market details, sports and the HIP-4 outcomes. Read
 * only, the same for everybody. What a method hands on as `unknown`, its caller reads by a schema of its own.
 */
export class DiscoveryClient {
  /**
   * Paths that begin with "/" are appended directly, so a trailing slash here would be doubled.
   */
  readonly #baseUrl: string;

  constructor(baseUrl: string) {
    this.#baseUrl = baseUrl;
  }

  /**
   * Takes filters only, without read options, so a caller cannot cancel this read.
   */
  async listEvents(params: ListEventsParams = {}): Promise<EventsPage> {
    return readAnswer(EventsPage, await this.request('/events', eventListQuery(params)));
  }

  listMarkets(params: ListEventsParams = {}): Promise<unknown> {
    return this.request('/markets', eventListQuery(params));
  }

  /** `id` is a unified event id; a venue slug may stand in the place of the venue's id. */
  async getEvent(id: string, options: { includeCombos?: boolean } & ReadOptions = {}): Promise<UnifiedEvent> {
    // Only includeCombos goes into the query; the whole options object is passed on as well, for
    // the sake of its read options.
    const { includeCombos } = options;
    return readAnswer(
      FreshEventRecord,
      await this.request(discoveryPaths.event(id), { includeCombos }, options),
    );
  }

  async search(
    query: string,
    options: { platform?: readonly string[]; limit?: number; includeCombos?: boolean } & ReadOptions = {},
  ): Promise<EventSearchResult> {
    const { platform, limit, includeCombos } = options;
    // The search text is sent under the name "q".
    const sent = { q: query, platform: joined(platform), limit, includeCombos };
    return readAnswer(EventSearchResult, await this.request(discoveryPaths.search, sent, options));
  }

  async getExplore(): Promise<MarketsExploreResponse> {
    return readAnswer(MarketsExploreResponse, await this.request(discoveryPaths.explore));
  }

  listTags(
    params: {
      limit?: number;
      offset?: number;
      order?: string;
      ascending?: boolean;
      isCarousel?: boolean;
    } = {},
  ): Promise<unknown> {
    // Copied field by field, so that only these five names can reach the query.
    const { limit, offset, order, ascending, isCarousel } = params;
    return this.request('/predictions/tags', { limit, offset, order, ascending, isCarousel });
  }

  async discoverTags(): Promise<TagDiscovery> {
    return readAnswer(TagDiscovery, await this.request(discoveryPaths.tagDiscovery));
  }

  listComboMarkets(filter: ComboMarketsFilter = {}, options: ReadOptions = {}): Promise<unknown> {
    // Lists become one text, so ['a', 'b'] is sent as "a,b"; other values stay as they are. The
    // test for null is needed because typeof null is also 'object', and null has no join.
    const entries = Object.entries(filter).map(([name, value]) => [
      name,
      typeof value === 'object' && value !== null ? value.join(',') : value,
    ]);
    return this.request(discoveryPaths.comboMarkets, Object.fromEntries(entries), options);
  }

  /** `market` is the platform key, a colon and the market id. */
  getMarketOrderbook(market: string, options: ReadOptions = {}): Promise<unknown> {
    return this.request(discoveryPaths.orderBook(market), undefined, options);
  }

  getMarketHolders(
    market: string,
    options: { limit?: number; minShares?: number } & ReadOptions = {},
  ): Promise<unknown> {
    const { limit, minShares } = options;
    return this.request(discoveryPaths.holders(market), { limit, minShares }, options);
  }

  getMarketActivityTrades(
    conditionId: string,
    options: { limit?: number } & ReadOptions = {},
  ): Promise<unknown> {
    return this.request(discoveryPaths.trades(conditionId), { limit: options.limit }, options);
  }

  getMarketResolutions(
    selector: { eventId: string } | { conditionIds: readonly string[] },
    options: ReadOptions = {},
  ): Promise<unknown> {
    // The selector is either one event or a list of conditions. Where an object carries both,
    // eventId wins and the conditions are not sent.
    const query =
      'eventId' in selector ? { eventId: selector.eventId } : { conditionIds: joined(selector.conditionIds) };
    return this.request(discoveryPaths.resolutions, query, options);
  }

  getMarketSocialEvidence(
    marketId: string,
    options: { holdersPerOutcome?: number; recentTrades?: number; postLimit?: number } & ReadOptions = {},
  ): Promise<unknown> {
    const { holdersPerOutcome, recentTrades, postLimit } = options;
    // The id is passed through segment because it becomes one part of the path and must not add
    // parts of its own.
    const path = `/predictions/polymarket/markets/${segment(marketId)}/social-evidence`;
    return this.request(path, { holdersPerOutcome, recentTrades, postLimit }, options);
  }

  /** Reads the sports home only when it differs from the revision that the caller holds. */
  async getSportsHome(options: { revision?: string } & ReadOptions = {}): Promise<SportsHomeAnswer> {
    // Without a revision of ours, browsers and iPhones send that of the copy they keep, and hand it over as new.
    const headers = { 'If-None-Match': `"${options.revision ?? 'none'}"` };
    // Goes through fetchSports and not requestSports, since the status 304 and the ETag header are
    // both needed below.
    const response = await this.fetchSports('/api/sports/home', undefined, options, headers);
    const etag = response.headers.get('ETag');
    // Has to come before the check of ok: 304 lies outside 200 to 299, so it would otherwise be
    // thrown as an error.
    if (response.status === 304) return { status: 'unchanged', etag };
    if (!response.ok) throw await parsePredictionsApiError(response);
    return { status: 'fresh', body: await readJson(response), etag };
  }

  getSportsPage(slug: string, options: SportsPageOptions = {}): Promise<unknown> {
    const { view, limit, cursor, locale, utcOffsetMinutes, includeCombos } = options;
    const query = { view, limit, cursor, locale, utcOffsetMinutes, includeCombos };
    // No read options are passed on, as SportsPageOptions has none.
    return this.requestSports(`/pages/${segment(slug)}`, query);
  }

  getSportsDiscovery(options: SportsReadOptions = {}): Promise<unknown> {
    return this.requestSports('/discover', sportsQuery(options), options);
  }

  /**
   * Takes only refresh, and like getSportsPage it cannot be cancelled by the caller.
   */
  getSportsHierarchy(options: { refresh?: boolean } = {}): Promise<unknown> {
    return this.requestSports('/hierarchy', { refresh: options.refresh });
  }

  getLiveGames(options: SportsReadOptions = {}): Promise<unknown> {
    return this.requestSports('/live', sportsQuery(options), options);
  }

  getUpcomingGames(options: SportsReadOptions = {}): Promise<unknown> {
    return this.requestSports('/upcoming', sportsQuery(options), options);
  }

  getSportsGame(gameId: string, options: SportsReadOptions = {}): Promise<unknown> {
    return this.requestSports(`/games/${segment(gameId)}`, sportsQuery(options), options);
  }

  /** `fields` "summary" asks for the league with at most `limit` games. */
  getLeagueDetail(
    leagueId: string,
    options: { fields?: 'summary'; limit?: number; includeCombos?: boolean } & ReadOptions = {},
  ): Promise<unknown> {
    const { fields, limit, includeCombos } = options;
    return this.requestSports(`/leagues/${segment(leagueId)}`, { fields, limit, includeCombos }, options);
  }

  /** One damaged event does not cost the others. A page of which nothing can be read says nothing. */
  async getHip4Events(
    options: { limit?: number; cursor?: string } & ReadOptions = {},
  ): Promise<Hip4Page & { isPartial: boolean }> {
    const { limit, cursor } = options;
    // Accepts every item, so that the check below judges the page alone. Checking events at this
    // point would let one bad event refuse the entire page.
    const isAnything = (_: unknown): _ is unknown => true;
    const check = (value: unknown): value is Hip4Page<unknown> => isHip4Page(value, isAnything);
    const page = await this.requestHip4(discoveryPaths.hip4Events, check, { limit, cursor }, options);
    // Now the events are judged one by one, and those that fail are left out.
    const data = page.data.filter(isHip4EventDto);
    // A page that arrived empty is a valid answer and passes; one that had events, all of them
    // unreadable, is an error. Otherwise a broken answer would look like an empty catalogue.
    if (data.length === 0 && page.data.length > 0) throw new Hip4ContractError();
    // The spread comes first so that the filtered data and the new isPartial replace what the page
    // brought. With 10 events sent and 9 readable, isPartial is true.
    return { ...page, data, isPartial: data.length < page.data.length };
  }

  getHip4Orderbook(
    outcomeId: number | string,
    options: ReadOptions = {},
  ): Promise<Hip4Envelope<Hip4OrderbookDto>> {
    // Besides the form, the book must be of the outcome that was asked for. Ids are compared as
    // text, because 101 and "101" are both allowed and mean the same outcome.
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
    // An answer for another outcome, side or interval may be well formed and still wrong: candles
    // of YES shown as NO would mislead. Each of the three is therefore compared with the request.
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

  /**
   * For paths below "/api/v1". What comes back is not yet checked; the calling method applies a
   * schema or passes it on as unknown.
   */
  async request(path: string, query?: Query, options?: ReadOptions): Promise<unknown> {
    return readPlainAnswer(await sendRead(`${this.#baseUrl}/api/v1${path}`, query, options));
  }

  /**
   * The same as request, but sports paths lie below "/api/sports", outside "/api/v1".
   */
  async requestSports(path: string, query?: Query, options?: ReadOptions): Promise<unknown> {
    return readPlainAnswer(await sendRead(`${this.#baseUrl}/api/sports${path}`, query, options));
  }

  /**
   * The type of the result rests wholly on check: what it accepts is returned as Answer without
   * any further reading. A check should therefore also compare the answer with the request where
   * the answer repeats it.
   */
  async requestHip4<Answer>(
    path: string,
    check: (value: unknown) => value is Answer,
    query?: Query,
    options: ReadOptions = {},
  ): Promise<Answer> {
    // The text for a request that got no response at all; an answer with an error status is
    // handled separately below.
    const lost = 'HIP-4 request failed before a response was received.';
    const response = await sendCheckedRead(`${this.#baseUrl}/api/v1${path}`, query, options, lost);
    if (!response.ok) throw await parsePredictionsApiError(response);
    // A body that is not JSON becomes undefined and is left for check to refuse, so it ends as a
    // contract error like any other bad answer. If the caller has aborted, the failure is thrown
    // on unchanged, since giving up says nothing about the server's answer.
    const body: unknown = await response.json().catch((failure: unknown) => {
      if (options.signal?.aborted) throw failure;
      return undefined;
    });
    // Reached only with a good status, so this error means that the server answered, but not in a
    // usable form.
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
    // Names the path without the host, for example "/api/sports/home failed before a response was
    // received."
    const lost = `${path} failed before a response was received.`;
    return sendCheckedRead(`${this.#baseUrl}${path}`, query, options, lost, headers);
  }
}

/**
 * Empty until the first call of getDiscovery, then kept for as long as the process runs.
 */
let discovery: DiscoveryClient | undefined;

/** The one discovery client of the process; only the first call needs the address. */
export function getDiscovery(baseUrl?: string): DiscoveryClient {
  // Once a client exists, an address given later is ignored: after a first call with one address,
  // a call with another still returns the first client.
  if (!discovery) {
    // Nothing is stored when this throws, so a later call that brings an address still works.
    if (!baseUrl) throw new Error('getDiscovery(): baseUrl is required on first call');
    discovery = new DiscoveryClient(baseUrl);
  }
  return discovery;
}
