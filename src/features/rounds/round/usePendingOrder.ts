import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useSession } from '@/core/session';
import { showOnScreen } from '@/core/trading/orders/ordersOnScreen';
import {
  getUpOrDownOrderStatusPollInterval,
  type PendingUpOrDownOrderStatus,
  reconcilePendingUpOrDownOrder,
} from '../orders/reconcileOrder';
import {
  failPendingOrder,
  restorePendingOrder,
  settlePendingOrder,
  useRoundTradeStore,
} from '../orders/roundTradeStore';

const JUST_SENT: PendingUpOrDownOrderStatus = { stage: 'checking_order', requiresAcknowledgement: false };
/** Most orders are answered sooner than this, and nobody needs to hear that they are being looked for. */
const FIRST_LOOK_MS = 1000;

/** The order whose outcome is open, followed while a round is on screen: its own or another. */
export function usePendingOrder(shownSlug: string, isActive: boolean) {
  const { isSignedIn } = useSession();
  const pending = useRoundTradeStore((state) => state.pending);
  const submitting = useRoundTradeStore((state) => state.submitting);
  const needsRestoring = isSignedIn && pending === undefined;
  useEffect(() => {
    if (needsRestoring) void restorePendingOrder();
  }, [needsRestoring]);

  const { data: status = JUST_SENT, dataUpdatedAt } = useQuery({
    queryKey: ['up-or-down', 'pending-order', pending?.idempotencyKey],
    queryFn: () => (pending ? reconcilePendingUpOrDownOrder(pending) : JUST_SENT),
    enabled: isActive && Boolean(pending),
    initialData: JUST_SENT,
    initialDataUpdatedAt: pending?.submittedAt,
    staleTime: FIRST_LOOK_MS,
    refetchInterval: () => getUpOrDownOrderStatusPollInterval(pending?.submittedAt ?? 0, Date.now()),
    gcTime: 0,
  });

  // Its own round shows the receipt. Elsewhere a toast says how it ended.
  const shownId = isActive && pending?.slug === shownSlug ? pending.orderId : undefined;
  useEffect(() => (shownId ? showOnScreen(shownId) : undefined), [shownId]);

  // A failure on the way has no order yet: the round tells it.
  useEffect(() => (isActive ? showOnScreen(shownSlug) : undefined), [isActive, shownSlug]);

  const { fillReceipt: receipt, failure } = status;
  useEffect(() => {
    if (!isActive || !pending || submitting) return;
    if (receipt) settlePendingOrder(pending, receipt);
    else if (failure) failPendingOrder(pending, failure);
  }, [pending, receipt, failure, submitting, isActive]);

  const hasLooked = dataUpdatedAt > (pending?.submittedAt ?? 0);
  return {
    pending,
    /** None while the order's own answer is still likely to come first. */
    status: pending && (hasLooked || !submitting) ? status : undefined,
    isRestored: !needsRestoring,
  };
}
