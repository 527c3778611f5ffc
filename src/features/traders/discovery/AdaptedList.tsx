import { formatRelativeTime } from '../activity/activityStream';
import { WalletPerformanceCard, WalletPerformanceCardSkeleton } from '../card/WalletPerformanceCard';
import type { WalletPerformance } from '../performance/walletPerformance';
import { TraderRows, type TraderRowsProps } from './TraderRows';

interface AdaptedListProps extends Omit<TraderRowsProps, 'rows' | 'skeleton'> {
  wallets: readonly WalletPerformance[];
  /** The cards open nothing by themselves. */
  onWalletPress?: (wallet: WalletPerformance) => void;
}

/** Wallets by their records. */
export const AdaptedList = ({ wallets, onWalletPress, ...list }: AdaptedListProps) => (
  <TraderRows
    {...list}
    skeleton={<WalletPerformanceCardSkeleton />}
    rows={wallets.map((wallet) => ({
      key: wallet.walletAddress,
      card: (
        <WalletPerformanceCard
          wallet={wallet}
          onPress={onWalletPress && (() => onWalletPress(wallet))}
          formatTimeAgo={formatRelativeTime}
        />
      ),
    }))}
  />
);
