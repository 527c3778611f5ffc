import { parseUnits } from 'viem';
import { notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { ownerOfAddress } from '../chains/accounts.ts';
import { mint } from '../chains/ledger.ts';
import { depositIntentOf, settleArrivals } from '../money/depositIntents.ts';
import { assetNameOf } from '../money/holdings.ts';
import { awardXp, xpFor } from '../people/xpLedger.ts';
import { recordDeed } from '../season/missions.ts';
import { tokenPrice } from '../tokens/catalogue.ts';
import { isSamePurchase, quoteForCheckout, type RampQuote, type RampTerms } from './rampQuotes.ts';
import { rampSteering } from './rampSteering.ts';

/**
 * A purchase with ordinary money: a checkout is opened, the person orders on the provider's page, pays, and the crypto
 * arrives. Until they order there is a page, but nothing that could be charged.
 */
export interface RampOrder {
  id: string;
  /** The order id that the app or the backend made. */
  partnerOrderId: string;
  ownerId: string;
  quote: RampQuote;
  /** Where the purchase arrives. */
  walletAddress: string;
  fundingIntentId?: string;
  attemptId: string;
  /** MoonPay takes no payment into a funding intent before the backend has agreed to it. */
  needsAuthorization: boolean;
  status: 'open' | 'pending' | 'processing' | 'completed' | 'failed' | 'cancelled' | 'expired' | 'refunded';
  failureReason?: string;
  createdAt: number;
  paidAt?: number;
  /** When the backend hears how the payment went; absent for what it knows at once. */
  heardAt?: number;
  /** The person has been asked to prove themselves, and has not done so. */
  isChallenged?: boolean;
  /** The backend has let it go before it heard of the payment. */
  isLetGo?: boolean;
  /** The money goes back instead of the crypto coming. */
  isRefunded: boolean;
}

interface CheckoutRequest extends RampTerms {
  quoteId?: unknown;
  walletAddress?: unknown;
  partnerOrderId?: unknown;
  fundingIntentId?: unknown;
  needsAuthorization?: boolean;
}

const DELIVERED_AFTER = 5000;
/** No provider waits longer for somebody to pay what they have ordered. */
const UNPAID_FOR = 60 * 60_000;
const ENDED: readonly RampOrder['status'][] = ['completed', 'failed', 'cancelled', 'expired', 'refunded'];

const orders = defineState(() => new Map<string, RampOrder>());

/**
 * Opens a checkout. The same one asked for again is handed out again: its answer may have been lost. A funding intent
 * takes one purchase at a time.
 */
export function openRampCheckout(
  sandbox: Sandbox,
  ownerId: string,
  request: CheckoutRequest,
): { order: RampOrder; isReplay: boolean } {
  const quote = quoteForCheckout(sandbox, ownerId, request.quoteId, request);
  const { walletAddress, fundingIntentId, partnerOrderId, needsAuthorization = false } = request;
  if (typeof walletAddress !== 'string' || walletAddress === '') {
    throw new Refusal(400, 'INVALID_REQUEST', 'walletAddress is required.');
  }
  const intentId = typeof fundingIntentId === 'string' ? fundingIntentId : undefined;
  if (intentId) needIntentTerms(sandbox, ownerId, intentId, quote, walletAddress);
  const isAskedFor = (order: RampOrder) => {
    if (intentId) return order.fundingIntentId === intentId;
    if (typeof partnerOrderId === 'string') return order.partnerOrderId === partnerOrderId;
    return order.walletAddress === walletAddress && isSamePurchase(order.quote, quote);
  };
  const running = rampOrdersOf(sandbox, ownerId).find(
    (order) => !ENDED.includes(order.status) && !order.isLetGo && isAskedFor(order),
  );
  if (running) {
    const { paidAt } = asHeard(sandbox, running);
    if (paidAt !== undefined || !isSamePurchase(running.quote, quote)) {
      throw new Refusal(409, 'CHECKOUT_OPEN', 'Another checkout of this purchase is still open.');
    }
    // What has been paid stays as it was, whether or not the backend has heard of it.
    if (running.paidAt === undefined) {
      running.needsAuthorization = needsAuthorization;
      if (typeof partnerOrderId === 'string') running.partnerOrderId = partnerOrderId;
    }
    return { order: running, isReplay: true };
  }
  const id = stableId('ramp order', ownerId, orders(sandbox).size);
  const order: RampOrder = {
    id,
    partnerOrderId: typeof partnerOrderId === 'string' ? partnerOrderId : `nuvra-${id.slice(0, 8)}`,
    ownerId,
    quote,
    walletAddress,
    ...(intentId && { fundingIntentId: intentId }),
    attemptId: stableId('funding attempt', id),
    needsAuthorization,
    status: 'open',
    createdAt: sandbox.now(),
    isRefunded: false,
  };
  orders(sandbox).set(id, order);
  return { order, isReplay: false };
}

function needIntentTerms(
  sandbox: Sandbox,
  ownerId: string,
  intentId: string,
  { currency }: RampQuote,
  walletAddress: string,
): void {
  const { route, depositAddress } = depositIntentOf(sandbox, ownerId, intentId);
  if (route.token !== currency.token) {
    throw new Refusal(422, 'RAMP_DEPOSIT_MISMATCH', 'This deposit expects another currency.');
  }
  if (walletAddress !== depositAddress) {
    throw new Refusal(422, 'RAMP_DEPOSIT_MISMATCH', 'This deposit has another address.');
  }
}

/** The newest first. */
export const rampOrdersOf = (sandbox: Sandbox, ownerId: string): RampOrder[] =>
  [...orders(sandbox).values()].filter((order) => order.ownerId === ownerId).reverse();

export function findRampOrder(
  sandbox: Sandbox,
  ownerId: string,
  matches: (order: RampOrder) => boolean,
): RampOrder {
  const order = rampOrdersOf(sandbox, ownerId).find(matches);
  if (!order) throw notFound('This order');
  return order;
}

/** The order as the backend sees it, which may not have heard yet of what the person did on the provider's page. */
export const asHeard = (sandbox: Sandbox, order: RampOrder): RampOrder =>
  (order.heardAt ?? 0) <= sandbox.now()
    ? order
    : { ...order, status: 'open', paidAt: undefined, failureReason: undefined };

/** For the provider's own pages, which know only the order. */
export const rampOrderById = (sandbox: Sandbox, id: string): RampOrder | undefined => orders(sandbox).get(id);

/** The person orders on the provider's page. Ordering again changes nothing. */
export function placeRampOrder(order: RampOrder): void {
  if (order.status === 'open') order.status = 'pending';
}

/** The backend agrees that MoonPay takes this payment. No money moves. */
export function authorizeRampOrder(order: RampOrder): void {
  if (ENDED.includes(order.status)) throw new Refusal(409, 'ORDER_ENDED', 'This payment has ended.');
  order.needsAuthorization = false;
}

/**
 * The person pays, which also places the order. Paying again takes no second payment. "challenged" means that they must
 * prove themselves first; afterwards, pay with `isProven`.
 */
export function payRampOrder(
  sandbox: Sandbox,
  order: RampOrder,
  { isProven = false } = {},
): 'paid' | 'declined' | 'challenged' {
  if (order.status === 'failed') return 'declined';
  if (order.status === 'cancelled' || order.status === 'expired') {
    throw new Refusal(
      409,
      'ORDER_CANCELLED',
      `This order has ${order.status === 'expired' ? 'expired' : 'been cancelled'}.`,
    );
  }
  if (order.needsAuthorization) {
    throw new Refusal(403, 'PAYMENT_NOT_AUTHORIZED', 'This payment has not been authorized.');
  }
  if (order.paidAt !== undefined) return 'paid';
  placeRampOrder(order);
  const { payment, heardAfterMs } = rampSteering(sandbox, order.ownerId);
  if (heardAfterMs > 0) order.heardAt = sandbox.now() + heardAfterMs;
  order.isChallenged = payment === 'challenged' && !isProven;
  if (order.isChallenged) return 'challenged';
  if (payment === 'declined' || payment === 'refused') {
    declineRampOrder(order, payment === 'refused' ? 'Insufficient funds' : undefined);
    return 'declined';
  }
  order.paidAt = sandbox.now();
  order.isRefunded = payment === 'refunded';
  order.status = 'processing';
  return 'paid';
}

export function declineRampOrder(order: RampOrder, reason = 'The card was declined by its bank.'): void {
  if (order.paidAt !== undefined) throw new Refusal(409, 'ORDER_PAID', 'This order has been paid already.');
  order.status = 'failed';
  order.failureReason = reason;
}

export function cancelRampOrder(order: RampOrder): void {
  if (order.paidAt !== undefined) throw new Refusal(409, 'ORDER_PAID', 'This order has been paid already.');
  if (!ENDED.includes(order.status)) order.status = 'cancelled';
}

/** Makes room for another checkout. What the backend has not heard of is paid all the same. */
export function letRampOrderGo(sandbox: Sandbox, order: RampOrder): void {
  if (asHeard(sandbox, order) === order) cancelRampOrder(order);
  else order.isLetGo = true;
}

/** What was paid for arrives within seconds of the news, once, at the address that the checkout named. */
export function deliverRampOrders(sandbox: Sandbox): void {
  for (const order of orders(sandbox).values()) {
    const { status, paidAt = 0, heardAt = paidAt, isRefunded, quote, walletAddress } = order;
    if (status === 'pending' && sandbox.now() - order.createdAt > UNPAID_FOR) order.status = 'expired';
    if (status !== 'processing' || sandbox.now() - heardAt < DELIVERED_AFTER) continue;
    order.status = isRefunded ? 'refunded' : 'completed';
    if (isRefunded) continue;
    const { token } = quote.currency;
    const amount = parseUnits(quote.cryptoAmount, token.decimals);
    mint(sandbox, token.chainID, walletAddress, assetNameOf(token), amount);
    payPromisedXp(sandbox, order);
    // Into a deposit address, it is a deposit once it has been noticed there.
    const ownerId = ownerOfAddress(sandbox, walletAddress);
    const dollars = Number(quote.cryptoAmount) * tokenPrice(token, sandbox.now());
    if (ownerId) recordDeed(sandbox, ownerId, 'deposit', dollars);
    settleArrivals(sandbox);
  }
}

/** What the app says beside the amount. It is worked out of dollars alone. */
function payPromisedXp(sandbox: Sandbox, { ownerId, quote }: RampOrder): void {
  const { xp } = xpFor('onramp', quote.fiatCurrency === 'USD' ? quote.fiatAmount : 0);
  if (xp > 0) awardXp(sandbox, ownerId, 'onramp', xp, 'Purchase');
}
