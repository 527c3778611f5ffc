import { memo } from 'react';
import type { Read } from '@/core/query/readState';
import { useSportsFavoritesStore } from '../../favorites';
import { useSportsBookmarks } from '../../useSportsBookmarks';
import { getSportsWatchlistGameId } from '../../watchedGames';
import type { SportsDiscoveryMode } from '../discoveryModeStore';
import { buildSportsHubList } from '../hubList';
import { SportsHubContent, type SportsHubContentProps } from '../SportsHubContent';
import type { SportsHubData } from './hubData';
import { fillHubList, hasRefreshFailed } from './listState';
import { SavedCopyHeader } from './SavedCopyHeader';

/** "Today" shows a part of what is to come, and leads to the rest. */
const LIMITS = { startingSoonLimit: 6, hotEventLimit: 3, upcomingLimit: 8 };

interface SportsModePageProps extends Omit<SportsHubContentProps, 'items' | 'header'> {
  mode: SportsDiscoveryMode;
  /** None until there is an answer, or a copy of one. */
  hub: SportsHubData | undefined;
  /** Whatever may bring games to this page. */
  reads: readonly Read[];
  /** What the page was made of: it may be the device's copy. */
  source: unknown;
}

/** One of the hub's three pages. Out of sight it rests, whatever happens in its games. */
export const SportsModePage = memo(function SportsModePage({
  mode,
  hub,
  reads,
  source,
  ...list
}: SportsModePageProps) {
  const { favoriteTeamIds, favoriteLeagueIds, toggleLeague } = useSportsFavoritesStore();
  const { bookmarks } = useSportsBookmarks();
  const rows =
    hub &&
    buildSportsHubList({
      ...hub,
      ...LIMITS,
      activeTab: mode,
      competitiveGames: [],
      leagueData: hub.leagues,
      favoriteTeamIds,
      favoriteLeagueIds,
      bookmarkedGameIds: bookmarks.map(getSportsWatchlistGameId),
      onToggleFavoriteLeague: toggleLeague,
      isLoading: false,
    });
  return (
    <SportsHubContent
      {...list}
      items={fillHubList(rows, reads)}
      header={
        <SavedCopyHeader data={source} onRetry={hasRefreshFailed(reads) ? list.onRefresh : undefined} />
      }
    />
  );
}, areBothHidden);

function areBothHidden(before: SportsModePageProps, now: SportsModePageProps): boolean {
  return !before.isActive && !now.isActive;
}
