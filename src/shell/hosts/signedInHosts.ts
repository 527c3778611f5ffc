import { late } from '@/ui/late';
import type { HostTable } from './Hosts';

// A host lives as long as a person is signed in, whatever screen they are on: it follows a payment, or shows a
// banner. One line adds one. It loads after the first screen, so it takes no properties and no children. What screens
// read of it is a store.

/** Those that draw nothing, or stay under the screens. */
export const HOSTS_BELOW_SCREENS: HostTable = {
  comboDraft: late(
    () => import('@/features/combos/draft/ComboDraftSessionBridge'),
    'ComboDraftSessionBridge',
  ),
  comboSales: late(() => import('@/features/combos/sell/ComboSaleFollower'), 'ComboSaleFollower'),
  openOrders: late(() => import('@/core/trading/orders/placed/OpenOrdersHost'), 'OpenOrdersHost'),
  purchaseRecovery: late(
    () => import('@/features/trade/notices/PredictionPurchaseRecoveryHost'),
    'PredictionPurchaseRecoveryHost',
  ),
  depositNotices: late(
    () => import('@/features/transfers/deposits/FundingDepositReconciler'),
    'FundingDepositReconciler',
  ),
  pendingSends: late(() => import('@/features/send/pending/PendingSendReconciler'), 'PendingSendReconciler'),
  unsettledTransfers: late(
    () => import('@/features/transfers/relay/UnsettledTransfersHost'),
    'UnsettledTransfersHost',
  ),
  cashOuts: late(() => import('@/features/transfers/cashOut/CashOutRecoveryHost'), 'CashOutRecoveryHost'),
  rampOrder: late(() => import('@/features/ramp/status/TransactionStatusHost'), 'TransactionStatusHost'),
};

/** Banners and modals; a later one is drawn over an earlier one. Sheets cover them all. */
export const HOSTS_ABOVE_SCREENS: HostTable = {
  purchaseNotice: late(
    () => import('@/features/trade/notices/PredictionPurchaseNotice'),
    'PredictionPurchaseNotice',
  ),
  launchFlow: late(() => import('@/features/onboarding/launch/LaunchFlowProvider'), 'LaunchFlowProvider'),
  dailyReward: late(
    () => import('@/features/rewards/dailyCheckIn/DailyCheckInModalHost'),
    'DailyCheckInModalHost',
  ),
  transactionStatus: late(
    () => import('@/features/transfers/status/TransactionStatusBannerHost'),
    'TransactionStatusBannerHost',
  ),
};
