import { queryOptions, useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { type PlacedOrder, readPlacedOrder } from '@/core/trading/orders/readPlacedOrder';
import {
  getOrderOutcome,
  type UnifiedOrderRequest,
  type UnifiedOrderResult,
} from '@/core/trading/orders/unifiedOrder';
import type { PendingAssistantOrder, SettledOutcome } from './pendingOrder';

const POLL_MS = 3000;

/** What an answer proves about an order of unknown fate; null while it proves nothing. */
export function readSettlement(
  answer: UnifiedOrderResult | null | undefined,
  strategy?: UnifiedOrderRequest['strategy'],
): SettledOutcome | null {
  if (!answer) return null;
  const isOpen = ['LIVE', 'OPEN'].includes(answer.status?.trim().toUpperCase() ?? '');
  // A market order is never open for long: the venue has yet to match it.
  if (isOpen && strategy === 'MARKET') return null;
  // Without its own words about the order, only an open one is known to be a limit order.
  const outcome = getOrderOutcome(answer, strategy ?? (isOpen ? 'LIMIT' : 'MARKET'));
  return outcome === 'pending' ? null : outcome;
}

/** Asks again and again: whoever follows the same order shares the answers. */
export const placedOrderQuery = (order: PlacedOrder | undefined) =>
  queryOptions({
    queryKey: ['assistant-order', order?.accountId, order?.orderId],
    queryFn: async () => (order && (await readPlacedOrder(order))) ?? null,
    enabled: order !== undefined,
    refetchInterval: POLL_MS,
    gcTime: 0,
  });

/** Follows an order until its fate is known. It asks, and never sends anything. */
export function usePlacedOrder(
  order: PendingAssistantOrder | undefined,
  onSettled: (order: PendingAssistantOrder, outcome: SettledOutcome, answer: UnifiedOrderResult) => void,
): void {
  const { data: answer } = useQuery(placedOrderQuery(order));
  const outcome = readSettlement(answer, order?.strategy);
  const settle = useEffectEvent(() => {
    if (order && outcome && answer) onSettled(order, outcome, answer);
  });
  useEffect(() => {
    if (outcome) settle();
  }, [outcome]);
}
