import { OrderSubmissionUnknownError } from '@/core/trading/orders/orderErrors';
import type { PlacedOrderEnd } from '@/core/trading/orders/placed/orderStanding';
import type { UnifiedOrderRequest } from '@/core/trading/orders/unifiedOrder';

/** An order that is about to leave, or has left without an answer. */
export interface PendingAssistantOrder {
  /** The hash of the signed order. */
  orderId: string;
  idempotencyKey: string;
  /** The trading account that placed it: "mpc" for the managed one, or a linked account's id. */
  accountId: string;
  /** Says what it means when the venue calls the order open: a market order is then still on its way. */
  strategy?: UnifiedOrderRequest['strategy'];
  /** ISO text, once it has been marked. */
  submittedAt?: string;
}

/**
 * The mark under which a source has an order out: its own, or that of the whole card that it stands on. Hand it to the
 * inline trade, or "Check" would offer a purchase.
 */
export const findPendingOrder = <Mark extends { sourceArtifactId: string }>(
  marks: readonly Mark[] | undefined,
  sourceId: string,
): Mark | undefined =>
  marks?.find(({ sourceArtifactId: marked }) => sourceId === marked || sourceId.startsWith(`${marked}:`));

export type SettledOutcome = PlacedOrderEnd;

/**
 * The order that may exist after this failure; null when it can't. `reported` is what the trading service said just
 * before it sent the order.
 */
export function pendingAssistantOrderFromError(
  error: unknown,
  attempt: Omit<PendingAssistantOrder, 'orderId'>,
  reported: PendingAssistantOrder | null,
): PendingAssistantOrder | null {
  if (!(error instanceof OrderSubmissionUnknownError)) return null;
  const { orderId, idempotencyKey } = error;
  return reported ?? { ...attempt, orderId, idempotencyKey: idempotencyKey || attempt.idempotencyKey };
}
