import { type NewBookmark, useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import type { HubGame } from '@/core/sports/hubGame';
import { getSportsGameBookmarkId, getSportsWatchlistBookmarks } from './watchedGames';

function buildSportsGameBookmark({ gameId, league, homeTeam, awayTeam }: HubGame): NewBookmark {
  const [home, away] = [homeTeam.logo || undefined, awayTeam.logo || undefined];
  return {
    id: getSportsGameBookmarkId(gameId),
    type: 'market',
    source: 'sports',
    slug: String(gameId ?? ''),
    title: `${homeTeam.name} vs ${awayTeam.name}`,
    subtitle: league ? league.toUpperCase() : 'Sports game',
    imageUrl: home ?? away,
    meta: {
      sportsGameId: String(gameId ?? ''),
      sportsLeagueId: league || undefined,
      sportsHomeTeamLogo: home,
      sportsAwayTeamLogo: away,
    },
  };
}

export const toggleSportsGameBookmark = (game: HubGame): void =>
  useBookmarksStore.getState().toggleBookmark(buildSportsGameBookmark(game));

/** The saved games, and the way to save one and let it go. */
export function useSportsBookmarks() {
  const { bookmarks: all, removeBookmark } = useBookmarksStore();
  const bookmarks = getSportsWatchlistBookmarks(all);
  return {
    bookmarks,
    bookmarksCount: bookmarks.length,
    toggleSportsGameBookmark,
    isSportsGameBookmarked: (gameId: string | number): boolean =>
      Object.hasOwn(all, getSportsGameBookmarkId(gameId)),
    removeBookmark,
  };
}
