import { useQueries } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { placedOrderQuery, readSettlement } from '../trade/usePlacedOrder';
import type { AssistantMessage } from './conversationState';

/**
 * Follows the orders that are marked as pending, also those of an earlier visit, whose cards may be closed. One that
 * nobody can tell anything about keeps its mark.
 */
export function useLeftOrders(
  messages: readonly Pick<AssistantMessage, 'pendingOrders'>[],
  onSettled: (orderId: string) => void,
): void {
  const marks = messages.flatMap(({ pendingOrders }) => pendingOrders ?? []);
  const answers = useQueries({ queries: marks.map(placedOrderQuery) });
  const settled = marks.filter(({ strategy }, index) => readSettlement(answers[index]?.data, strategy));
  const settle = useEffectEvent(() => {
    for (const { orderId } of settled) onSettled(orderId);
  });
  const settledIds = settled.map(({ orderId }) => orderId).join();
  useEffect(() => {
    if (settledIds) settle();
  }, [settledIds]);
}
