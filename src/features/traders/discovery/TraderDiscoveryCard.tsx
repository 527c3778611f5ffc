import { openTraderRecord } from '@/frame/routes/socialRoutes';
import { EmergingWinnerCard } from '../card/EmergingWinnerCard';
import type { EmergingWinnerTrader } from '../insights/traderRecords';
import { useWalletPerformanceDetail } from '../performance/useWalletPerformance';
import type { WalletPerformance } from '../performance/walletPerformance';
import { winnerToSummary } from './walletSummaries';

interface TraderDiscoveryCardProps {
  item: EmergingWinnerTrader;
  /** Stands in until the wallet's own record has come. */
  prefetchedSummary?: WalletPerformance;
  /** Takes the press, which otherwise opens the trader's page. */
  onWalletPress?: (wallet: WalletPerformance) => void;
}

/** A trader with a scoring, with all that is known of their wallet. */
export function TraderDiscoveryCard({ item, prefetchedSummary, onWalletPress }: TraderDiscoveryCardProps) {
  const detail = useWalletPerformanceDetail(item.walletAddress.toLowerCase());
  const summary = detail.data?.data ?? prefetchedSummary;
  return (
    <EmergingWinnerCard
      trader={item}
      walletSummary={summary}
      showFooterActions
      activePositionsCount={summary?.intelligence?.summary?.activePositionsCount ?? 0}
      onPress={() =>
        onWalletPress ? onWalletPress(summary ?? winnerToSummary(item)) : openTraderRecord(item.walletAddress)
      }
      testID={`trader.winner-card.${item.walletAddress.toLowerCase()}`}
    />
  );
}
