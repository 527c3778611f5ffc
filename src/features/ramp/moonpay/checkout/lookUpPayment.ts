import type { RampOrder } from '@/core/sdk/funding/rampRecords';
import { t } from '@/ui/language';
import { type MoonPayPaymentResult, readPaymentResult } from '../paymentResult';
import { type CheckoutRun, endWith, goTo } from './checkoutRun';

/** Milliseconds before each further look. The backend may hear of a payment a little later than the app. */
const NEXT_LOOKS_MS = [1000, 2000, 3000, 5000, 5000, 10_000];
/** Looks that pass before the person reads that nobody knows. */
const PATIENT_LOOKS = 3;
const MOST_LOOKS = 30;

/**
 * Asks the backend what has become of the payment until it knows, also after the sheet has been closed. Nothing here pays
 * or starts anything.
 */
export async function lookUpPayment(run: CheckoutRun, orderId?: string): Promise<void> {
  const { store, owner } = run;
  const { isLookingUp, end } = store.getState();
  run.orderId = orderId ?? run.orderId;
  if (isLookingUp || end?.kind === 'pending') return;
  goTo(run, 'checking-result', {
    statusText: t('ramp.moonpay.checkingResult', 'Checking your payment with MoonPay'),
    isLookingUp: true,
  });
  for (let look = 1; look <= MOST_LOOKS && owner.isCurrent(); look++) {
    const result = readPaymentResult(await findOrder(run));
    if (!owner.isCurrent()) break;
    if (result.kind !== 'unknown' || look >= PATIENT_LOOKS) show(run, result);
    if (result.kind !== 'unknown') break;
    const delay = NEXT_LOOKS_MS[Math.min(look, NEXT_LOOKS_MS.length) - 1];
    await new Promise((resolve) => setTimeout(resolve, delay));
  }
  store.setState({ isLookingUp: false });
}

function show(run: CheckoutRun, { orderId, ...end }: MoonPayPaymentResult): void {
  endWith(run, end);
  if (orderId) run.payload.onOrderCreated?.(orderId);
}

/**
 * A request that fails says nothing about the payment. Nor does another order: a deposit may have one from an earlier try,
 * and while the backend doesn't know of this payment yet, it answers with that one.
 */
async function findOrder({ ramp, payload, orderId }: CheckoutRun): Promise<RampOrder | undefined> {
  const { fundingIntentId, partnerOrderId } = payload;
  const request = fundingIntentId
    ? ramp?.getMoonPayFundingOrder(fundingIntentId, orderId)
    : ramp?.getOrderByPartnerId(partnerOrderId, 'moonpay');
  const order = await request?.catch(() => undefined);
  return order?.partnerOrderId && order.partnerOrderId !== partnerOrderId ? undefined : order;
}
