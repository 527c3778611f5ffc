import { useEffect, useEffectEvent } from 'react';
import { useEndedOrders } from '../trade/usePlacedOrder';
import type { AssistantMessage } from './conversationState';

/** Takes the marks off orders whose fate is known, also those of an earlier visit, whose cards may be closed. */
export function useLeftOrders(
  messages: readonly Pick<AssistantMessage, 'pendingOrders'>[],
  onSettled: (orderId: string) => void,
): void {
  const ended = useEndedOrders(messages.flatMap(({ pendingOrders }) => pendingOrders ?? []));
  const settle = useEffectEvent(() => {
    for (const orderId of ended.split(',')) onSettled(orderId);
  });
  useEffect(() => {
    if (ended) settle();
  }, [ended]);
}
