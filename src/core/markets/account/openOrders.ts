import type { QueryClient } from '@tanstack/react-query';
import { LiveUpdates } from '@/core/query/liveUpdates';
import { FOLLOW_UP_MS, isPredictionAccountQuery } from './accountReconciler';
import { parseTimestamp, timestampToIso } from './timestamps';

/** One row of an open-order list, whatever the venue. */
export interface PredictionOrder {
  id: string;
  platform: string;
  marketId: string;
  marketTitle: string | null;
  imageUrl: string | null;
  side: string;
  outcome: string;
  outcomeIndex?: number;
  price: number;
  /** NaN when unknown. */
  size: number;
  filledSize: number;
  status: string;
  orderType: string;
  createdAt: string;
  filledAt: string | null;
  expiresAt?: string;
  /** Hyperliquid only. Two outcomes of one question share its market id, and their sides the same names. */
  hip4OutcomeId?: number;
  hip4OutcomeSide?: 'YES' | 'NO';
}

/** A change of an order in the venue's own words. */
export interface PolymarketOrderUpdate {
  event_type: 'order';
  id: string;
  asset_id: string;
  market: string;
  side: string;
  price?: string;
  original_size?: string;
  size_matched?: string;
  outcome: string;
  owner: string;
  order_owner: string;
  timestamp?: string | number;
  /** "PLACEMENT", "UPDATE" or "CANCELLATION". */
  type: string;
  associate_trades: unknown;
}

/** Puts an order's change into the account's cached lists at once; lists that were never loaded stay so. */
export function applyPredictionOrderUpdate(
  cache: QueryClient,
  address: string,
  update: PolymarketOrderUpdate,
): void {
  const isOpenOrders = (query: Parameters<typeof isPredictionAccountQuery>[0]) =>
    query.queryKey[0] === 'polymarket-orders' && isPredictionAccountQuery(query, address);
  told.tell(`${address}:${update.id}`, { address, update });
  told.layOverAnswers(cache, 'polymarket-orders', (orders, updates, query) =>
    updates
      .filter((one) => isPredictionAccountQuery(query, one.address))
      .reduce((known, one) => withUpdate(known, one.update), orders as PredictionOrder[]),
  );
  cache.setQueriesData<PredictionOrder[]>(
    { predicate: isOpenOrders },
    (orders) => orders && withUpdate(orders, update),
  );
}

const told = new LiveUpdates<{ address: string; update: PolymarketOrderUpdate }>('order updates', {
  lagMs: FOLLOW_UP_MS,
});

function withUpdate(orders: PredictionOrder[], update: PolymarketOrderUpdate): PredictionOrder[] {
  if (update.type === 'CANCELLATION') return orders.filter(({ id }) => id !== update.id);
  if (update.type === 'UPDATE') return updateOrderFill(orders, update);
  if (orders.some(({ id }) => id === update.id)) return orders;
  const placed = transformWebSocketOrder(update);
  // Without its figures the order waits for the list to be read again.
  return placed.size > 0 && placed.price > 0 ? [{ ...placedOrder, ...placed }, ...orders] : orders;
}

const placedOrder = {
  platform: 'polymarket',
  marketTitle: null,
  imageUrl: null,
  orderType: 'unknown',
  filledAt: null,
} as const;

/** Messages can come out of order, so the filled size only ever grows. */
export function updateOrderFill(
  orders: PredictionOrder[],
  update: Pick<PolymarketOrderUpdate, 'id' | 'original_size' | 'size_matched'>,
): PredictionOrder[] {
  const matched = Number(update.size_matched);
  const isFilled = matched >= Number(update.original_size);
  return orders.map((order) => {
    if (order.id !== update.id) return order;
    const filledSize = Math.max(order.filledSize, matched || 0);
    return { ...order, filledSize, status: isFilled ? 'filled' : order.status };
  });
}

export function transformWebSocketOrder(update: PolymarketOrderUpdate) {
  const size = Number(update.original_size);
  const filledSize = Number(update.size_matched);
  const isFilled = filledSize >= size;
  return {
    id: update.id,
    status: update.type === 'CANCELLATION' ? 'cancelled' : isFilled ? 'filled' : 'open',
    marketId: `polymarket:${update.market}`,
    side: update.side.toLowerCase(),
    size: size || 0,
    filledSize: filledSize || 0,
    price: Number(update.price) || 0,
    outcome: update.outcome,
    createdAt: timestampToIso(parseTimestamp(update.timestamp) ?? undefined),
  };
}
