/*
 * Takes a purchase from quote to delivery. quoteFor prices a request and keeps the quote,
 * openOrder turns a quote into an order, pay or cancel stamps a time on it, and deliverIfDue hands
 * over the crypto once enough time has passed since payment. No status is stored: orderRecord
 * works it out from those stamps. Delivery is tried both when an order is reported and when
 * deliverPaidOrders runs, and the isDelivered flag keeps it to one.
 */
import { parseUnits } from 'viem';
import { digest, type Json, notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { depositIntentOf, payInto } from '../../world/money/depositIntents.ts';
import { credit } from '../../world/money/holdings.ts';
import { type ListedToken, tokenPrice } from '../../world/tokens/catalogue.ts';
import { buyable, FIAT_RATES, feeRate, isProvider, LIMITS, type Provider } from './rampCatalogue.ts';

/** Purchases with ordinary money: quoted, checked out, paid, delivered. */

export interface Quote {
  id: string;
  provider: Provider;
  token: ListedToken;
  fiatAmount: number;
  fiatCurrency: string;
  /**
   * Whole tokens as a decimal string, so that parseUnits can turn it into exact units at delivery.
   */
  cryptoAmount: string;
  fee: number;
  paymentMethod: string;
  expiresAt: number;
}

export interface Order {
  id: string;
  partnerOrderId: string;
  ownerId: string;
  provider: Provider;
  quote: Quote;
  /**
   * When set, the crypto goes to this deposit's address and not to the owner's holdings.
   */
  fundingIntentId?: string;
  attemptId: string;
  createdAt: number;
  /**
   * Only one of paidAt and cancelledAt gets set, as pay and cancel each refuse once the other has
   * happened.
   */
  paidAt?: number;
  cancelledAt?: number;
  isDelivered: boolean;
}

/**
 * Milliseconds, like the clock that both spans are measured against.
 */
const DELIVERED_AFTER = 5000;
const QUOTE_LIFETIME = 90_000;

const ramp = defineState(() => ({ quotes: new Map<string, Quote>(), orders: new Map<string, Order>() }));

/**
 * Reads a request under either of two sets of field names, the first winning when both are there.
 * An unknown provider becomes moonpay, and missing currencies and network become USD, USDC and
 * base.
 */
export function quoteFor(sandbox: Sandbox, request: Json): Quote {
  const provider = isProvider(request.provider) ? request.provider : 'moonpay';
  const fiatCurrency = String(request.fiatCurrency ?? request.paymentCurrency ?? 'USD').toUpperCase();
  const symbol = String(request.cryptoCurrency ?? request.purchaseCurrency ?? 'USDC').toUpperCase();
  const network = String(request.network ?? request.destinationNetwork ?? 'base');
  const token = buyable(provider).find((one) => one.symbol === symbol && one.chainID === network);
  const rate = FIAT_RATES[fiatCurrency];
  if (!token || !rate) throw new Refusal(422, 'RAMP_NOT_SUPPORTED', 'This currency is not available here.');
  const fiatAmount = Number(request.fiatAmount ?? request.paymentAmount);
  // Written as a negated comparison because NaN, which Number gives for a missing or unreadable
  // amount, fails every comparison and is refused here too.
  if (!(fiatAmount > 0)) throw new Refusal(400, 'INVALID_REQUEST', 'fiatAmount must be a positive number.');
  if (fiatAmount < LIMITS.min) {
    throw new Refusal(
      422,
      'RAMP_QUOTE_AMOUNT_ADJUSTED',
      `The smallest purchase is ${LIMITS.min} ${fiatCurrency}.`,
      {
        requestedAmount: fiatAmount,
        quotedAmount: LIMITS.min,
        minimumAmount: LIMITS.min,
        currency: fiatCurrency,
      },
    );
  }
  // Rounded to cents before it is taken off, so the fee shown and the crypto bought agree: 100 at
  // 0.045 costs 4.50.
  const fee = Number((fiatAmount * feeRate(provider, request.paymentMethod)).toFixed(2));
  // Turns the dollar price into the payer's currency. A token worth 1 dollar costs 1 / 1.17, about
  // 0.8547 euros, so 100 euros less a fee of 4.50 buys 95.50 / 0.8547, about 111.735 tokens.
  const price = tokenPrice(token, sandbox.now()) / rate;
  // The amount is cut to the token's own decimals, and to 8 at most, so it never has more places
  // than the token can hold.
  const quote: Quote = {
    id: stableId('ramp quote', request, sandbox.now()),
    provider,
    token,
    fiatAmount,
    fiatCurrency,
    cryptoAmount: ((fiatAmount - fee) / price).toFixed(Math.min(token.decimals, 8)),
    fee,
    paymentMethod: String(request.paymentMethod ?? 'card'),
    expiresAt: sandbox.now() + QUOTE_LIFETIME,
  };
  ramp(sandbox).quotes.set(quote.id, quote);
  return quote;
}

/** Opens an order for a quote; without one, for 50 dollars' worth of what the deposit expects, or of USDC. */
export function openOrder(sandbox: Sandbox, ownerId: string, request: Json): Order {
  const { quotes, orders } = ramp(sandbox);
  const { quoteId, fundingIntentId, widgetParams } = request;
  // typeof calls null an object as well, so this can be null; the uses below test it for truth
  // before reading from it.
  const given = (typeof widgetParams === 'object' && widgetParams) as Json | false;
  const known = typeof quoteId === 'string' ? quotes.get(quoteId) : undefined;
  const deposit =
    typeof fundingIntentId === 'string'
      ? depositIntentOf(sandbox, ownerId, fundingIntentId).route.token
      : undefined;
  const usual = {
    fiatAmount: 50,
    ...(deposit && { cryptoCurrency: deposit.symbol, network: deposit.chainID }),
  };
  // Later spreads win: the request beats widgetParams, which beat the usual values. With 80 in
  // widgetParams and 100 in the request, the quote is for 100. A quote found by its id is taken as
  // it stands, and none of these values touch it.
  const quote = known ?? quoteFor(sandbox, { ...usual, ...(given || {}), ...request });
  // Compares the objects themselves, so the deposit's token must be the very one from the
  // catalogue, not an equal copy. The same symbol on another chain is refused too.
  if (deposit && quote.token !== deposit) {
    throw new Refusal(422, 'RAMP_DEPOSIT_MISMATCH', 'This deposit expects another currency.');
  }
  // The count of orders so far tells one person's orders apart. This holds because orders are
  // never removed from the map here; deleting some could bring an id back.
  const id = stableId('ramp order', ownerId, orders.size);
  const order: Order = {
    id,
    partnerOrderId:
      given && typeof given.partnerOrderId === 'string' ? given.partnerOrderId : `nuvra-${id.slice(0, 8)}`,
    ownerId,
    provider: isProvider(request.provider) ? request.provider : quote.provider,
    quote,
    ...(typeof fundingIntentId === 'string' && { fundingIntentId }),
    attemptId: stableId('funding attempt', id),
    createdAt: sandbox.now(),
    isDelivered: false,
  };
  orders.set(id, order);
  return order;
}

/**
 * A map keeps the order of insertion, so reversing the fresh array puts the newest first.
 */
export function ordersOf(sandbox: Sandbox, ownerId: string): Order[] {
  return [...ramp(sandbox).orders.values()].filter((order) => order.ownerId === ownerId).reverse();
}

/**
 * Searches the owner's orders only, so somebody else's order is simply not found. When several
 * match, the newest is returned.
 */
export function findOrder(sandbox: Sandbox, ownerId: string, matches: (order: Order) => boolean): Order {
  const order = ordersOf(sandbox, ownerId).find(matches);
  if (!order) throw notFound('This order');
  return order;
}

/** For the provider's own checkout page, which knows only the order. */
export const orderById = (sandbox: Sandbox, id: string): Order | undefined => ramp(sandbox).orders.get(id);

export function pay(sandbox: Sandbox, order: Order): void {
  if (order.cancelledAt) throw new Refusal(409, 'ORDER_CANCELLED', 'This order has been cancelled.');
  // Keeps the first time, so paying again does not put off the delivery.
  order.paidAt ??= sandbox.now();
}

export function cancel(sandbox: Sandbox, order: Order): void {
  if (order.paidAt) throw new Refusal(409, 'ORDER_PAID', 'This order has been paid already.');
  order.cancelledAt ??= sandbox.now();
}

/** The order as its provider reports it. A paid one delivers within seconds, once. */
export function orderRecord(sandbox: Sandbox, order: Order): Json {
  // Must come before the status is read, so that an order due by now is already reported as
  // completed and with its hash.
  deliverIfDue(sandbox, order);
  const open = order.paidAt ? 'processing' : 'pending';
  const { quote } = order;
  return {
    id: order.id,
    partnerOrderId: order.partnerOrderId,
    provider: order.provider,
    status: order.cancelledAt ? 'cancelled' : order.isDelivered ? 'completed' : open,
    failureReason: null,
    fiatAmount: quote.fiatAmount,
    fiatCurrency: quote.fiatCurrency,
    cryptoAmount: quote.cryptoAmount,
    cryptoCurrency: quote.token.symbol,
    network: quote.token.chainID,
    txHash: order.isDelivered ? `0x${digest('ramp delivery', order.id)}` : null,
    createdAt: new Date(order.createdAt).toISOString(),
  };
}

export function deliverPaidOrders(sandbox: Sandbox): void {
  for (const order of ramp(sandbox).orders.values()) deliverIfDue(sandbox, order);
}

/**
 * Cancelled orders need no test of their own, since they cannot have been paid.
 */
function deliverIfDue(sandbox: Sandbox, order: Order): void {
  const { paidAt, isDelivered, ownerId, fundingIntentId } = order;
  // The wait ends on the exact millisecond: paid at 1000, an order is delivered from 6000 on.
  if (isDelivered || paidAt === undefined || sandbox.now() - paidAt < DELIVERED_AFTER) return;
  // Marked before the crypto moves, so a later call cannot deliver it again.
  order.isDelivered = true;
  const { token, cryptoAmount } = order.quote;
  if (fundingIntentId) {
    // The deposit takes the decimal string, while credit wants whole units: 1.5 of a token with 6
    // decimals becomes 1500000n.
    payInto(sandbox, depositIntentOf(sandbox, ownerId, fundingIntentId).depositAddress, cryptoAmount);
  } else credit(sandbox, ownerId, token, parseUnits(cryptoAmount, token.decimals));
}

/**
 * The rest object keeps id, cryptoAmount, paymentMethod and expiresAt. The crypto amount goes out
 * twice, as a number at the top and as the exact string in the breakdown.
 */
export const quoteRecord = ({ provider, token, fee, fiatAmount, fiatCurrency, ...quote }: Quote): Json => ({
  provider,
  quoteId: quote.id,
  fiatCurrency,
  fiatAmount,
  cryptoCurrency: token.symbol,
  cryptoAmount: Number(quote.cryptoAmount),
  network: token.chainID,
  paymentMethod: quote.paymentMethod,
  breakdown: {
    pay: { amount: fiatAmount.toFixed(2), currency: fiatCurrency },
    receive: { amount: quote.cryptoAmount, currency: token.symbol },
    fees: [
      {
        type: 'provider',
        label: 'Processing fee',
        amount: { amount: fee.toFixed(2), currency: fiatCurrency },
      },
    ],
    totalFees: { amount: fee.toFixed(2), currency: fiatCurrency },
    estimated: false,
    feeDisclosure: 'complete',
    expiresAt: new Date(quote.expiresAt).toISOString(),
  },
  raw: { id: quote.id },
});
