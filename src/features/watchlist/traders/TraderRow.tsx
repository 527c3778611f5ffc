import type { BookmarkEntry } from '@/core/markets/bookmarks/bookmarksStore';
import { EmergingWinnerCard } from '@/features/traders/card/EmergingWinnerCard';
import { useTraderScore } from '@/features/traders/insights/traderIntelligence';
import { useWalletPerformanceDetail } from '@/features/traders/performance/useWalletPerformance';
import type { WalletPerformance } from '@/features/traders/performance/walletPerformance';
import { getWatchlistOpener } from '../prediction/savedRoutes';
import { toWatchlistTrader } from './traderRecord';

/** A saved trader. `wallet` stands in until their own record has come. */
export function TraderRow({ item, wallet }: { item: BookmarkEntry; wallet?: WalletPerformance }) {
  const detail = useWalletPerformanceDetail(item.slug);
  const score = useTraderScore(item.slug);
  const summary = detail.data?.data ?? wallet;
  const saved = toWatchlistTrader(item, summary, score.data?.data);
  return (
    <EmergingWinnerCard
      trader={saved.trader}
      walletSummary={summary}
      showConfidence={saved.isConfidenceKnown}
      activePositionsCount={saved.activePositionsCount}
      showFooterActions
      onPress={() => getWatchlistOpener(item)?.()}
      testID={`prediction.watchlist.item.${item.id}`}
    />
  );
}
