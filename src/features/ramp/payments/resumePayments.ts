import { useEffect } from 'react';
import type { RampService } from '@/core/sdk/funding/RampService';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useSession } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { useIsOnline } from '@/ui/feedback/useIsOnline';
import { showPurchase } from '../screens/showPurchase';
import { askForOrder } from '../status/askForOrder';
import { isTerminalRampStatus, mapRampStatus, useTransactionStatus } from '../status/transactionStatus';
import { forgetOpenPayment, type OpenPayment, readOpenPayments } from './openPayments';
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
  const { known } = usePaymentSearches.getState();
  const left = readOpenPayments(noteOwner().subject).filter(
    ({ details }) => !known.has(details.partnerOrderId),
  );
  if (left.length === 0) return;
  const followed = left.filter(({ followedAs }) => followedAs !== undefined);
  for (const { details } of followed) {
    keepPayment(details.partnerOrderId, { isOnScreen: false, isPaid: true });
  }
  void showRunning(ramp, followed);
  for (const payment of left) if (!payment.followedAs) void takeUpPayment(ramp, payment).leave();
}

/** Of the orders that were followed, the newest that has not ended is shown. Those that ended meanwhile are no news. */
async function showRunning(ramp: RampService, payments: OpenPayment[]): Promise<void> {
  const owner = noteOwner();
  const orders = payments.flatMap(({ followedAs, details }) => (followedAs ? [{ followedAs, details }] : []));
  const running = await Promise.all(
    orders.map(async ({ followedAs: id, details }) => {
      const { provider, partnerOrderId: externalTransactionId } = details;
      const order = await askForOrder(ramp, { id, externalTransactionId, provider }).catch(() => undefined);
      const hasEnded = order !== undefined && isTerminalRampStatus(mapRampStatus(order.status));
      if (hasEnded && owner.isCurrent()) forgetEndedOrder(id);
      return !hasEnded;
    }),
  );
  const newest = orders.findLast((_order, index) => running[index]);
  // What the person has begun in the meantime stays.
  if (!newest || !owner.isCurrent() || useTransactionStatus.getState().activeTransaction) return;
  showPurchase(newest.followedAs, newest.details);
}

/** An order that has ended needs nobody to look after it. */
export function forgetEndedOrder(orderId: string): void {
  const { subject } = noteOwner();
  const ended = readOpenPayments(subject).find(({ followedAs }) => followedAs === orderId);
  if (ended) forgetOpenPayment(subject, ended);
}
