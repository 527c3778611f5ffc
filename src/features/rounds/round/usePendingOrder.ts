import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useSession } from '@/core/session';
import {
  getUpOrDownOrderStatusPollInterval,
  type PendingUpOrDownOrderStatus,
  reconcilePendingUpOrDownOrder,
} from '../orders/reconcileOrder';
import { restorePendingOrder, settlePendingOrder, useRoundTradeStore } from '../orders/roundTradeStore';

const JUST_SENT: PendingUpOrDownOrderStatus = { stage: 'checking_order', requiresAcknowledgement: false };
/** Most orders are answered sooner than this, and nobody needs to hear that they are being looked for. */
const FIRST_LOOK_MS = 1000;

/** The order whose outcome is open, followed while a round is on screen. */
export function usePendingOrder(isActive: boolean) {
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

  const receipt = status.fillReceipt;
  useEffect(() => {
    if (pending && receipt && !submitting) settlePendingOrder(pending, receipt);
  }, [pending, receipt, submitting]);

  const hasLooked = dataUpdatedAt > (pending?.submittedAt ?? 0);
  return {
    pending,
    /** None while the order's own answer is still likely to come first. */
    status: pending && (hasLooked || !submitting) ? status : undefined,
    isRestored: !needsRestoring,
  };
}
