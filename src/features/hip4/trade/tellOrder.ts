import { showPredictionInfoToast, showPredictionToast } from '@/core/trading/notices/predictionToasts';
import type { PurchaseDisplay } from '@/core/trading/purchases/purchaseAttempt';
import { describeTradeEnd } from '@/features/trade/notices/tellAcceptedOrder';
import { t } from '@/ui/language';
import type { Hip4PlacementResult } from './useHip4Trading';

interface AcceptedOrder {
  isBuy: boolean;
  /** As many as were asked for. */
  shares: number;
  display: Pick<PurchaseDisplay, 'marketTitle' | 'outcomeLabel'>;
}

/** Says what the exchange has made of an order that it took. Nothing else tells of its trades. */
export function tellHip4Order(
  { isBuy, shares, display }: AcceptedOrder,
  { error, filledShares }: Hip4PlacementResult,
): void {
  if (error) showPredictionInfoToast(error);
  else if (filledShares) {
    const trade = describeTradeEnd({ isBuy, ...display }, filledShares, filledShares < shares);
    showPredictionToast({ type: 'order-filled', ...trade });
  } else {
    const submitted = isBuy
      ? t('hip4.trade.buySubmitted', 'Buy order submitted')
      : t('hip4.trade.sellSubmitted', 'Sell order submitted');
    showPredictionInfoToast(submitted, true);
  }
}
