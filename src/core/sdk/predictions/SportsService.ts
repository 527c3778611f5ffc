/*
 * Reads sports, leagues and games from the backend and leaves the answers unchecked, as unknown.
 * The small helpers at the end build the query so that a flag is either the text "true" or
 * undefined. Three kinds of call differ from the plain reads: getHome asks conditionally, the two
 * insight methods take the success flag off their answer, and invalidateCache posts.
 */
import { segment } from '@/core/backendPaths';
import { isRecord } from '@/core/records';
import { BaseService, type ConditionalAnswer, type RequestOptions } from '../BaseService';

interface ComboOptions {
  includeCombos?: boolean;
  /** Only "cards" reaches the backend. */
  view?: string;
}

/**
 * Unlike in ComboOptions, any view that is not empty is passed on here.
 */
interface SportsPageOptions {
  view?: string;
  limit?: number;
  cursor?: string;
  locale?: string;
  utcOffsetMinutes?: number;
  includeCombos?: boolean;
}

/** Sports, leagues and games with their markets. */
export class SportsService extends BaseService {
  /** With the revision of the home that the caller holds, an unchanged home costs no body. */
  getHome({ revision }: { revision?: string | number } = {}): Promise<ConditionalAnswer> {
    // The revision is put in double quotes, the form of an HTTP entity tag, so 7 becomes "7" with
    // its quotes. The test is for undefined and not for falsy values, so revision 0 still makes a
    // conditional request.
    return this.getConditional('/sports/home', revision === undefined ? undefined : `"${revision}"`);
  }

  discover(refresh = false, options?: ComboOptions): Promise<unknown> {
    return this.get('/sports/discover', { params: { ...refreshParams(refresh), ...comboParams(options) } });
  }

  getHierarchy(refresh = false): Promise<unknown> {
    return this.get('/sports/hierarchy', { params: refreshParams(refresh) });
  }

  getLeaguesForSport(sport: string): Promise<unknown> {
    return this.get(`/sports/${segment(sport)}/leagues`);
  }

  getLiveGames(options?: ComboOptions): Promise<unknown> {
    return this.get('/sports/live', { params: comboParams(options) });
  }

  getUpcomingGames(options?: ComboOptions): Promise<unknown> {
    return this.get('/sports/upcoming', { params: comboParams(options) });
  }

  getSportsPage(pageId: string, options: SportsPageOptions = {}): Promise<unknown> {
    // Empty text becomes undefined, but the two numbers are passed as they are because 0 has a
    // meaning: an offset of 0 minutes is UTC, and || would lose it.
    const params = {
      view: options.view || undefined,
      limit: options.limit,
      cursor: options.cursor || undefined,
      locale: options.locale || undefined,
      utcOffsetMinutes: options.utcOffsetMinutes,
      includeCombos: options.includeCombos ? 'true' : undefined,
    };
    return this.get(`/sports/pages/${segment(pageId)}`, { params });
  }

  getStartingSoonGames(options?: ComboOptions): Promise<unknown> {
    return this.get('/sports/starting-soon', { params: comboParams(options) });
  }

  getGame(gameId: string, options?: ComboOptions): Promise<unknown> {
    return this.get(`/sports/games/${segment(gameId)}`, { params: comboParams(options) });
  }

  getLeagueDetail(leagueId: string, refresh = false, options?: ComboOptions): Promise<unknown> {
    const params = { ...refreshParams(refresh), ...comboParams(options) };
    return this.get(`/sports/leagues/${segment(leagueId)}`, { params });
  }

  getRelatedLeagues(leagueId: string): Promise<unknown> {
    return this.get(`/sports/leagues/${segment(leagueId)}/related`);
  }

  getLeagueSchedule(leagueId: string): Promise<unknown> {
    return this.get(`/sports/leagues/${segment(leagueId)}/schedule`);
  }

  getLeagueMarkets(
    request: { leagueId: string; includeCombos?: boolean } & NonNullable<RequestOptions['params']>,
  ): Promise<unknown> {
    // Takes the id and the flag out of the filters, since the id belongs in the path and the flag
    // has to become text. With leagueId "a", includeCombos true and limit 5, the params are limit
    // 5 and includeCombos "true".
    const { leagueId, includeCombos, ...filters } = request;
    const params = { ...filters, includeCombos: includeCombos ? 'true' : undefined };
    return this.get(`/sports/leagues/${segment(leagueId)}/markets`, { params });
  }

  getLeagueFutures(leagueId: string, limit?: number, options?: ComboOptions): Promise<unknown> {
    const params = { limit, ...comboParams(options) };
    return this.get(`/sports/leagues/${segment(leagueId)}/futures`, { params });
  }

  getTrending(options?: ComboOptions): Promise<unknown> {
    return this.get('/sports/trending', { params: comboParams(options) });
  }

  /**
   * Asks for 6 events by default; getFutures and getLeagueFutures leave a missing limit undefined.
   */
  getTrendingEvents(limit = 6, options?: ComboOptions): Promise<unknown> {
    return this.get('/sports/trending-events', { params: { limit, ...comboParams(options) } });
  }

  getFutures(limit?: number, options?: ComboOptions): Promise<unknown> {
    return this.get('/sports/futures', { params: { limit, ...comboParams(options) } });
  }

  async getGameIntelligence(gameId: string): Promise<unknown> {
    return withoutSuccess(await this.get(`/insights/sports/game/${segment(gameId)}/intelligence`));
  }

  async getLeagueEdgeSummary(leagueId: string): Promise<unknown> {
    return withoutSuccess(await this.get(`/insights/sports/league/${segment(leagueId)}/edge-summary`));
  }

  /**
   * Waits for the post and drops its answer, so the caller learns only whether the call went
   * through. A failed post rejects.
   */
  async invalidateCache(): Promise<void> {
    await this.post('/sports/cache/invalidate');
  }
}

/**
 * A false becomes undefined rather than the text "false".
 */
const refreshParams = (refresh: boolean) => ({ refresh: refresh ? 'true' : undefined });

/**
 * The default object lets callers hand on options that were never given. A view of "list", for
 * example, becomes undefined, while "cards" stays.
 */
const comboParams = ({ includeCombos, view }: ComboOptions = {}) => ({
  includeCombos: includeCombos ? 'true' : undefined,
  view: view === 'cards' ? view : undefined,
});

/**
 * Returns a shallow copy without the success key, whatever its value: { success: true, score: 3 }
 * becomes { score: 3 }. The body itself is not changed, and one that isRecord turns down comes
 * back as it is.
 */
function withoutSuccess(body: unknown): unknown {
  if (!isRecord(body)) return body;
  const { success: _, ...rest } = body;
  return rest;
}
