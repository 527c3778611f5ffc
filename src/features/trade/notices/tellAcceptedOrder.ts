import { sayOutcome, splitAnswer } from '@/core/markets/texts/outcomeTexts';
import { showOrderEndToast, showSentOrderToast } from '@/core/trading/notices/predictionToasts';
import { t } from '@/ui/language';
import type { OrderMode } from '../order/orderControls';
import type { OrderEnd } from '../order/sendOrder';
import { soldText } from '../sell/saleTexts';
import { fillTitle } from './purchaseProgressCopy';

interface TradedOutcome {
  isBuy: boolean;
  outcomeLabel: string;
  marketTitle?: string;
}

interface AcceptedOrder extends TradedOutcome {
  mode: OrderMode;
  isLinked: boolean;
  /** As long as more news can come. */
  submitted: string;
}

/** Says what the venue has made of an order that it took. */
export function tellAcceptedOrder(
  order: AcceptedOrder,
  { outcome, result }: Extract<OrderEnd, { kind: 'accepted' }>,
): void {
  const id = result.orderId || result.orderHash;
  const shares = result.fillReceipt?.filledShares;
  // The rest of a market order is dropped: "submitted" would leave the person thinking that all has been traded.
  const isCutShort = outcome === 'partially_filled' && order.mode === 'market';
  // The venue's own news follow for the managed account only.
  const isEnd = isCutShort || (outcome === 'filled' && order.isLinked);
  if (isEnd && shares) showOrderEndToast(describeTradeEnd(order, shares, isCutShort), id);
  else showSentOrderToast(order.submitted, id);
}

/** What has changed hands, for a toast. */
export function describeTradeEnd(
  { isBuy, outcomeLabel: outcome, marketTitle: eventTitle }: TradedOutcome,
  shares: number,
  isPartial: boolean,
) {
  if (!isBuy) return { message: soldText(shares, isPartial, t), outcome, eventTitle };
  const { answer, about } = splitAnswer(outcome);
  return { message: fillTitle(String(shares), sayOutcome(answer, t), isPartial), outcome: about, eventTitle };
}
