import { useSportsPage } from '@/core/sports/data/sportsQueries';
import { getLeagueDisplay } from '@/core/sports/leagues';
import { useNextPages } from '@/ui/lists/useNextPages';
import { getOrderedLeagueIdsForSport } from '../../catalog/competitions';
import { useSportsFavoritesStore } from '../../favorites';
import { buildSportsPageItems, type SportsHubListItem } from '../hubList';
import type { LeagueFilterRow } from '../list/hubRows';
import { SportsHubContent, type SportsHubContentProps } from '../SportsHubContent';
import { useSportsNavigationStore } from '../sportsNavigationStore';
import { type SportsHubData, tidySportsPages } from './hubData';
import { fillHubList, hasRefreshFailed } from './listState';
import { SavedCopyHeader } from './SavedCopyHeader';
import { useRefresh } from './useSportsHub';

interface SportPageProps extends Omit<SportsHubContentProps, 'items' | 'header' | 'footer'> {
  sportId: string;
  hub: SportsHubData | undefined;
}

/** All games of a sport, page by page, to be narrowed to one of its leagues. */
export function SportPage({ sportId, hub, actions, isActive, ...list }: SportPageProps) {
  const { selectedLeague, setSelectedLeague } = useSportsNavigationStore();
  const { favoriteLeagueIds, toggleLeague } = useSportsFavoritesStore();
  const query = useSportsPage(selectedLeague ?? sportId, isActive);
  const { data, isError, isFetchNextPageError, isFetchingNextPage } = query;
  // Pages without a game mean nothing before the last one has come.
  const isTurning = isFetchingNextPage || isFetchNextPageError;
  const { refresh, isRefreshing } = useRefresh(query.refetch);

  const games = fillHubList(data && buildSportsPageItems(tidySportsPages(data.pages)), [
    { data: isTurning ? undefined : data, isError: isError && !isFetchingNextPage },
  ]);
  const gameCount = games.filter(({ type }) => type.endsWith('_game')).length;
  const loadMore = useNextPages(query, gameCount, isActive);
  const filter = { selectedLeague, favoriteLeagueIds, onToggleFavoriteLeague: toggleLeague };
  return (
    <SportsHubContent
      {...list}
      items={[...getLeagueRows(sportId, hub, filter), ...games]}
      actions={{
        ...actions,
        onLeaguePress: (id) => setSelectedLeague(id === selectedLeague ? null : id),
        onRetry: refresh,
      }}
      isActive={isActive}
      header={
        <SavedCopyHeader
          data={data}
          onRetry={!isTurning && hasRefreshFailed([query]) ? refresh : undefined}
        />
      }
      onRefresh={refresh}
      isRefreshing={isRefreshing}
      onEndReached={loadMore}
      isFetchingNextPage={isFetchingNextPage}
      hasFailedToGoOn={isFetchNextPageError && gameCount > 0}
    />
  );
}

/** The choice of leagues, and the name of the chosen one, which leads to its own page. */
function getLeagueRows(
  sportId: string,
  hub: SportsHubData | undefined,
  filter: Omit<LeagueFilterRow, 'type' | 'leagues' | 'leagueData'>,
): SportsHubListItem[] {
  const leagues = hub?.sports.find(({ id }) => id === sportId)?.leagues ?? [];
  if (!hub || leagues.length === 0) return [];
  const { selectedLeague } = filter;
  const rows: SportsHubListItem[] = [
    {
      ...filter,
      type: 'league_filter',
      leagues: getOrderedLeagueIdsForSport(sportId, leagues),
      leagueData: hub.leagues,
    },
  ];
  if (selectedLeague) {
    const record = hub.leagues.find(({ id }) => id === selectedLeague);
    const { name } = getLeagueDisplay(selectedLeague, record);
    rows.push({ type: 'live_league_header', leagueId: selectedLeague, leagueName: name });
  }
  return rows;
}
