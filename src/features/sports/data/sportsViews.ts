import type { HubGame, SportsMarket } from '../hubGame';

/** What the backend's sports answers hold, and the forms in which screens take them. */

export interface SportEntry {
  id: string;
  name: string;
  /** The keys of its leagues. */
  leagues: readonly string[];
}

export interface LeagueEntry {
  id: string;
  name: string;
  image?: string;
  marketCount?: number;
  /** The id of its sport. */
  sport?: string;
}

/** Every sport with the records of its leagues. */
export interface SportsHierarchy {
  sports: readonly (Omit<SportEntry, 'leagues'> & { leagues: readonly LeagueEntry[] })[];
}

export interface SportsGameList {
  games: readonly HubGame[];
  count: number;
}

export interface SportsDiscoveryData {
  sports: readonly SportEntry[];
  leagues: readonly LeagueEntry[];
  liveGames: readonly HubGame[];
  upcomingGames: readonly HubGame[];
  /** Always empty here. */
  competitiveGames: readonly HubGame[];
  trendingMarkets: readonly unknown[];
  timestamp: number;
}

/** An event that many people trade on now, with markets in the form of a game's. */
export interface SportsHotEvent {
  id: string;
  slug?: string;
  gameId?: string;
  title: string;
  image?: string;
  icon?: string;
  volume?: number;
  volume24h?: number;
  marketCount?: number;
  live?: boolean;
  markets: readonly SportsMarket[];
}

export interface SportsHomePayload {
  /** Names this state of the home; sent back, it saves an answer that would say the same. */
  revision?: string;
  generatedAt?: string;
  sports: readonly SportEntry[];
  leagues: readonly LeagueEntry[];
  live: readonly SportsGameRecord[];
  upcoming: readonly SportsGameRecord[];
  startingSoon: readonly SportsGameRecord[];
  hotEvents: readonly SportsHotEvent[];
}

/** One page of a sport, a league or all of sports. */
export interface SportsPagePayload {
  gamesById: Readonly<Partial<Record<string, HubGame>>>;
  /** Ids of games. The keys of `dates` are days such as "2026-03-05". */
  sections: {
    live: readonly string[];
    soon: readonly string[];
    dates: Readonly<Record<string, readonly string[]>>;
  };
  nextCursor?: string | null;
}

/** A question about a league or a player that several markets answer. */
export interface SportsPropsEvent {
  id: string;
  title: string;
  image?: string;
  markets: readonly SportsMarket[];
}

export interface LeagueDetailPayload {
  league: LeagueEntry;
  games: readonly SportsGameRecord[];
  total?: number | null;
  propsEvents?: readonly SportsPropsEvent[];
  futuresMarkets?: readonly SportsMarket[];
}

/** An event whose outcomes can be picked for combos, though it is no game. */
export interface ComboReadyEvent extends SportsPropsEvent {
  slug?: string;
  leagueId?: string;
  leagueName?: string;
  volume?: number;
}

export type ComboReadyItem =
  { type: 'game'; id: string; game: HubGame } | { type: 'catalog-event'; id: string; event: ComboReadyEvent };

export interface ComboReadyPage {
  /** "warming" while the server prepares the feed, "ready", or "unavailable". */
  status: string;
  items: readonly ComboReadyItem[];
  /** How many items there are on all pages. */
  total?: number;
  hasMore: boolean;
  cursor?: string | null;
}

/** A game whose markets may not be grouped yet. */
export type SportsGameRecord = Omit<HubGame, 'marketsByType'> & Partial<Pick<HubGame, 'marketsByType'>>;

const converted = new WeakMap<SportsGameRecord, HubGame>();

/** The game with its markets grouped by type. The same record always gives the same object, so that its card rests. */
export function toHubGame(game: SportsGameRecord): HubGame {
  const known = converted.get(game);
  if (known) return known;
  const marketsByType: Record<string, SportsMarket[]> = {};
  for (const market of game.markets) {
    const type = market.sportsMarketType || 'prop';
    const group = marketsByType[type] ?? [];
    group.push(market);
    marketsByType[type] = group;
  }
  const hubGame: HubGame = { ...game, marketsByType };
  converted.set(game, hubGame);
  converted.set(hubGame, hubGame);
  return hubGame;
}

export interface SportsHomeView {
  discovery: SportsDiscoveryData;
  startingSoonGames: readonly HubGame[];
  hotEvents: readonly SportsHotEvent[];
  upcomingData: SportsGameList;
}

export function toSportsHomeView(payload: SportsHomePayload): SportsHomeView {
  const upcomingGames = payload.upcoming.map(toHubGame);
  const generatedAt = Date.parse(payload.generatedAt ?? '');
  return {
    discovery: {
      sports: payload.sports,
      leagues: payload.leagues,
      liveGames: payload.live.map(toHubGame),
      upcomingGames,
      competitiveGames: [],
      trendingMarkets: [],
      timestamp: Number.isNaN(generatedAt) ? Date.now() : generatedAt,
    },
    startingSoonGames: payload.startingSoon.map(toHubGame),
    hotEvents: payload.hotEvents,
    upcomingData: { games: upcomingGames, count: upcomingGames.length },
  };
}

export interface LeagueBoard extends Omit<LeagueDetailPayload, 'games' | 'total'> {
  games: readonly HubGame[];
  /** How many games the league has; null when the server does not know. */
  total: number | null | undefined;
}

export function toLeagueBoard(payload: LeagueDetailPayload): LeagueBoard {
  const { league, propsEvents, futuresMarkets } = payload;
  const games = payload.games.map(toHubGame);
  return {
    league,
    games,
    total: 'total' in payload ? payload.total : games.length,
    ...('propsEvents' in payload && { propsEvents, futuresMarkets }),
  };
}
