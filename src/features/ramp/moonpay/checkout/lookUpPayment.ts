import { t } from '@/ui/language';
import { readPaymentResult } from '../paymentResult';
import { type CheckoutRun, endWith, goTo, mayHavePaid } from './checkoutRun';

/** Call it before there is anything to pay with. False when the device cannot keep a note of the payment. */
export function allowPayment(run: CheckoutRun): boolean {
  if (run.isPayable) return true;
  try {
    run.payment.open();
    run.isPayable = true;
  } catch {}
  return run.isPayable;
}

/** It turned out that nobody could pay here. */
export function takePaymentAway(run: CheckoutRun): void {
  run.isPayable = false;
  run.payment.forget();
}

/**
 * Asks the backend what has become of the payment until it knows, also after the sheet has been closed. Nothing here pays
 * or starts anything. True when it is certain that nobody has paid: what comes next is the caller's.
 */
export async function lookUpPayment(run: CheckoutRun, orderId?: string): Promise<boolean> {
  const { store, owner, payment, payload } = run;
  const { isLookingUp, end } = store.getState();
  if (orderId) payment.learn({ moonPayOrderId: orderId });
  if (isLookingUp || end?.kind === 'pending') return false;
  goTo(run, 'checking-result', {
    statusText: t('ramp.moonpay.checkingResult', 'Checking your payment with MoonPay'),
    isLookingUp: true,
  });
  const fate = await payment.findOut(() => endWith(run, readPaymentResult(undefined)));
  store.setState({ isLookingUp: false });
  if (!owner.isCurrent()) return false;
  if (fate?.kind === 'unpaid') {
    // Closing the sheet starts no second search.
    run.isPayable = false;
    if (!mayHavePaid(run)) return true;
  }
  const order = fate?.order && { ...fate.order, id: fate.order.id ?? payload.partnerOrderId };
  const { orderId: followed, ...result } = readPaymentResult(order);
  endWith(run, result);
  if (followed) payload.onOrderCreated?.(followed);
  return false;
}
