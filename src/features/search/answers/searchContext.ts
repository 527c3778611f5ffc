import type { BookmarkEntry } from '@/core/markets/bookmarks/bookmarksStore';
import type { PredictionSmartSearchScope } from '../searchRoutes';
import type { PredictionSmartSearchAction, PredictionSmartSearchResult } from './searchRecords';

/** What the backend can't know of whoever searches. */
export interface PredictionSmartSearchContext {
  /** Its positions are found, too. */
  polymarketProxyAddress?: string;
  watchlistIds?: string[];
  currentScope?: PredictionSmartSearchScope;
}

export function buildPredictionSmartSearchContext({
  isAuthenticated,
  isGuestMode,
  polymarketProxyAddress,
  bookmarks,
  currentScope,
}: {
  isAuthenticated: boolean;
  isGuestMode: boolean;
  polymarketProxyAddress?: string | null;
  bookmarks: readonly Pick<BookmarkEntry, 'id'>[];
  currentScope?: PredictionSmartSearchScope;
}): PredictionSmartSearchContext | undefined {
  const watchlistIds = [...new Set(bookmarks.map(({ id }) => id).filter(Boolean))];
  const context = {
    ...(polymarketProxyAddress && isAuthenticated && !isGuestMode && { polymarketProxyAddress }),
    ...(watchlistIds.length > 0 && { watchlistIds }),
    ...(currentScope && { currentScope }),
  };
  return Object.keys(context).length > 0 ? context : undefined;
}

type Saved = Pick<BookmarkEntry, 'id' | 'slug' | 'meta'>;

/** Marks the rows that the person has saved. That they hold a position weighs more. */
export function applyPredictionSmartLocalBadges(
  results: readonly PredictionSmartSearchResult[],
  bookmarks: readonly Saved[],
): readonly PredictionSmartSearchResult[] {
  if (bookmarks.length === 0) return results;
  const saved = new Set(bookmarks.flatMap(keysOfBookmark));
  return results.map((result) => {
    const isSaved = [result.id, ...keysOfAction(result.action)].some((key) => saved.has(key));
    return isSaved && result.reason !== 'held' ? { ...result, reason: 'watchlist' } : result;
  });
}

function keysOfBookmark({ id, slug, meta }: Saved): unknown[] {
  const { sportsGameId: gameId, sportsLeagueId: leagueId } = meta ?? {};
  return [id, slug, gameId, gameId && `sports:game:${gameId}`, leagueId].filter(Boolean);
}

function keysOfAction(action: PredictionSmartSearchAction): string[] {
  switch (action.type) {
    case 'open_prediction':
      return [action.slug];
    case 'open_up_or_down':
      return [action.slug, `up-or-down:${action.slug}`];
    case 'open_sports_game':
      return [action.gameId, `sports:game:${action.gameId}`];
    case 'open_sports_league':
      return [action.leagueId];
    case 'open_trader':
      return [action.address];
    default:
      return [];
  }
}
