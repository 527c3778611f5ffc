import type { LeagueEntry, SportsPropsEvent } from '@/core/sports/data/sportsViews';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import type { SportsHubListItem } from './hubRows';
import { buildFuturesItems, buildLiveGameItems, buildUpcomingGameItems } from './hubSections';

interface LeagueDetailListInput {
  /** "games" or "props". */
  activeTab: string;
  league: LeagueEntry;
  gameCount: number;
  totalVolume: number;
  liveGames: readonly HubGame[];
  upcomingGames: readonly HubGame[];
  propsEvents: readonly SportsPropsEvent[];
  futuresMarkets: readonly SportsMarket[];
  marketsLoading?: boolean;
}

/** The rows of a league's page. */
export function buildLeagueDetailList(input: LeagueDetailListInput): SportsHubListItem[] {
  const { activeTab, league, gameCount, totalVolume, propsEvents, futuresMarkets } = input;
  const hero = { type: 'league_hero', league, gameCount, totalVolume } as const;
  if (activeTab === 'games') {
    const rows = [...buildLiveGameItems(input.liveGames), ...buildUpcomingGameItems(input.upcomingGames)];
    return [hero, ...(rows.length > 0 ? rows : [{ type: 'empty_state', variant: 'games' } as const])];
  }
  if (activeTab !== 'props') return [hero];
  const props = propsEvents.map((event) => ({ type: 'props_event', event }) as const);
  const rows: SportsHubListItem[] = [
    ...(props.length > 0 ? [{ type: 'props_section_header' } as const, ...props] : []),
    ...buildFuturesItems(futuresMarkets),
  ];
  const isEmpty = rows.length === 0 && !input.marketsLoading;
  return [hero, ...rows, ...(isEmpty ? [{ type: 'empty_state', variant: 'props' } as const] : [])];
}
