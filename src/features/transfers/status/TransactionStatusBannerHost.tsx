import { useTransactionStatus } from '@/features/ramp/status/transactionStatus';
import { TransactionStatusBanner } from './TransactionStatusBanner';

/** The banner over the one order that the app follows. */
export function TransactionStatusBannerHost() {
  const { activeTransaction, isVisible, dismissTransaction, showHiddenTransaction, retryPolling } =
    useTransactionStatus();
  return (
    <TransactionStatusBanner
      transaction={activeTransaction}
      collapsed={!isVisible}
      onDismiss={dismissTransaction}
      onExpand={showHiddenTransaction}
      onRetry={retryPolling}
    />
  );
}
