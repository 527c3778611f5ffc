import { useFreshReads } from '@/core/query/useFreshReads';
import { useLeagueDetail, useLeagueMarkets, useLiveGames } from '@/core/sports/data/sportsQueries';
import { SPORTS_LIST_POLL_MS, SPORTS_QUERY_KEYS } from '@/core/sports/data/sportsQueryKeys';
import type { LeagueBoard, LeagueDetailPayload } from '@/core/sports/data/sportsViews';
import type { HubGame } from '@/core/sports/hubGame';
import { getLeagueDisplay } from '@/core/sports/leagues';
import { buildLeagueDetailList, type SportsHubListItem } from '../hub/hubList';
import { useRefresh } from '../hub/pages/useSportsHub';
import { gatherLeagueGames } from './leagueGames';

export type LeagueTab = 'games' | 'props';

/** A league with the rows of its page, asked for while the page is looked at. */
export function useLeaguePage(leagueId: string, activeTab: LeagueTab, isFocused: boolean) {
  const board = useLeagueDetail(leagueId);
  const onNow = useLiveGames(isFocused && leagueId !== '');
  const wantsMarkets = activeTab === 'props';
  const markets = useLeagueMarkets(leagueId, isFocused && wantsMarkets);
  useFreshReads([SPORTS_QUERY_KEYS.leagueDetail(leagueId)], isFocused, SPORTS_LIST_POLL_MS);
  const { refresh, isRefreshing } = useRefresh(() =>
    Promise.all([board.refetch(), onNow.refetch(), wantsMarkets && markets.refetch()]),
  );
  const haveMarketsFailed = wantsMarkets && !markets.data && markets.isError;
  return {
    board,
    league: board.data && withUsualName(board.data.league),
    rows: board.data ? buildRows(activeTab, board.data, onNow.data?.games, markets.data) : [],
    areMarketsLoading: wantsMarkets && !markets.data && !haveMarketsFailed,
    haveMarketsFailed,
    refresh,
    isRefreshing,
  };
}

/** The name that lists of leagues give it. */
const withUsualName = (league: LeagueBoard['league']) => ({
  ...league,
  name: getLeagueDisplay(String(league.id), league).name,
});

function buildRows(
  activeTab: LeagueTab,
  { league, games }: LeagueBoard,
  onNow: readonly HubGame[] | undefined,
  markets: LeagueDetailPayload | undefined,
): SportsHubListItem[] {
  return buildLeagueDetailList({
    activeTab,
    league: withUsualName(league),
    ...gatherLeagueGames(String(league.id), games, onNow),
    propsEvents: markets?.propsEvents ?? [],
    futuresMarkets: markets?.futuresMarkets ?? [],
    // Whoever has not heard of any, or could not ask, does not know that there are none.
    marketsLoading: !markets,
  });
}
