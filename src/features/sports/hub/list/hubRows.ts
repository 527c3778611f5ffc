import type { LeagueEntry, SportsHotEvent, SportsPropsEvent } from '@/core/sports/data/sportsViews';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import type { SportsEmptyVariant } from '../sectionHeaders';

/** The rows of sports lists. A header's `count` is the number of games or events under it. */

export interface LeagueFilterRow {
  type: 'league_filter';
  leagues: readonly string[];
  selectedLeague: string | null;
  leagueData: readonly LeagueEntry[];
  favoriteLeagueIds: readonly string[];
  onToggleFavoriteLeague(leagueId: string): void;
}

export interface GameRow {
  type: 'live_game' | 'starting_soon_game' | 'competitive_game' | 'upcoming_game';
  game: HubGame;
}

export interface SectionHeaderRow {
  type:
    | 'live_section_header'
    | 'today_soccer_section_header'
    | 'starting_soon_section_header'
    | 'hot_markets_section_header'
    | 'competitive_section_header'
    | 'upcoming_section_header';
  count: number;
}

interface TimeHeaderRow {
  type: 'upcoming_time_header';
  groupKey: string;
  label: string;
  count: number;
}

export type SportsHubListItem =
  | LeagueFilterRow
  | SectionHeaderRow
  | TimeHeaderRow
  | GameRow
  | { type: 'live_league_header'; leagueId: string; leagueName: string }
  | { type: 'hot_market_event'; event: SportsHotEvent }
  | { type: 'loading_skeleton'; count: number }
  /** For screens whose data could not be loaded. */
  | { type: 'page_error' }
  | { type: 'empty_state'; variant: SportsEmptyVariant }
  | { type: 'league_hero'; league: LeagueEntry; gameCount: number; totalVolume: number }
  | { type: 'props_section_header' }
  | { type: 'props_event'; event: SportsPropsEvent }
  | { type: 'futures_section_header' }
  | { type: 'futures_market'; market: SportsMarket };

/** One pool for all game cards. */
export const getItemType = (row: SportsHubListItem) => ('game' in row ? 'game' : row.type);

/** The same row keeps its key while the list around it changes. */
export function keyExtractor(row: SportsHubListItem, index: number): string {
  switch (row.type) {
    case 'live_league_header':
      return `live-league-${row.leagueId}`;
    case 'live_game':
    case 'starting_soon_game':
    case 'competitive_game':
    case 'upcoming_game':
      return `${toKey(row.type)}-${row.game.gameId}`;
    case 'hot_market_event':
      return `hot-market-event-${row.event.id}`;
    case 'upcoming_time_header':
      return `upcoming-time-${row.groupKey}`;
    case 'futures_market':
      return `futures-${row.market.id}`;
    case 'props_event':
      return `props-event-${row.event.id}`;
    case 'empty_state':
      return `empty-${row.variant}`;
    case 'league_filter':
    case 'live_section_header':
    case 'today_soccer_section_header':
    case 'starting_soon_section_header':
    case 'hot_markets_section_header':
    case 'competitive_section_header':
    case 'upcoming_section_header':
    case 'futures_section_header':
    case 'props_section_header':
    case 'league_hero':
    case 'loading_skeleton':
    case 'page_error':
      return toKey(row.type);
    default:
      return `item-${index}`;
  }
}

const toKey = (type: string): string => type.replaceAll('_', '-');
