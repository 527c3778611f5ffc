import type { PredictionPurchaseAttempt } from '@/core/trading/purchases/purchaseAttempt';
import { openPositionMarket } from '@/frame/routes/openMarket';
import { openSupport } from '@/frame/routes/openSupport';
import type { ToastAction } from '@/ui/feedback/CustomToast';
import { t } from '@/ui/language';
import type { PurchaseProgress } from './purchaseProgressCopy';
import { canSharePurchase, sharePurchase } from './sharePurchase';

/** The one thing that a person can do about their purchase now, where the app has a screen for it. */
export function purchaseActionOf(
  account: string,
  attempt: PredictionPurchaseAttempt,
  { action }: PurchaseProgress,
): ToastAction | undefined {
  if (action === 'support') {
    return { label: t('purchase.contactSupport', 'Contact support'), onPress: openSupport };
  }
  // Where the price has moved on, the next one may be as good.
  if (action === 'review' || attempt.status?.state === 'unfilled') return reviewAction(attempt);
  if (!canSharePurchase(attempt)) return undefined;
  return { label: t('purchase.shareThesis', 'Share thesis'), onPress: () => sharePurchase(account, attempt) };
}

/** The buy screen again, or the page of the market: a restart loses the entry, and the exchange's markets need none. */
function reviewAction({ terms, display }: PredictionPurchaseAttempt): ToastAction | undefined {
  // The first prediction on the house has a screen of its own.
  if (terms.sponsorship) return undefined;
  const { platform, marketId, outcome } = terms;
  const openMarket = () =>
    openPositionMarket({
      platform,
      ...(platform === 'polymarket' ? { conditionId: marketId } : { marketId, hip4OutcomeSide: outcome }),
    });
  return { label: t('purchase.review', 'Review'), onPress: () => void (display?.openAgain ?? openMarket)() };
}
