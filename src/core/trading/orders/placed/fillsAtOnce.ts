import { queryClient } from '@/core/query';
import {
  type OrderbookLevel,
  predictionOrderBookQueryKey,
} from '@/core/realtime/orderBook/usePolymarketOrderBook';
import type { SentOrder } from './openOrders';

/** Whether an order at this price fills at once, by the book that its screen has shown. */
export function fillsAtOnce({
  tokenId,
  side,
  price,
}: Pick<SentOrder, 'tokenId' | 'side' | 'price'>): boolean {
  const book = queryClient.getQueryData<Record<'bids' | 'asks', OrderbookLevel[]>>(
    predictionOrderBookQueryKey(tokenId),
  );
  const offers = (side === 0 ? book?.asks : book?.bids) ?? [];
  return offers.some((offer) => offer.size > 0 && (side === 0 ? offer.price <= price : offer.price >= price));
}
