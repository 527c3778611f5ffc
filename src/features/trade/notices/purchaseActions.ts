import type { PredictionPurchaseAttempt } from '@/core/trading/purchases/purchaseAttempt';
import { openSupport } from '@/features/support/openSupport';
import type { ToastAction } from '@/ui/feedback/CustomToast';
import { t } from '@/ui/language';
import { openPredictionBuyInputAction } from '../predictionBuy';
import { outcomeLabelOf, type PurchaseProgress } from './purchaseProgressCopy';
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
  if (action === 'review') return reviewAction(attempt);
  if (!canSharePurchase(attempt)) return undefined;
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
