import { memo } from 'react';
import { useSportsFavoritesStore } from '../../favorites';
import { useSportsBookmarks } from '../../useSportsBookmarks';
import { getSportsWatchlistGameId } from '../../watchedGames';
import type { SportsDiscoveryMode } from '../discoveryModeStore';
import { buildSportsHubList } from '../hubList';
import { SportsHubContent, type SportsHubContentProps } from '../SportsHubContent';
import type { SportsHubData } from './hubData';
import { SavedCopyHeader } from './SavedCopyHeader';

/** "Today" shows a part of what is to come, and leads to the rest. */
const LIMITS = { startingSoonLimit: 6, hotEventLimit: 3, upcomingLimit: 8 };

interface SportsModePageProps extends Omit<SportsHubContentProps, 'items' | 'header'> {
  mode: SportsDiscoveryMode;
  /** None until there is an answer, or a copy of one. */
  hub: SportsHubData | undefined;
  hasFailed: boolean;
  /** What the page was made of: it may be the device's copy. */
  source: unknown;
}

/** One of the hub's three pages. Out of sight it rests, whatever happens in its games. */
export const SportsModePage = memo(function SportsModePage({
  mode,
  hub,
  hasFailed,
  source,
  ...list
}: SportsModePageProps) {
  const { favoriteTeamIds, favoriteLeagueIds, toggleLeague } = useSportsFavoritesStore();
  const { bookmarks } = useSportsBookmarks();
  const items = hub
    ? buildSportsHubList({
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
      })
    : [hasFailed ? PAGE_ERROR : LOADING];
  return <SportsHubContent {...list} items={items} header={<SavedCopyHeader data={source} />} />;
}, areBothHidden);

function areBothHidden(before: SportsModePageProps, now: SportsModePageProps): boolean {
  return !before.isActive && !now.isActive;
}

export const PAGE_ERROR = { type: 'page_error' } as const;
export const LOADING = { type: 'loading_skeleton', count: 3 } as const;
