import type { RampService } from '@/core/sdk/funding/RampService';
import { replaceOpenCheckout } from '../replaceOpenCheckout';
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

/**
 * Gives up an order that pays into a Cash deposit, so that it does not block the next one. The backend refuses it for what
 * it knows to be paid. That it agrees proves nothing: it may hear of the payment later.
 */
export async function abandonPayment(
  ramp: RampService,
  { orderRequest }: CoinbaseHeadlessBuyPayload,
  { attemptId }: CoinbasePayment,
): Promise<void> {
  const { fundingIntentId } = orderRequest;
  if (!fundingIntentId || !attemptId) return;
  await ramp.abandonFundingIntentCheckout(fundingIntentId, attemptId).catch(() => undefined);
}
