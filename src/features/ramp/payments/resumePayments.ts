import { useEffect } from 'react';
import type { RampService } from '@/core/sdk/funding/RampService';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useSession } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { useIsOnline } from '@/ui/feedback/useIsOnline';
import { showRunningOrder } from './followedOrders';
import { readOpenPayments, showPaymentRecords } from './openPayments';
import { takeUpPayment } from './payment';
import { keepPayment, searchNow, usePaymentSearches } from './paymentSearches';

/** Whoever shows orders, or offers to pay, begins with this. */
export function useResumedPayments(ramp: RampService | undefined): void {
  const { isSignedIn } = useSession();
  const isOnline = useIsOnline();
  const isAppActive = useIsAppActive();
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever is back, or has a network again, need not wait
  useEffect(() => {
    if (!ramp || !isSignedIn) return;
    resumePayments(ramp);
    searchNow();
  }, [ramp, isSignedIn, isOnline, isAppActive]);
}

/** Takes up the payments that an earlier run of the app has left open. Called again, it does nothing. */
export function resumePayments(ramp: RampService): void {
  const { subject } = noteOwner();
  showPaymentRecords(subject);
  const { known } = usePaymentSearches.getState();
  const left = readOpenPayments(subject).filter(
    ({ details, end }) => end === undefined && !known.has(details.partnerOrderId),
  );
  if (left.length === 0) return;
  const followed = left.filter(({ followedAs }) => followedAs !== undefined);
  for (const { details } of followed) {
    keepPayment(details.partnerOrderId, { isOnScreen: false, isPaid: true });
  }
  void showRunningOrder(ramp, followed);
  for (const payment of left) if (!payment.followedAs) void takeUpPayment(ramp, payment).leave();
}
