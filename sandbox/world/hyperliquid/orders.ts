import type { Sandbox } from '../../sandbox.ts';
import { hasHabit } from '../money/habits.ts';
import {
  type Account,
  ExchangeRefusal,
  type Fill,
  nextId,
  type Order,
  type OrderTerms,
  openOrdersOf,
} from './accounts.ts';
import { abs, max, min, ONE, stepOf, sum, text, valueAt } from './amounts.ts';
import { gather, holdingIn, holdOn, marginFor } from './balances.ts';
import { bookFor, isOpen, markOf, middleOf, payoutOf, tickAt } from './books.ts';
import { bookFill } from './fills.ts';
import { isHalted } from './halts.ts';
import { marketByToken } from './markets.ts';
import { settlementOf } from './settlements.ts';

type Match = { price: bigint; size: bigint };

/** After an order has taken what the book had, the crowd needs this long to offer more. */
const REFILL_MS = 9000;

/** What the book gives an order at once, best price first. */
function matchesFor(
  sandbox: Sandbox,
  { market, isBuy, price: limit, size }: Pick<OrderTerms, 'market' | 'isBuy' | 'price' | 'size'>,
  hasMoved = false,
): Match[] {
  const { bids, asks } = bookFor(sandbox, market);
  const matches: Match[] = [];
  let left = size;
  for (const level of isBuy ? asks : bids) {
    const price = hasMoved ? priceOnArrival(level.price, isBuy) : level.price;
    if (left === 0n || (isBuy ? price > limit : price < limit)) break;
    const taken = min(level.size, left);
    matches.push({ price, size: taken });
    left -= taken;
  }
  return matches;
}

/** Outcomes are traded in hundredths of a cent. */
const OUTCOME_STEP = ONE / 10_000n;

/** Half a hundredth worse than on the screen from which the order comes. */
function priceOnArrival(price: bigint, isBuy: boolean): bigint {
  const move = max(price / 200n / OUTCOME_STEP, 1n) * OUTCOME_STEP;
  return isBuy ? min(price + move, ONE - OUTCOME_STEP) : max(price - move, OUTCOME_STEP);
}

export const costOf = (matches: readonly Match[]): bigint =>
  sum(matches.map(({ price, size }) => valueAt(price, size)));

export const sizeOf = (matches: readonly Match[]): bigint => sum(matches.map(({ size }) => size));

/** How much of the order would close a position. */
function closingSize(account: Account, { market, isBuy, size }: OrderTerms): bigint {
  const position = holdingIn(account, market).size;
  return position > 0n === isBuy ? 0n : min(size, abs(position));
}

function faultInTerms(sandbox: Sandbox, account: Account, terms: OrderTerms): string | undefined {
  const { market, isBuy, price, size, reduceOnly, trigger, cloid } = terms;
  const isPrice = (value: bigint) => value > 0n && value % tickAt(market, value) === 0n;
  const isOutcome = market.kind === 'outcome';
  if (payoutOf(sandbox, market) !== undefined) return 'Outcome is settled.';
  const isStopped = market.kind === 'outcome' && isHalted(sandbox, market.place.market);
  if (isStopped || !isOpen(sandbox, market)) return 'Trading is halted.';
  if (!isPrice(price) || (isOutcome && price >= ONE)) return 'Order has invalid price.';
  if (trigger && (market.kind !== 'perp' || !isPrice(trigger.price))) return 'Invalid TP/SL price.';
  if (size === 0n || size % stepOf(market.sizeDecimals) !== 0n) return 'Order has invalid size.';
  if (cloid && account.orders.some((order) => order.cloid === cloid)) return 'Duplicate cloid.';
  if (reduceOnly && market.kind !== 'perp') return 'Reduce-only is invalid for spot trading.';
  if (reduceOnly && !trigger && closingSize(account, terms) === 0n) {
    return 'Reduce only order would increase position.';
  }
  const least = isOutcome ? ONE : 10n * ONE;
  const mayBeSmall = isOutcome ? !isBuy : reduceOnly;
  // Whatever its limit, a share counts as what it costs now.
  const value = valueAt(isOutcome ? middleOf(sandbox, market) : price, size);
  return mayBeSmall || value >= least ? undefined : `Order must have minimum value of $${text(least)}.`;
}

/** Has the money for the order ready: what matches costs its price, the rest is held at the limit. */
function fund(sandbox: Sandbox, account: Account, terms: OrderTerms, matches: Match[]): boolean {
  const { market, isBuy, price, size, reduceOnly } = terms;
  if (market.kind === 'perp') {
    const opening = reduceOnly ? 0n : size - closingSize(account, terms);
    const value = valueAt(max(matches.at(-1)?.price ?? price, matches[0]?.price ?? 0n), opening);
    return gather(sandbox, account, market.dex, marginFor(account, market, value));
  }
  if (!isBuy) return holdingIn(account, market).size - holdOn(account, market.token) >= size;
  return gather(sandbox, account, 'spot', costOf(matches) + valueAt(price, size - sizeOf(matches)));
}

/** Fills what the book gives, and rests or drops the remainder. A refused order changes nothing. */
export function placeOrder(
  sandbox: Sandbox,
  account: Account,
  asked: OrderTerms,
): { order: Order; fills: Fill[] } {
  const { market, tif, trigger } = asked;
  const refusal = (reason: string) => new ExchangeRefusal(`${reason} asset=${market.asset}`);
  const fault = faultInTerms(sandbox, account, asked);
  if (fault) throw refusal(fault);

  const terms = asked.reduceOnly && !trigger ? { ...asked, size: closingSize(account, asked) } : asked;
  const isImmediate = !trigger && (tif === 'Ioc' || tif === 'FrontendMarket');
  const hasMoved =
    isImmediate && market.kind === 'outcome' && hasHabit(sandbox, 'prices-move-on-the-way', market.coin);
  const matches = trigger ? [] : matchesFor(sandbox, terms, hasMoved);
  if (tif === 'Alo' && matches.length > 0) throw refusal('Post only order would have immediately matched.');
  if (isImmediate && matches.length === 0) {
    throw refusal('Order could not immediately match against any resting orders.');
  }
  if (!trigger && !fund(sandbox, account, terms, matches)) {
    throw refusal(
      market.kind === 'perp' ? 'Insufficient margin to place order.' : 'Insufficient spot balance.',
    );
  }

  const now = sandbox.now();
  const oid = nextId(sandbox);
  const order: Order = { ...terms, oid, left: terms.size, status: 'open', placedAt: now, statusAt: now };
  account.orders.push(order);
  const fills = fill(sandbox, account, order, matches, true);
  // What nobody offers is dropped, and the rest counts as a whole order.
  if (isImmediate && order.left > 0n) closeOrder(sandbox, order, 'filled');
  return { order, fills };
}

function fill(sandbox: Sandbox, account: Account, order: Order, matches: Match[], crossed: boolean): Fill[] {
  if (matches.length === 0) return [];
  order.left -= sizeOf(matches);
  order.filledAt = sandbox.now();
  if (order.left === 0n) closeOrder(sandbox, order, 'filled');
  return matches.map((match) => bookFill(sandbox, account, order, { ...match, crossed }));
}

export function closeOrder(sandbox: Sandbox, order: Order, status: Order['status']): void {
  order.status = status;
  order.statusAt = sandbox.now();
}

/** An order by the exchange's number or by the client's own id. */
export const findOrder = (account: Account, id: number | string): Order | undefined =>
  account.orders.findLast(({ oid, cloid }) => oid === id || cloid === id);

/** Puts another order in the place of an open one, which stays when the new one is refused. */
export function replaceOrder(sandbox: Sandbox, account: Account, old: Order, terms: OrderTerms): void {
  const before = { ...old };
  closeOrder(sandbox, old, 'canceled');
  if (old.cloid === terms.cloid) delete old.cloid;
  try {
    placeOrder(sandbox, account, { ...terms, ...(old.builder && { builder: old.builder }) });
  } catch (error) {
    Object.assign(old, before);
    throw error;
  }
}

/** A take-profit waits for a better price than now, a stop for a worse one. */
export const triggersAbove = ({ isBuy, trigger }: OrderTerms): boolean => (trigger?.kind === 'tp') !== isBuy;

function wake(
  sandbox: Sandbox,
  account: Account,
  order: Order,
  trigger: NonNullable<Order['trigger']>,
): void {
  const mark = markOf(sandbox, order.market);
  if (triggersAbove(order) ? mark < trigger.price : mark > trigger.price) return;
  if (!fund(sandbox, account, order, [])) {
    closeOrder(sandbox, order, 'marginCanceled');
    return;
  }
  delete order.trigger;
  match(sandbox, account, order, true);
  if (trigger.isMarket && order.status === 'open') closeOrder(sandbox, order, 'canceled');
}

function match(sandbox: Sandbox, account: Account, order: Order, crossed: boolean): void {
  const open = { ...order, size: order.left };
  const size = order.reduceOnly ? closingSize(account, open) : order.left;
  if (size === 0n) {
    closeOrder(sandbox, order, 'reduceOnlyCanceled');
    return;
  }
  const matches = matchesFor(sandbox, { ...open, size });
  // Who rests in the book gets their own price.
  const deals = crossed || matches.length === 0 ? matches : [{ price: order.price, size: sizeOf(matches) }];
  fill(sandbox, account, order, deals, crossed);
}

/** Does what time has brought: resting orders that the book has reached fill, settled shares are paid. */
export function catchUp(sandbox: Sandbox, account: Account): Account {
  for (const order of openOrdersOf(account)) {
    if (payoutOf(sandbox, order.market) !== undefined) closeOrder(sandbox, order, 'outcomeSettledCanceled');
    else if (order.trigger) wake(sandbox, account, order, order.trigger);
    else if (sandbox.now() >= (order.filledAt ?? 0) + REFILL_MS) match(sandbox, account, order, false);
  }
  for (const [token, { size }] of account.tokens) {
    const market = marketByToken(sandbox, token);
    const price = market && payoutOf(sandbox, market);
    if (market?.kind !== 'outcome' || price === undefined) continue;
    const filledAt = settlementOf(sandbox, market.place.market)?.at;
    const sale = { oid: nextId(sandbox), market, isBuy: false, filledAt };
    bookFill(sandbox, account, sale, { price, size, crossed: true, direction: 'Settlement' });
  }
  return account;
}
