import type { RampService } from '@/core/sdk/funding/RampService';
import { noteOwner } from '@/core/session/owner';
import { replaceOpenCheckout } from '../replaceOpenCheckout';
import { mapRampStatus, type RampStatus } from '../status/transactionStatus';
import type { CoinbaseHeadlessBuyPayload } from './coinbaseBuyPayload';

/** An order at Coinbase that waits to be paid, or is paid by now. */
export interface CoinbasePayment {
  /** Coinbase's payment link. */
  url: string;
  method: 'GUEST_CHECKOUT_APPLE_PAY' | 'GUEST_CHECKOUT_GOOGLE_PAY';
  orderId: string;
  /** Of a purchase that pays into a Cash deposit. */
  attemptId?: string;
}

/** Asked once more after a lost answer, the backend finds the same order. */
export async function placeOrder(
  ramp: RampService,
  { orderRequest, partnerOrderId }: CoinbaseHeadlessBuyPayload,
): Promise<CoinbasePayment> {
  const session = await replaceOpenCheckout(ramp, orderRequest.fundingIntentId, () =>
    ramp.createCoinbaseHeadlessOrder({ ...orderRequest, acceptedTerms: true }),
  );
  const isApplePay = /apple/i.test(session.paymentMethod ?? orderRequest.paymentMethod);
  return {
    url: session.widgetUrl,
    method: isApplePay ? 'GUEST_CHECKOUT_APPLE_PAY' : 'GUEST_CHECKOUT_GOOGLE_PAY',
    orderId: session.orderId ?? session.partnerOrderId ?? partnerOrderId ?? '',
    attemptId: session.fundingAttempt?.attemptId,
  };
}

/** Undefined while nobody can tell. */
export async function lookUpOrder(ramp: RampService, orderId: string): Promise<RampStatus | undefined> {
  try {
    const { status: word } = await ramp.getCoinbaseHeadlessOrder(orderId);
    const status = mapRampStatus(word);
    // It also stands for words that the app does not know. They prove no payment.
    return status === 'processing' && word?.toLowerCase() !== status ? undefined : status;
  } catch {
    return undefined;
  }
}

/** An order that nobody pays must not block the next one. Was it paid after all, then it is followed. */
export async function letGoOfOrder(
  ramp: RampService,
  { orderRequest, transactionDetails, onOrderCreated }: CoinbaseHeadlessBuyPayload,
  { orderId, attemptId }: CoinbasePayment,
): Promise<void> {
  const owner = noteOwner();
  const { fundingIntentId } = orderRequest;
  if (fundingIntentId && attemptId) {
    const abandoned = ramp.abandonFundingIntentCheckout(fundingIntentId, attemptId);
    if (await abandoned.then(() => true).catch(() => false)) return;
  }
  const status = await lookUpOrder(ramp, orderId);
  if (owner.isCurrent() && (status === 'processing' || status === 'completed')) {
    onOrderCreated?.(orderId, transactionDetails);
  }
}
