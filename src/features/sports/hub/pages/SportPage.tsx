import { useNextPages } from '@/features/discovery/list/events/useNextPages';
import { getOrderedLeagueIdsForSport } from '../../catalog/competitions';
import { useSportsPage } from '../../data/sportsQueries';
import { useSportsFavoritesStore } from '../../favorites';
import { getLeagueDisplay } from '../../leagues';
import { buildSportsPageItems, type SportsHubListItem } from '../hubList';
import type { LeagueFilterRow } from '../list/hubRows';
import { SportsHubContent, type SportsHubContentProps } from '../SportsHubContent';
import { useSportsNavigationStore } from '../sportsNavigationStore';
import { type SportsHubData, tidySportsPages } from './hubData';
import { SavedCopyHeader } from './SavedCopyHeader';
import { LOADING, PAGE_ERROR } from './SportsModePage';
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
  const { data, isError, isPaused, isFetchNextPageError, isFetchingNextPage, hasNextPage } = query;
  const { refresh, isRefreshing } = useRefresh(query.refetch);

  const games: readonly SportsHubListItem[] = data
    ? buildSportsPageItems(tidySportsPages(data.pages))
    : [isError || isPaused ? PAGE_ERROR : LOADING];
  const loadMore = useNextPages(query, games.filter(({ type }) => type.endsWith('_game')).length);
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
      header={<SavedCopyHeader data={data} />}
      onRefresh={refresh}
      isRefreshing={isRefreshing}
      onEndReached={loadMore}
      isFetchingNextPage={isFetchingNextPage}
      // Without a network the next page waits, and the list would just end.
      hasFailedToGoOn={isFetchNextPageError || (isPaused && hasNextPage)}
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
