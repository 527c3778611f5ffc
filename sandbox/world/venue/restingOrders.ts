import { Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { type Trade, tradesBetween } from '../markets/quotes.ts';
import { findToken, isTrading, resolutionOf, type TokenPlace } from '../markets/world.ts';
import { allLiveOrders, fillOrder, type Order, restOf } from './venueAccount.ts';

/** Until when the crowd's trades were looked at, by order. */
const seenUntil = defineState(() => new WeakMap<Order, number>());

/** Whoever buys one outcome takes from those who sell it, and from those who buy the other one. */
function reaches({ side, price }: Order, { outcome }: TokenPlace, trade: Trade): boolean {
  const isSame = trade.outcome === outcome;
  const isSale = (trade.side === 'SELL') === isSame;
  const paid = isSame ? trade.price : 1 - trade.price;
  // At the order's own price, others were there before it.
  return side === 'BUY' ? isSale && paid < price - 1e-6 : !isSale && paid > price + 1e-6;
}

/** Somebody's trade takes from an order that rests, at the order's own price. */
export function takeOrder(sandbox: Sandbox, holder: string, order: Order, taker: Trade): void {
  const shares = Math.min(restOf(order), taker.shares);
  try {
    fillOrder(sandbox, holder, order, { shares, price: order.price, taker });
  } catch (failure) {
    if (!(failure instanceof Refusal)) throw failure;
    // The money for it has left the account.
    order.status = 'CANCELLED';
  }
}

/** Fills the orders whose price the market has passed, and cancels those on markets that are decided. */
export function fillRestingOrders(sandbox: Sandbox): void {
  const now = sandbox.now();
  for (const { holder, order } of allLiveOrders(sandbox)) {
    const place = findToken(sandbox, order.tokenId);
    if (place && resolutionOf(sandbox, place.market)) order.status = 'CANCELLED';
    if (!place || !isTrading(sandbox, place.market)) continue;
    const from = seenUntil(sandbox).get(order) ?? order.createdAt;
    seenUntil(sandbox).set(order, now);
    for (const trade of tradesBetween(place.market, from, now)) {
      if (order.status === 'LIVE' && reaches(order, place, trade)) takeOrder(sandbox, holder, order, trade);
    }
  }
}
