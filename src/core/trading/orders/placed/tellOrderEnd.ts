import { findVenueMarkets } from '@/core/markets/venueMarkets';
import { noteOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { describePredictionExecution } from '../../notices/executionStatus';
import { showPredictionToast } from '../../notices/predictionToasts';
import { getPredictionToastPresentation, type PredictionToastOptions } from '../../notices/toastPresentation';
import type { SentOrder } from './openOrders';
import type { OrderStanding, PlacedOrderEnd } from './orderStanding';

/** One toast that says what became of an order, for somebody who may have left its screen long ago. */
export async function tellOrderEnd(
  order: SentOrder,
  end: PlacedOrderEnd,
  { answer, misses }: OrderStanding,
): Promise<void> {
  // By now the person knows of the one that took its place. "Failed" would seem to be about that.
  if (misses > 0 && order.isRepeated) return;
  const owner = noteOwner();
  const marketOf = await findVenueMarkets(order.platform === 'polymarket' ? [order.marketId] : []);
  if (!owner.isCurrent()) return;
  const { question = order.marketTitle, clobTokenIds = [], outcomes = [] } = marketOf(order.marketId) ?? {};
  const named = {
    side: order.side === 0 ? 'BUY' : 'SELL',
    outcome: outcomes[clobTokenIds.indexOf(order.tokenId)] ?? order.outcomeLabel,
    eventTitle: question,
  } as const;
  const { filledShares, averagePrice, filledNotionalUsd } = answer?.fillReceipt ?? {};
  const traded = {
    ...named,
    shares: filledShares ?? undefined,
    price: averagePrice ?? undefined,
    amount: filledNotionalUsd ?? undefined,
  };
  const { size: shares, price } = order;
  const ordered = { ...named, shares, price: order.strategy === 'LIMIT' ? price : undefined };
  // It may be one of several for the same market.
  const name = getPredictionToastPresentation({ type: 'order-placed', ...ordered }, translate)?.detail;
  const show = (told: PredictionToastOptions) => showPredictionToast({ ...told, orderId: order.orderId });
  const tell = (type: 'info' | 'error', message: string, detail: string) =>
    show({ type, message, description: name ? `${name} · ${detail}` : detail });
  const status = describePredictionExecution(translate);
  switch (end) {
    case 'filled':
      return show({ type: 'order-filled', ...traded });
    case 'partially_filled':
      return show({ type: 'order-filled', ...traded, message: status.partial.title });
    case 'resting': {
      const message = translate('assistant.trade.resting', 'Order open');
      return show({ type: 'order-placed', ...ordered, message });
    }
    case 'unfilled':
      return tell('info', status.unfilled.title, status.unfilled.detail);
    case 'rejected':
      return tell('error', translate('trade.order.rejected', 'Order rejected'), describeNothingTraded());
    case 'missing':
      return tell('error', status.failed.title, describeMissingOrder());
    case 'unknown':
      return tell('info', status.unknown.title, status.unknown.detail);
  }
}

export const describeNothingTraded = () => translate('trade.order.nothingTraded', 'Nothing was traded.');

export const describeMissingOrder = () =>
  translate('hip4.order.notArrived', 'Your order did not reach the exchange. Nothing was traded.');
