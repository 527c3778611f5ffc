import { type NewBookmark, useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { showInfoToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import type { WalletPerformance } from '../performance/walletPerformance';
import { getLatestTradeTimestamp } from '../traderFormat';
import { shortAddress } from './shortAddress';

/** What a trader is saved under, from a card as well as from their page. */
export const traderBookmarkId = (address: string): string => `trader:${address.toLowerCase()}`;

/** `isShared`: the trader was found in another part of the app than predictions. */
function buildTraderBookmark(wallet: WalletPerformance, isShared: boolean): NewBookmark {
  return {
    id: traderBookmarkId(wallet.walletAddress),
    type: 'trader',
    source: isShared ? 'shared' : 'prediction',
    slug: wallet.walletAddress.toLowerCase(),
    title: shortAddress(wallet.walletAddress),
    subtitle: t('prediction.traderDetail.bookmark.bestTrader', 'Trader'),
    meta: {
      traderLabel: wallet.label,
      activePositionsCount: wallet.intelligence?.summary?.activePositionsCount ?? 0,
      lastTradeAt: getLatestTradeTimestamp(wallet),
    },
  };
}

/** Saves a trader, or lets go of them. One saved from predictions alone is kept, and then counts for both places. */
export function toggleTraderBookmark(wallet: WalletPerformance, isShared: boolean): void {
  const { bookmarks, addBookmark, removeBookmark } = useBookmarksStore.getState();
  const bookmark = buildTraderBookmark(wallet, isShared);
  const stored = Object.hasOwn(bookmarks, bookmark.id) ? bookmarks[bookmark.id] : undefined;
  if (stored && !(isShared && stored.source === 'prediction')) {
    removeBookmark(bookmark.id);
    showInfoToast(t('prediction.traderDetail.toasts.bookmarkRemoved', 'Bookmark removed'));
    return;
  }
  addBookmark(bookmark);
  showInfoToast(t('prediction.traderDetail.toasts.bookmarked', 'Bookmarked'));
}
