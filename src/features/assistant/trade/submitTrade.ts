import { noteOwner } from '@/core/session/owner';
import { getOrderOutcome, type UnifiedOrderResult } from '@/core/trading/orders/unifiedOrder';
import type { UnifiedTrading } from '@/core/trading/orders/useUnifiedTrading';
import { refetchAfterOrder } from '@/features/trade/order/afterOrder';
import {
  type PendingAssistantOrder,
  pendingAssistantOrderFromError,
  type SettledOutcome,
} from './pendingOrder';
import type { TradeReview } from './tradeOrder';

export interface TradeSubmission {
  review: TradeReview;
  /** Whose order it is. */
  accountId: string;
  placeOrder: UnifiedTrading['placeOrder'];
  /** Awaited just before the order leaves. When it fails, nothing is sent. */
  onSubmissionPending?: (order: PendingAssistantOrder) => unknown;
}

/**
 * - `settled`: the platform has answered, though perhaps nothing was traded.
 * - `pending`: the order may exist. It must never be sent again.
 * - `refused`: it does not exist.
 * - `dropped`: the session has ended. Do nothing more.
 *
 * Without an `orderId`, the order never came as far as to be reported as pending.
 */
export type TradeEnd =
  | { kind: 'settled'; outcome: SettledOutcome; result: UnifiedOrderResult; orderId?: string }
  | { kind: 'pending'; order: PendingAssistantOrder }
  | { kind: 'refused'; error: unknown; orderId?: string }
  | { kind: 'dropped' };

/** Sends one reviewed order, once; never throws. */
export async function submitTrade(submission: TradeSubmission): Promise<TradeEnd> {
  const { review, accountId, placeOrder, onSubmissionPending } = submission;
  const { order, preview, idempotencyKey } = review;
  const owner = noteOwner();
  const attempt = { accountId, strategy: order.strategy };
  const sent: { order: PendingAssistantOrder | null } = { order: null };
  let result: UnifiedOrderResult;
  try {
    result = await placeOrder({
      ...order,
      ...(preview?.quoteId && { previewQuoteId: preview.quoteId }),
      idempotencyKey,
      async onSubmissionStarted(reported) {
        sent.order = { ...reported, ...attempt };
        await onSubmissionPending?.(sent.order);
      },
    });
  } catch (error) {
    if (!owner.isCurrent()) return { kind: 'dropped' };
    const pending = pendingAssistantOrderFromError(error, { idempotencyKey, ...attempt }, sent.order);
    if (!pending) return { kind: 'refused', error, orderId: sent.order?.orderId };
    refetchAfterOrder(owner);
    return { kind: 'pending', order: pending };
  }
  if (!owner.isCurrent()) return { kind: 'dropped' };
  refetchAfterOrder(owner);
  const outcome = getOrderOutcome(result, order.strategy);
  if (outcome !== 'pending') return { kind: 'settled', outcome, result, orderId: sent.order?.orderId };
  return { kind: 'pending', order: sent.order ?? { orderId: result.orderHash, idempotencyKey, ...attempt } };
}
