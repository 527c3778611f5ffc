import {
  trackAskNuvraTradePreviewed,
  trackAskNuvraTradeSubmitted,
} from '@/core/analytics/trackers/assistant';
import { MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';
import { describePredictionExecution } from '@/core/trading/notices/executionStatus';
import { showPredictionErrorToast, showSentOrderToast } from '@/core/trading/notices/predictionToasts';
import { describeNothingTraded } from '@/core/trading/orders/placed/tellOrderEnd';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import type { TradeEnd } from './submitTrade';
import type { TradeReview } from './tradeOrder';

/** What a person feels and reads in passing, and what analytics learn. */

const describe = ({ order, inputs }: TradeReview) => ({
  platform: 'polymarket',
  orderMode: order.strategy.toLowerCase(),
  sizeUnit: inputs.unit ?? 'value',
  outcomeSide: order.outcomeIndex === 0 ? 'YES' : 'NO',
});

export function tellReviewed(review: TradeReview): void {
  haptics.success();
  const quoteExecutable = review.preview?.executable === true;
  void trackAskNuvraTradePreviewed({ ...describe(review), quoteExecutable });
}

/** For somebody who has closed the card meanwhile, and may take the order for placed. */
export const tellNotSent = (): void =>
  showPredictionErrorToast(
    t('assistant.trade.notSubmitted', 'The order was not submitted. Review it and try again.'),
  );

/** The card itself shows an order of which nothing was traded, as long as it is there. */
export function tellTradeEnd(review: TradeReview, end: TradeEnd, isCardOpen: boolean): void {
  if (end.kind === 'settled') {
    const { outcome, result } = end;
    const fillState = result.fillReceipt?.state ?? null;
    void trackAskNuvraTradeSubmitted({ ...describe(review), status: result.status ?? null, fillState });
    if (outcome === 'unfilled' || outcome === 'rejected') {
      const title = describePredictionExecution(t)[outcome === 'rejected' ? 'failed' : outcome].title;
      if (!isCardOpen) showPredictionErrorToast(title, describeNothingTraded());
      return;
    }
    haptics.success();
    const submitted = t('assistant.trade.submitted', 'Prediction order submitted');
    showSentOrderToast(submitted, result.orderId || result.orderHash);
  } else if (end.kind === 'pending') {
    const standing = { status: 'pending_reconciliation', fillState: 'PENDING_RECONCILIATION' };
    void trackAskNuvraTradeSubmitted({ ...describe(review), ...standing });
    // The order of a linked account has told it already.
    if (end.order.accountId !== MANAGED_ACCOUNT_ID) return;
    const pending = t('assistant.trade.pendingToast', 'Order submitted. Status pending reconciliation.');
    showSentOrderToast(pending, end.order.orderId);
  }
}
