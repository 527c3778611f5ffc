import type { SportsHotEvent } from '@/core/sports/data/sportsViews';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { getLeagueDisplay } from '@/core/sports/leagues';
import type { LeagueLookup } from '../../catalog/competitions';
import { sortGamesByTime, sortGamesByVolume } from './fixtures';
import { getHotMarketCard } from './hotEvents';
import type { GameRow, SportsHubListItem } from './hubRows';
import { getTimeGroupLabel, groupGamesByTime } from './timeGroups';

/** The sections of sports lists. One without games has no header either. */

type Rows = SportsHubListItem[];

export const gameRows = (type: GameRow['type'], games: readonly HubGame[]): Rows =>
  games.map((game) => ({ type, game }));

const withHeader = (header: SportsHubListItem, rows: Rows): Rows =>
  rows.length > 0 ? [header, ...rows] : [];

export const buildLiveGameItems = (games: readonly HubGame[]): Rows =>
  withHeader(
    { type: 'live_section_header', count: games.length },
    gameRows('live_game', sortGamesByVolume(games)),
  );

interface UpcomingOptions {
  showTimeHeaders?: boolean;
  sortByVolume?: boolean;
  now?: Date;
}

export function buildUpcomingGameItems(
  games: readonly HubGame[],
  { showTimeHeaders = false, sortByVolume = false, now }: UpcomingOptions = {},
): Rows {
  const header = { type: 'upcoming_section_header', count: games.length } as const;
  if (!showTimeHeaders) {
    const sorted = sortByVolume ? sortGamesByVolume(games) : sortGamesByTime(games);
    return withHeader(header, gameRows('upcoming_game', sorted));
  }
  const groups = groupGamesByTime(games, now).flatMap(
    ({ group, games: members }): Rows => [
      {
        type: 'upcoming_time_header',
        groupKey: group,
        label: getTimeGroupLabel(group),
        count: members.length,
      },
      ...gameRows('upcoming_game', members),
    ],
  );
  return withHeader(header, groups);
}

/** Games that come league by league, each league under its name. */
export function buildTodaySoccerItems(games: readonly HubGame[], leagues: LeagueLookup): Rows {
  const rows = games.flatMap((game, index): Rows => {
    const row = { type: game.live ? 'live_game' : 'upcoming_game', game } as const;
    if (game.league === games[index - 1]?.league) return [row];
    const { name } = getLeagueDisplay(game.league, leagues.get(game.league));
    return [{ type: 'live_league_header', leagueId: game.league, leagueName: name }, row];
  });
  return withHeader({ type: 'today_soccer_section_header', count: games.length }, rows);
}

export const buildStartingSoonItems = (games: readonly HubGame[]): Rows =>
  withHeader(
    { type: 'starting_soon_section_header', count: games.length },
    gameRows('starting_soon_game', games),
  );

export const buildCompetitiveGameItems = (games: readonly HubGame[]): Rows =>
  withHeader(
    { type: 'competitive_section_header', count: games.length },
    gameRows('competitive_game', games),
  );

export function buildHotMarketItems(events: readonly SportsHotEvent[]): Rows {
  const drawn = events.filter((event) => getHotMarketCard(event));
  return withHeader(
    { type: 'hot_markets_section_header', count: drawn.length },
    drawn.map((event) => ({ type: 'hot_market_event', event })),
  );
}

export const buildFuturesItems = (markets: readonly SportsMarket[]): Rows =>
  withHeader(
    { type: 'futures_section_header' },
    markets.map((market) => ({ type: 'futures_market', market })),
  );
