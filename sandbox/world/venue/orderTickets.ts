import { digest, type Json, notFound, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { isSaidOtherwise } from '../forms.ts';
import { withGaps } from '../gaps.ts';
import { bookOf, MIN_MARKET_BUY_USD, MIN_ORDER_SHARES } from '../markets/quotes.ts';
import { findMarket, findToken, quoteOf, resolutionOf, type TokenPlace } from '../markets/world.ts';
import { hasHabit } from '../money/habits.ts';
import type { TypedData } from '../money/signatures.ts';
import type { Person } from '../people/people.ts';
import { profileOf } from '../people/profiles.ts';
import {
  cancelOrders,
  enterOrder,
  liveOrdersOf,
  needArrived,
  needTradable,
  type Order,
  type OrderRequest,
  placeOrder,
  toCash,
  venueAccountOf,
  walletOf,
} from './venueAccount.ts';
import { exchangeOf, orderToSign } from './venueSigning.ts';

/** The way of an order from the app's request to the venue's answer, for managed and linked accounts alike. */

export const ORDER_MISHAPS = [
  'rejected',
  'unfilled',
  'half-filled',
  'late',
  'late-receipt',
  'other-token',
  'uncancelled',
  'forgotten',
] as const;

interface OrderSteering {
  /**
   * What goes wrong with every order from now on. A `late` order fills at once; only its answer waits. With
   * `late-receipt` the answer comes, but for a while nobody is told how much was filled. `uncancelled` ones can't be
   * cancelled, and `forgotten` ones are not found once they have ended.
   */
  mishap: (typeof ORDER_MISHAPS)[number] | null;
  lateMs: number;
}

const steering = defineState((): OrderSteering => ({ mishap: null, lateMs: 32_000 }));

export function steerOrders(sandbox: Sandbox, wishes: Partial<OrderSteering>): void {
  Object.assign(steering(sandbox), wishes);
}

/** A prepared order that waits for its signature. */
export interface OrderTicket {
  holder: string;
  request: OrderRequest;
  orderType: string;
  orderData: Json;
  typedData: TypedData;
  hash: string;
}

const ZERO = `0x${'0'.repeat(64)}`;
const RESTING_TYPES = ['GTC', 'GTD'];
const ticketCount = defineState(() => ({ made: 0 }));

const invalid = (message: string) => new Refusal(400, 'INVALID_REQUEST', message);

/** Reads the body of a preview or a preparation. */
export function readOrder(sandbox: Sandbox, body: Json) {
  if (body.side !== 0 && body.side !== 1) throw invalid('side must be 0 (buy) or 1 (sell).');
  const side = body.side === 0 ? 'BUY' : 'SELL';
  const place = placeOf(sandbox, body);
  const orderType = String(body.orderType ?? (body.strategy === 'LIMIT' ? 'GTC' : 'FAK'));
  if (![...RESTING_TYPES, 'FAK'].includes(orderType)) throw invalid('This order type is not offered.');
  const isByAmount = side === 'BUY' && orderType === 'FAK' && body.usdcAmount !== undefined;
  const spend = isByAmount ? Number(body.usdcAmount) : undefined;
  const price = Number(body.price);
  const size = spend === undefined ? Number(body.size) : spend / price;
  const shares = Math.floor(Number((size * 100).toFixed(6))) / 100;
  if (!(price > 0 && price < 1) || !(shares > 0)) {
    throw invalid('The order needs a price between 0 and 1 and a size.');
  }
  const { tick } = quoteOf(sandbox, place.market);
  if (Math.abs(price / tick - Math.round(price / tick)) > 1e-6) {
    throw new Refusal(
      400,
      'INVALID_TICK_SIZE',
      `The price ${price} is not a multiple of the tick size ${tick}.`,
    );
  }
  const tokenId = place.market.tokenIds[place.outcome];
  const request: OrderRequest = { tokenId, side, price, shares, ...(spend !== undefined && { spend }) };
  return { place, request, orderType };
}

function placeOf(sandbox: Sandbox, body: Json): TokenPlace {
  const name = String(body.marketId ?? '');
  const tokenId = body.outcomeTokenId ?? body.tokenId;
  const market = findMarket(sandbox, name);
  // Without a condition id, callers name the market by the outcome's token.
  const named = findToken(sandbox, typeof tokenId === 'string' ? tokenId : name);
  if (named && (!market || named.market === market)) {
    if (body.outcomeIndex === undefined || body.outcomeIndex === named.outcome) return named;
  }
  if (!market) throw named ? invalid('outcomeIndex does not name this token.') : notFound('This market');
  return { market, outcome: body.outcomeIndex === 1 ? 1 : 0 };
}

/** Why the order is too small, if it is. What is left of a position can always be sold at the market. */
export function belowMinimum({ side, shares, price, spend }: OrderRequest, orderType: string) {
  if (RESTING_TYPES.includes(orderType)) {
    if (shares >= MIN_ORDER_SHARES) return undefined;
    return `Size (${shares}) lower than the minimum: ${MIN_ORDER_SHARES}`;
  }
  return side === 'SELL' ? undefined : tooLittleAtOnce(spend ?? shares * price);
}

function tooLittleAtOnce(dollars: number): string | undefined {
  if (dollars >= MIN_MARKET_BUY_USD) return undefined;
  return `invalid amount for a marketable BUY order ($${dollars.toFixed(2)}), min size: $${MIN_MARKET_BUY_USD}`;
}

/** A limit can reach what is on offer. Only the venue itself knows that, once it gets the order. */
function needWorthTaking(sandbox: Sandbox, { side, tokenId, price, shares }: OrderRequest): void {
  const place = findToken(sandbox, tokenId);
  const [best] = place ? bookOf(place.market, place.outcome, sandbox.now()).asks : [];
  if (side === 'SELL' || !best || price < best.price) return;
  const tooLittle = tooLittleAtOnce(shares * price);
  if (tooLittle) throw new Refusal(400, 'INVALID_ORDER', tooLittle);
}

export function needPurchaseAllowed(sandbox: Sandbox, person: Person): void {
  if (!profileOf(sandbox, person).tradingRestriction) return;
  throw new Refusal(403, 'SELF_EXCLUDED', 'Polymarket trading is turned off for this account.');
}

/** `signing` is for a wallet that its owner's key signs for directly; without it, a deposit wallet's order is made. */
export function prepareTicket(
  sandbox: Sandbox,
  person: Person,
  holder: string,
  body: Json,
  signing?: { signer: string; signatureType: number },
): OrderTicket {
  const { place, request: asked, orderType } = readOrder(sandbox, body);
  if (asked.side === 'BUY') needPurchaseAllowed(sandbox, person);
  const tooSmall = belowMinimum(asked, orderType);
  if (tooSmall) throw new Refusal(400, 'BELOW_MIN_ORDER_SIZE', tooSmall);
  needTradable(sandbox, holder, asked);
  const otherToken = place.market.tokenIds[place.outcome === 0 ? 1 : 0];
  const request = steering(sandbox).mishap === 'other-token' ? { ...asked, tokenId: otherToken } : asked;
  const cash = String(toCash(request.spend ?? request.shares * request.price));
  const tokens = String(toCash(request.shares));
  const isBuy = request.side === 'BUY';
  const maker = walletOf(sandbox, holder);
  const signatureType = signing?.signatureType ?? 3;
  const orderData = {
    salt: BigInt(`0x${digest('salt', holder, ticketCount(sandbox).made++).slice(0, 12)}`).toString(),
    maker,
    signer: signing && signatureType !== 3 ? signing.signer : maker,
    tokenId: request.tokenId,
    makerAmount: isBuy ? cash : tokens,
    takerAmount: isBuy ? tokens : cash,
    side: isBuy ? 0 : 1,
    signatureType,
    timestamp: String(sandbox.now()),
    metadata: ZERO,
    builder: ZERO,
  };
  return { holder, request, orderType, orderData, ...orderToSign(orderData, exchangeOf(place.market)) };
}

/** Sends a signed ticket to the book, once its signature has been checked. Gives the submit's answer. */
export function submitTicket(sandbox: Sandbox, person: Person, ticket: OrderTicket): Json {
  const { holder, request, orderType, hash } = ticket;
  if (request.side === 'BUY') needPurchaseAllowed(sandbox, person);
  if (submitted(sandbox).has(hash)) throw new Refusal(409, 'DUPLICATE_ORDER', 'This order was already sent.');
  needArrived(sandbox, holder, request);
  const { mishap, lateMs } = steering(sandbox);
  if (mishap === 'rejected') return { orderId: hash, orderHash: hash, status: 'REJECTED' };
  const isResting = RESTING_TYPES.includes(orderType);
  if (isResting) needWorthTaking(sandbox, request);
  const isHalf = mishap === 'half-filled' && !isResting;
  const order =
    mishap === 'unfilled' && !isResting
      ? Object.assign(enterOrder(sandbox, holder, request), { status: 'CANCELLED' as const })
      : placeOrder(
          sandbox,
          holder,
          isHalf ? halfOf(request) : request,
          isResting,
          feeRateOf(sandbox, request),
        );
  if (isHalf) order.shares *= 2;
  if (mishap === 'late-receipt') order.receiptAt = sandbox.now() + lateMs;
  // On the venue an order's id is its hash, which is all that a caller has after a lost answer.
  order.id = hash;
  submitted(sandbox).add(hash);
  const { orderId, status, fillReceipt } = orderRecord(sandbox, order);
  return { orderId, orderHash: hash, status, fillReceipt };
}

/** Of the markets on coins. Others take less, or none. */
const HIGHEST_RATE = 0.072;

function feeRateOf(sandbox: Sandbox, { side, tokenId }: OrderRequest): number {
  const { conditionId = '' } = findToken(sandbox, tokenId)?.market ?? {};
  return side === 'BUY' && hasHabit(sandbox, 'takes-a-fee-of-orders', conditionId) ? HIGHEST_RATE : 0;
}

const submitted = defineState(() => new Set<string>());

const refusals = defineState(() => new Map<string, unknown>());

/** Submits under a key. Some backends answer one that they know with what they have said before, also with a refusal. */
export function submitUnderKey(sandbox: Sandbox, { email }: Person, key: string, submit: () => Json): Json {
  const name = `${email}/${key}`;
  const said = refusals(sandbox).get(name);
  if (said && hasHabit(sandbox, 'repeats-its-refusals', email)) throw said;
  try {
    return submit();
  } catch (refusal) {
    refusals(sandbox).set(name, refusal);
    throw refusal;
  }
}

const halfOf = ({ shares, spend, ...request }: OrderRequest): OrderRequest => ({
  ...request,
  shares: Math.floor(shares * 50) / 100,
  ...(spend !== undefined && { spend: spend / 2 }),
});

/** Answers with success, whatever comes of it: orders that can't be cancelled, or had ended before, are in a list of their own. */
export function cancelTickets(sandbox: Sandbox, holder: string, orderIds: readonly unknown[]): Json {
  const isRefused = steering(sandbox).mishap === 'uncancelled';
  const canceled = isRefused ? [] : cancelOrders(sandbox, holder, orderIds);
  const reason = isRefused ? 'order is being matched' : "order can't be found - already canceled or matched";
  const others = orderIds.map(String).filter((id) => !canceled.includes(id));
  return { canceled, not_canceled: Object.fromEntries(others.map((id) => [id, reason])) };
}

/** For whoever asks what became of an order. */
export function findOrder(sandbox: Sandbox, holder: string, orderId: string): Order | undefined {
  const isForgotten = steering(sandbox).mishap === 'forgotten';
  const orders = isForgotten ? liveOrdersOf(sandbox, holder) : venueAccountOf(sandbox, holder).orders;
  return orders.find(({ id }) => id === orderId);
}

/** To be awaited between a submit's work and its answer. */
export async function holdLateAnswer(sandbox: Sandbox): Promise<void> {
  const { mishap, lateMs } = steering(sandbox);
  if (mishap === 'late') await new Promise((resolve) => setTimeout(resolve, lateMs));
}

/** The word for how an order stands. Some answers put before it what kind of a word it is. */
function statusWord(sandbox: Sandbox, { id, status, tokenId }: Order): string {
  const market = findToken(sandbox, tokenId)?.market;
  const isOver = market && resolutionOf(sandbox, market);
  const word = status !== 'CANCELLED' ? status : isOver ? 'CANCELED_MARKET_RESOLVED' : 'CANCELED';
  return isSaidOtherwise(id, 'status') ? `ORDER_STATUS_${word}` : word;
}

const ORDER_GAPS: Json = {
  marketTitle: null,
  outcome: undefined,
  outcomeIndex: undefined,
  createdAt: undefined,
};

/** An order as lists and status reads show it. */
export function orderRecord(sandbox: Sandbox, order: Order): Json {
  const place = findToken(sandbox, order.tokenId);
  const { filled, shares, notional = filled * order.price } = order;
  const record: Json = {
    orderId: order.id,
    status: statusWord(sandbox, order),
    marketId: place?.market.conditionId,
    marketTitle: place?.market.question,
    outcome: place?.market.outcomes[place.outcome],
    outcomeIndex: place?.outcome,
    tokenId: order.tokenId,
    side: order.side,
    price: order.price,
    originalShares: shares,
    matchedShares: filled,
    createdAt: new Date(order.createdAt).toISOString(),
    ...(sandbox.now() >= (order.receiptAt ?? 0) && {
      fillReceipt: {
        state: filled <= 0 ? 'UNFILLED' : filled < shares ? 'PARTIALLY_FILLED' : 'FILLED',
        filledShares: filled,
        filledNotionalUsd: notional,
        averagePrice: filled > 0 ? Number((notional / filled).toFixed(6)) : null,
        source: 'SUBMIT_RESPONSE',
      },
    }),
  };
  return withGaps(record, order.id, ORDER_GAPS);
}
