import { openTraderRecord, type TraderRecordParams } from '@/frame/routes/socialRoutes';
import { useTraderDetailStore } from '../detail/traderDetailStore';
import type { WalletPerformance } from '../performance/walletPerformance';

/** Opens the page of a wallet with the record that a list has of it. */
export function openWalletRecord(wallet: WalletPerformance, params?: TraderRecordParams): void {
  useTraderDetailStore.getState().setWallet(wallet);
  openTraderRecord(wallet.walletAddress, params);
}
