/*
 * Turns orders and sales into the JSON that the backend answers with, in the words of each
 * provider. orderRecord first passes the order through asHeard and takes status, reason and hash
 * from that result, so they agree with each other. The session and preview records give the
 * addresses of provider pages instead, and a person's steering can change where those stand or
 * return to.
 */
import type { Context } from 'hono';
import { digest, type Json } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { isSaidOtherwise } from '../../world/forms.ts';
import { hasHabit } from '../../world/money/habits.ts';
import { providerOrigin } from '../../world/ramp/providerOrigin.ts';
import type { RampProvider } from '../../world/ramp/rampCatalogue.ts';
import { asHeard, type RampOrder } from '../../world/ramp/rampOrders.ts';
import type { RampSale } from '../../world/ramp/rampSales.ts';
import { rampSteering } from '../../world/ramp/rampSteering.ts';

/** The only word of some for an order that nobody has paid. */
const unpaid = (failed: string) => ({ failed, cancelled: failed, expired: failed });

/** What each provider calls its orders. The backend hands these words on; the others are its own. */
const WORDS: Record<RampProvider, Partial<Record<RampOrder['status'], string | number>>> = {
  moonpay: { pending: 'waitingPayment', processing: 'pending', ...unpaid('failed') },
  coinbase: {
    pending: 'ONRAMP_ORDER_STATUS_PENDING_PAYMENT',
    processing: 'ONRAMP_ORDER_STATUS_PROCESSING',
    completed: 'ONRAMP_ORDER_STATUS_COMPLETED',
    ...unpaid('ONRAMP_ORDER_STATUS_FAILED'),
  },
  transak: {
    pending: 'AWAITING_PAYMENT_FROM_USER',
    processing: 'PENDING_DELIVERY_FROM_TRANSAK',
    completed: 'COMPLETED',
    failed: 'FAILED',
    cancelled: 'CANCELLED',
    expired: 'EXPIRED',
    refunded: 'REFUNDED',
  },
  mercuryo: { pending: 'new', processing: 'paid', ...unpaid('order_failed'), cancelled: 'cancelled' },
  onramp: { pending: 0, processing: 2, completed: 4, cancelled: -2, expired: -1 },
};

/** A bank transfer with the wrong name or amount goes back. */
const isMisfit = ({ status, quote: { method } }: RampOrder): boolean =>
  status === 'refunded' && method.kind.endsWith('bank_transfer');

/**
 * The exceptions come first and the table last, as several of them replace a word that the table
 * has. Where a provider has two wordings, the order's id goes into the choice.
 */
function wordOf(sandbox: Sandbox, order: RampOrder): string | number {
  const { id, status, quote, isChallenged } = order;
  const { provider } = quote;
  // The table has no word for an onramp refund, so one that was not a bank transfer goes out as
  // plain refunded.
  if (provider === 'onramp' && isMisfit(order)) return isSaidOtherwise(id, 'misfit') ? -3 : -4;
  // reasonOf gives the matching reason, since failed alone would not show that a transfer went
  // back.
  if (provider === 'moonpay' && isMisfit(order)) return 'failed';
  if (provider === 'mercuryo') {
    // The code was wrong, and can be typed again.
    if (status === 'pending' && isChallenged) return 'descriptor_failed';
    if (status === 'processing' && isSaidOtherwise(id, 'identity check')) return 'order_scheduled';
    // This is the word for processing too, so it does not tell the two apart. The hash in
    // orderRecord goes by the real status and is there all the same.
    if (status === 'completed' && hasHabit(sandbox, 'card-says-paid-at-last', id)) return 'paid';
  }
  // States without a word of their own keep the general one, as completed does for MoonPay. It has
  // to be ?? and not ||, because onramp's word for pending is 0.
  return WORDS[provider][status] ?? status;
}

/** MoonPay tells only by it that a bank transfer never came, or didn't fit. */
function reasonOf(order: RampOrder): string | null {
  const { id, status, quote, failureReason } = order;
  const isMissing = status === 'expired' && quote.method.kind.endsWith('bank_transfer');
  // Other providers, and MoonPay orders that failed in another way, keep the order's own reason,
  // or null when it has none.
  if (quote.provider !== 'moonpay' || !(isMissing || isMisfit(order))) return failureReason ?? null;
  return isSaidOtherwise(id, 'timeout') ? 'timeout_bank_transfer' : 'Bank transfer timeout';
}

/** The order as its provider has reported it. */
export const orderRecord = (sandbox: Sandbox, order: RampOrder): Json => {
  // Everything below reads this and not the order passed in, which may be further along than what
  // the backend has been told.
  const heard = asHeard(sandbox, order);
  const { id, partnerOrderId, status, quote, createdAt } = heard;
  return {
    id,
    partnerOrderId,
    provider: quote.provider,
    status: wordOf(sandbox, heard),
    failureReason: reasonOf(heard),
    fiatAmount: quote.fiatAmount,
    fiatCurrency: quote.fiatCurrency,
    cryptoAmount: quote.cryptoAmount,
    cryptoCurrency: quote.currency.token.symbol,
    network: quote.currency.network,
    txHash: status === 'completed' ? `0x${digest('ramp delivery', id)}` : null,
    createdAt: new Date(createdAt).toISOString(),
  };
};

/**
 * Normally a path on the origin that the request itself came to, so it follows the host and port
 * in use. Steering puts one fixed address in its place, whichever the provider.
 */
const returnAddress = (sandbox: Sandbox, c: Context, personId: string, provider: RampProvider): string =>
  rampSteering(sandbox, personId).hasUnsafeReturn
    ? 'http://elsewhere.example/ramp/mercuryo/return'
    : `${new URL(c.req.url).origin}/ramp/${provider}/return`;

/** The provider's test page. Nobody can buy there, so there is no order behind it. */
export const previewRecord = (sandbox: Sandbox, c: Context, personId: string): Json => {
  const { protocol, port } = new URL(c.req.url);
  // URL leaves the port empty when it is the protocol's default, and then no colon is added
  // either; port 8080 gives :8080.
  const origin = rampSteering(sandbox, personId).hasForeignPreview
    ? `${protocol}//elsewhere.localhost${port && `:${port}`}`
    : providerOrigin(c, 'mercuryo');
  return {
    success: true,
    data: {
      provider: 'mercuryo',
      widgetUrl: `${origin}/test-page`,
      redirectUrl: returnAddress(sandbox, c, personId, 'mercuryo'),
    },
  };
};

/** Where the provider's page stands. Its address names the order, as a signed address of a real one would. */
export function sessionRecord(sandbox: Sandbox, c: Context, order: RampOrder, isReplay: boolean): Json {
  // Fields that do not apply are left out, not sent as null, since spreading false or undefined
  // adds no key. A return address goes only with onramp and mercuryo, and a funding attempt only
  // with an order made for a deposit.
  const { id, partnerOrderId, fundingIntentId, attemptId, ownerId, quote } = order;
  const { provider, method } = quote;
  // Only this case names a checkout kind and writes the method in capitals, so
  // guest_checkout_google_pay becomes GUEST_CHECKOUT_GOOGLE_PAY.
  const isCoinbaseGuest = provider === 'coinbase' && method.isHeadless;
  return {
    success: true,
    data: {
      provider,
      widgetUrl: `${providerOrigin(c, provider)}/checkout/${id}`,
      ...(['onramp', 'mercuryo'].includes(provider) && {
        redirectUrl: returnAddress(sandbox, c, ownerId, provider),
      }),
      ...(isCoinbaseGuest && { checkoutKind: 'coinbase_headless' }),
      paymentMethod: isCoinbaseGuest ? method.id.toUpperCase() : method.id,
      orderId: id,
      partnerOrderId,
    },
    ...(fundingIntentId && { fundingAttempt: { attemptId, fundingIntentId, provider } }),
    idempotentReplay: isReplay,
  };
}

/**
 * Has the shape of a purchase's session, but leads to the selling page and names MoonPay in every
 * case.
 */
export const saleSessionRecord = (c: Context, { id, partnerOrderId }: RampSale): Json => ({
  success: true,
  data: {
    provider: 'moonpay',
    widgetUrl: `${providerOrigin(c, 'moonpay')}/sell/${id}`,
    orderId: id,
    partnerOrderId,
  },
});
