import { type BookmarkEntry, type BookmarkMap, newestFirst } from '@/core/markets/bookmarks/bookmarksStore';
import { readText } from '@/core/records';
import { t } from '@/ui/language';

/** What of everything that was saved belongs to sports, and how it is named there. */

export const SPORTS_WATCHLIST_ROUTE = '/prediction/watchlist?tab=sports';

export const getSportsGameBookmarkId = (gameId: string | number): string => `sports:game:${gameId}`;

export const isSportsWatchlistBookmark = ({ type, source }: BookmarkEntry): boolean =>
  type === 'market' && (source === 'sports' || source === 'shared');

export const getSportsWatchlistBookmarks = (bookmarks: BookmarkMap): BookmarkEntry[] =>
  newestFirst(Object.values(bookmarks).filter(isSportsWatchlistBookmark));

export const getSportsWatchlistGameId = ({ meta, slug }: BookmarkEntry): string =>
  readText(meta?.sportsGameId) ?? slug;

export const getSportsWatchlistTitle = ({ title, subtitle }: BookmarkEntry): string =>
  title.trim() || subtitle?.trim() || t('sports.watchlist.event', 'Saved event');

export const getSportsWatchlistLogos = ({ meta }: BookmarkEntry) => ({
  home: readText(meta?.sportsHomeTeamLogo),
  away: readText(meta?.sportsAwayTeamLogo),
});

export function getSportsWatchlistImage(bookmark: BookmarkEntry): string | undefined {
  const { home, away } = getSportsWatchlistLogos(bookmark);
  return home ?? away ?? bookmark.imageUrl;
}

export function getSportsWatchlistCounts({
  bookmarks,
  favoriteLeagueIds,
}: {
  bookmarks: BookmarkMap;
  favoriteLeagueIds: readonly string[];
}) {
  const events = Object.values(bookmarks).filter(isSportsWatchlistBookmark).length;
  const leagues = favoriteLeagueIds.length;
  return { events, leagues, total: events + leagues };
}
