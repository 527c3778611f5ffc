import { isSignedInAs } from '@/core/trading/purchases/buyer';
import { isConfirmedFill, type PredictionPurchaseAttempt } from '@/core/trading/purchases/purchaseAttempt';
import { usePurchaseStore } from '@/core/trading/purchases/purchaseStore';
import { openExecutionThesisComposer } from '@/frame/routes/thesisSessions';
import { getAppState } from '@/platform/appState';

export function canSharePurchase(attempt: PredictionPurchaseAttempt | undefined): boolean {
  if (!attempt?.status || !attempt.display || !attempt.shareAfterFill || attempt.shareHandled) return false;
  return attempt.terms.platform === 'polymarket' && isConfirmedFill(attempt.status);
}

/** Opens the composer for a filled purchase, once. It may not be the account's last one any more. */
export function sharePurchase(account: string, attempt: PredictionPurchaseAttempt): void {
  if (!isSignedInAs(account) || getAppState() === 'background') return;
  if (!attempt.display || !canSharePurchase(attempt)) return;
  const { purchaseId, terms, display, status } = attempt;
  if (terms.target.kind === 'hip4_ioc') return;
  const isYes = terms.outcome === 'YES';
  const orderId = status?.result?.orderId;
  openExecutionThesisComposer({
    ...(orderId && { orderId }),
    orderHash: terms.target.orderHash,
    optimistic: {
      market: { conditionId: terms.marketId, title: display.marketTitle, imageUrl: display.marketImageUrl },
      thesis: {
        type: isYes ? 'leaning_yes' : 'leaning_no',
        label: isYes ? 'Leaning Yes' : 'Leaning No',
        outcomeLabel: display.outcomeLabel,
        entryPrice: Number(status?.result?.averagePrice),
      },
    },
  });
  usePurchaseStore.getState().markShared(account, purchaseId);
}
