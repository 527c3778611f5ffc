import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { SportsMarket } from '@/core/sports/hubGame';

/** The orders on these markets. */
export function matchOrders(
  orders: readonly PredictionOrder[],
  markets: readonly Pick<SportsMarket, 'id' | 'conditionId'>[],
): PredictionOrder[] {
  const ids = new Set(
    markets.flatMap(({ id, conditionId }) => [id, conditionId, `polymarket:${conditionId}`]),
  );
  return orders.filter(({ marketId }) => ids.has(marketId));
}

/** An order that the person has asked to cancel. */
export interface TrackedOrder {
  /** As it was last heard of. */
  order: PredictionOrder;
  /** Nobody knows whether the cancellation arrived. */
  failed: boolean;
}

/** By order id. */
export type TrackedOrders = ReadonlyMap<string, TrackedOrder>;

/** The order has ended and will not change any more. */
export const isFinalStatus = (status: string): boolean => ['cancelled', 'filled', 'expired'].includes(status);

/** The open orders, then those that were asked to be cancelled and have left the list since. */
export function listMatchOrders(
  matched: readonly PredictionOrder[],
  tracked: TrackedOrders,
): PredictionOrder[] {
  const listed = new Set(matched.map(({ id }) => id));
  return [
    ...matched.map((order) => {
      const known = tracked.get(order.id)?.order;
      return known && isFinalStatus(known.status) ? known : order;
    }),
    ...[...tracked.values()].flatMap(({ order }) => (listed.has(order.id) ? [] : order)),
  ];
}

/** Shares come as floating-point numbers: 10.1 less 4.2 is 5.8999… */
export const toShares = (amount: number): number => Number(amount.toFixed(4));

export const getRemainingShares = ({ size, filledSize }: PredictionOrder): number =>
  Math.max(0, toShares(size - filledSize));
