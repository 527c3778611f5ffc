import type { PredictionPurchaseAttempt } from '@/core/trading/purchases/purchaseAttempt';
import {
  canSharePurchase,
  hasExecutionThesisComposer,
  sharePurchase,
} from '@/core/trading/purchases/sharePurchase';
import type { ToastAction } from '@/ui/feedback/CustomToast';
import { t } from '@/ui/language';
import { openPredictionBuyInputAction } from '../predictionBuy';
import { outcomeLabelOf, type PurchaseProgress } from './purchaseProgressCopy';

let openSupport: (() => void) | undefined;

/** The shell hands over the way to support. Until then the notice has no button for it. */
export function providePurchaseSupport(open: typeof openSupport): void {
  openSupport = open;
}

/** The one thing that a person can do about their purchase now, where the app has a screen for it. */
export function purchaseActionOf(
  account: string,
  attempt: PredictionPurchaseAttempt,
  { action }: PurchaseProgress,
): ToastAction | undefined {
  if (action === 'support') {
    return openSupport && { label: t('purchase.contactSupport', 'Contact support'), onPress: openSupport };
  }
  if (action === 'review') return reviewAction(attempt);
  if (!hasExecutionThesisComposer() || !canSharePurchase(attempt)) return undefined;
  return { label: t('purchase.shareThesis', 'Share thesis'), onPress: () => sharePurchase(account) };
}

/** The buy modal again, with the same outcome and amount. It needs the market's title, which a restart loses. */
function reviewAction(attempt: PredictionPurchaseAttempt): ToastAction | undefined {
  const { terms, display } = attempt;
  const { outcomeTokenId: tokenId, marketId: conditionId } = terms;
  if (!display || !tokenId || terms.sponsorship) return undefined;
  const lastPrice = Number(terms.maximumPrice);
  const outcome = {
    label: outcomeLabelOf(attempt),
    probability: lastPrice,
    price: 1 / lastPrice,
    outcomeIndex: terms.outcome === 'YES' ? 0 : 1,
    tokenId,
    conditionId,
  };
  const onPress = () =>
    openPredictionBuyInputAction({
      eventTitle: display.marketTitle,
      eventImageUrl: display.marketImageUrl,
      outcome,
      side: 'YES',
      tokenId,
      conditionId,
      initialAmount: terms.requestedNotionalUsd,
    });
  return { label: t('purchase.review', 'Review'), onPress };
}
