import { useEffect, useEffectEvent } from 'react';
import { toServerTime } from '@/core/serverClock';
import { showOnScreen } from '@/core/trading/orders/ordersOnScreen';
import { followOrder, useFollowedOrders } from '@/core/trading/orders/placed/followOrders';
import type { UnifiedOrderResult } from '@/core/trading/orders/unifiedOrder';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import type { PendingAssistantOrder, SettledOutcome } from './pendingOrder';

type Marked = Pick<PendingAssistantOrder, 'orderId' | 'accountId' | 'strategy' | 'submittedAt'>;

/** Follows marked orders, also those of an earlier visit. Gives the ids of those whose fate is known, as one text. */
export function useEndedOrders(marks: readonly Marked[]): string {
  const follow = useEffectEvent(() => {
    for (const { submittedAt = '', ...order } of marks) {
      followOrder({ ...order, sentAt: toServerTime(Date.parse(submittedAt)) });
    }
  });
  const ids = marks.map(({ orderId }) => orderId);
  const all = ids.join();
  useEffect(() => {
    if (all) follow();
  }, [all]);
  // A text stays the same while an order is only asked for once more.
  return useFollowedOrders(({ standings }) => ids.filter((id) => standings[id]?.end).join());
}

/** Tells on the card what becomes of its order. Once that is out of sight, a toast does. */
export function usePlacedOrder(
  order: PendingAssistantOrder | undefined,
  onSettled: (order: PendingAssistantOrder, outcome: SettledOutcome, answer: UnifiedOrderResult) => void,
): void {
  const orderId = order?.orderId;
  const isShown = useIsScreenShown();
  useEffect(() => (orderId && isShown ? showOnScreen(orderId) : undefined), [orderId, isShown]);

  const endedId = useEndedOrders(order ? [order] : []);
  const settle = useEffectEvent(() => {
    const { end, answer } = useFollowedOrders.getState().standings[endedId] ?? {};
    if (order && end) onSettled(order, end, answer ?? { orderId: order.orderId, orderHash: order.orderId });
  });
  useEffect(() => {
    if (endedId) settle();
  }, [endedId]);
}
