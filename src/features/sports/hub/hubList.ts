import type { LeagueEntry, SportEntry, SportsHotEvent } from '@/core/sports/data/sportsViews';
import type { HubGame } from '@/core/sports/hubGame';
import { dedupeSportsFixtures, getGameVolume, getSportsFixtureKey, sortGamesByVolume } from './list/fixtures';
import { toUnifiedHotMarketEvent } from './list/hotEvents';
import type { SportsHubListItem } from './list/hubRows';
import {
  buildCompetitiveGameItems,
  buildHotMarketItems,
  buildLiveGameItems,
  buildStartingSoonItems,
  buildTodaySoccerItems,
  buildUpcomingGameItems,
} from './list/hubSections';
import { buildLeagueDetailList } from './list/leagueList';
import { buildSportsPageItems } from './list/pageList';
import { getTodayMajorSoccerGames } from './list/todaySoccer';
import type { SportsEmptyVariant } from './sectionHeaders';

/** What sports screens show, as rows of one long list. The names that they share with it stand here as well. */
export {
  buildLeagueDetailList,
  buildSportsPageItems,
  dedupeSportsFixtures,
  getGameVolume,
  getSportsFixtureKey,
  type SportsHotEvent,
  type SportsHubListItem,
  sortGamesByVolume,
  toUnifiedHotMarketEvent,
};

type Rows = readonly SportsHubListItem[];

export interface SportsHubListInput {
  /** "all", "today", "live", "starting-soon", "hot", "upcoming", "following" or the id of a sport. */
  activeTab: string;
  sports: readonly SportEntry[];
  liveGames: readonly HubGame[];
  startingSoonGames: readonly HubGame[];
  upcomingGames: readonly HubGame[];
  competitiveGames: readonly HubGame[];
  hotEvents: readonly SportsHotEvent[];
  leagueData?: readonly LeagueEntry[];
  favoriteTeamIds?: readonly (string | number)[];
  favoriteLeagueIds: readonly (string | number)[];
  bookmarkedGameIds?: readonly (string | number)[];
  onToggleFavoriteLeague(leagueId: string): void;
  isLoading: boolean;
  /** The leagues of the chosen sport, offered as a filter above the games. */
  sportLeagues?: readonly string[];
  selectedLeague?: string | null;
  /** How many rows "all" and "today" show of a section; all of them unless the limit is above 0. */
  liveLimit?: number;
  startingSoonLimit?: number;
  hotEventLimit?: number;
  upcomingLimit?: number;
  now?: Date;
}

/** The rows of one view of the hub. */
export function buildSportsHubList(input: SportsHubListInput): SportsHubListItem[] {
  const filter = ['all', 'live'].includes(input.activeTab) ? [] : buildLeagueFilter(input);
  const rows = buildTab({
    ...input,
    liveGames: dedupeSportsFixtures(input.liveGames),
    startingSoonGames: dedupeSportsFixtures(input.startingSoonGames),
    upcomingGames: dedupeSportsFixtures(input.upcomingGames),
    competitiveGames: dedupeSportsFixtures(input.competitiveGames),
  });
  if (input.activeTab === 'following' && filter.length + rows.length === 0) {
    return [{ type: 'empty_state', variant: 'following' }];
  }
  return [...filter, ...rows];
}

function buildTab(input: SportsHubListInput): Rows {
  const { activeTab, liveGames, startingSoonGames, upcomingGames, hotEvents, isLoading, now } = input;
  const orElse = (rows: Rows, variant: SportsEmptyVariant): Rows =>
    rows.length > 0 ? rows : [getPlaceholder(isLoading, variant)];
  switch (activeTab) {
    case 'all':
    case 'today':
      return buildOverview(input);
    case 'following':
      return buildFollowing(input);
    case 'live':
      return orElse(buildLiveGameItems(liveGames), 'live');
    case 'starting-soon':
      return orElse(buildStartingSoonItems(startingSoonGames), 'upcoming');
    case 'hot':
      return orElse(buildHotMarketItems(hotEvents), 'hot');
    case 'upcoming':
      return orElse(buildUpcomingGameItems(upcomingGames, { showTimeHeaders: true, now }), 'upcoming');
    default:
      return orElse([...buildLiveGameItems(liveGames), ...buildUpcomingGameItems(upcomingGames)], 'sport');
  }
}

const getPlaceholder = (isLoading: boolean, variant: SportsEmptyVariant): SportsHubListItem =>
  isLoading ? { type: 'loading_skeleton', count: 3 } : { type: 'empty_state', variant };

function buildLeagueFilter(input: SportsHubListInput): Rows {
  const { sportLeagues = [], selectedLeague = null, leagueData = [], onToggleFavoriteLeague } = input;
  if (sportLeagues.length === 0) return [];
  return [
    {
      type: 'league_filter',
      leagues: sportLeagues,
      selectedLeague,
      leagueData,
      favoriteLeagueIds: input.favoriteLeagueIds.map(String),
      onToggleFavoriteLeague,
    },
  ];
}

function buildFollowing(input: SportsHubListInput): Rows {
  const toSet = (ids: readonly (string | number)[] = []) => new Set(ids.map(String));
  const games = toSet(input.bookmarkedGameIds);
  const leagues = toSet(input.favoriteLeagueIds);
  const teams = toSet(input.favoriteTeamIds);
  const isFollowingGame = ({ gameId, league, homeTeam, awayTeam }: HubGame) =>
    games.has(String(gameId)) ||
    leagues.has(league) ||
    [homeTeam, awayTeam].some(({ id }) => teams.has(String(id)));
  const followed = dedupeSportsFixtures([
    ...input.liveGames,
    ...input.startingSoonGames,
    ...input.upcomingGames,
  ]).filter(isFollowingGame);
  return [
    ...buildLiveGameItems(followed.filter(({ live }) => live)),
    ...buildUpcomingGameItems(followed.filter(({ live }) => !live)),
  ];
}

/** The first items, or all of them when there is no limit. */
const limit = <Item>(items: readonly Item[], most = 0): readonly Item[] =>
  most > 0 ? items.slice(0, most) : items;

/** A little of everything, each game in one section only. */
function buildOverview(input: SportsHubListInput): SportsHubListItem[] {
  const { liveGames, startingSoonGames, upcomingGames, upcomingLimit = 0 } = input;
  const shown = new Set<string>();
  const isNew = (game: HubGame) => !shown.has(getSportsFixtureKey(game));
  const show = (games: readonly HubGame[]) => {
    for (const game of games) shown.add(getSportsFixtureKey(game));
    return games;
  };

  const soccer = show(
    input.activeTab === 'today'
      ? getTodayMajorSoccerGames({
          sports: input.sports,
          games: [...liveGames, ...startingSoonGames, ...upcomingGames],
          now: input.now,
        }).filter(({ live }) => !live)
      : [],
  );
  const live = show(limit(sortGamesByVolume(liveGames), input.liveLimit));
  const soon = show(
    limit(
      startingSoonGames.filter((game) => !game.live && isNew(game)),
      input.startingSoonLimit,
    ),
  );
  const later = upcomingGames.filter(isNew);
  const upcoming = upcomingLimit > 0 ? limit(sortGamesByVolume(later), upcomingLimit) : later;

  const leagues = new Map(input.leagueData?.map((league) => [league.id, league]));
  const beforeCompetitive = [
    ...buildLiveGameItems(live),
    ...buildTodaySoccerItems(soccer, leagues),
    ...buildStartingSoonItems(soon),
    ...buildHotMarketItems(limit(input.hotEvents, input.hotEventLimit)),
  ];
  const afterCompetitive = buildUpcomingGameItems(upcoming, { sortByVolume: upcomingLimit > 0 });
  const hasRows = beforeCompetitive.length + afterCompetitive.length > 0;
  return [
    ...beforeCompetitive,
    ...buildCompetitiveGameItems(input.competitiveGames),
    ...afterCompetitive,
    ...(hasRows ? [] : [getPlaceholder(input.isLoading, 'upcoming')]),
  ];
}
