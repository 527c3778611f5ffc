// This removes the secrets that an earlier run may have left, and registers that as it loads. A bare import always
// runs; on the phone a named one waits until its name is first used.
import '@/core/auth/logout';

import { router } from 'expo-router';
import { onBeforeLogout } from '@/core/auth/logout';
import { provideSignInPrompt } from '@/core/sdk/account/useGuestGuard';
import { dropReadsWhenStoreIsFull } from '@/core/sdk/caches/readCaches';
import { onSignedOut } from '@/core/signOut';
import { provideToasts } from '@/core/toasts';
import { provideConnectedAccountsScreen } from '@/core/trading/linked/linkedAccountRecovery';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { removeUnfinishedKeys } from '@/core/trading/linked/signer/keyImports';
import { providePredictionToasts } from '@/core/trading/notices/predictionToasts';
import { provideLegacyWithdraw } from '@/core/trading/orders/legacyWithdraw';
import { isOwnPurchaseOrder } from '@/core/trading/purchases/purchaseStore';
import { provideExecutionThesisComposer } from '@/core/trading/purchases/sharePurchase';
import { openPredictionWithdraw } from '@/features/deposit/entry/fundingRoutes';
import { openHip4BuyInputAction } from '@/features/hip4/trade/buyPayload';
import { provideComboSale, provideHip4Sale } from '@/features/positions/actions/laterActions';
import { PredictionRedemptionRecovery } from '@/features/positions/redemption/PredictionRedemptionRecovery';
import { openExecutionThesisComposer } from '@/features/social/thesis/thesisSessions';
import { drawPredictionToast } from '@/features/trade/notices/PredictionToast';
import { registerAccountRoom } from '@/frame/accountRooms';
import { runGuarded } from '@/frame/navigationGuard';
import { providePositionsPreparation } from '@/frame/openPositions';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { showErrorToast, showInfoToast, showSuccessToast } from '@/ui/feedback/showToast';
import { dismissAllToasts } from '@/ui/feedback/toastLayer';
import { configureKit } from '../configureKit';
import { registerHyperliquid } from '../hyperliquid/registerHyperliquid';
import { clearPushToken } from '../push/clearPushToken';

/**
 * The one place where upper floors register with lower ones. All that is imported here loads with the app, so hand
 * over small functions that `import()` their work. It may be called twice.
 */
export function registerAll(): void {
  configureKit();
  dropReadsWhenStoreIsFull();
  provideToasts({ success: showSuccessToast, error: showErrorToast, info: showInfoToast });
  providePredictionToasts(drawPredictionToast);
  registerHyperliquid();
  registerAccountRoom({
    isPurchaseOrder: isOwnPurchaseOrder,
    useLinkedAccounts,
    RedemptionRecovery: PredictionRedemptionRecovery,
    shareThesis: openExecutionThesisComposer,
  });
  provideExecutionThesisComposer(openExecutionThesisComposer);
  provideConnectedAccountsScreen((params) =>
    runGuarded(500, () => router.push({ pathname: '/connected-accounts', params })),
  );
  providePositionsPreparation(() => {
    import('@/features/portfolio/prefetchPnlData').then(
      ({ prefetchPnlData }) => prefetchPnlData(),
      () => undefined,
    );
  });
  provideLegacyWithdraw(openPredictionWithdraw);
  provideHip4Sale(openHip4BuyInputAction);
  provideComboSale((sale) => void presentSheet(SHEET_IDS.COMBO_SELL, sale).catch(() => undefined));
  removeUnfinishedKeys().catch(() => undefined);
  onSignedOut('toasts', dismissAllToasts);
  onBeforeLogout('push token', clearPushToken);
  provideSignInPrompt((prompt) => void presentSheet(SHEET_IDS.AUTH_PROMPT, prompt).catch(() => undefined));
}
