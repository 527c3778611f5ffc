import type { Sandbox } from '../../sandbox.ts';
import { accountAt, deposit, nextId, type Order, type OrderTerms } from './accounts.ts';
import { ONE, units, valueAt } from './amounts.ts';
import { bookFill } from './fills.ts';
import { marketByCoin } from './markets.ts';
import { catchUp, closeOrder, placeOrder } from './orders.ts';
import { settlementOf } from './settlements.ts';

interface OutcomeTradesWish {
  outcomeId?: number;
  side?: 0 | 1;
  shares?: number;
  /** What one share cost. */
  price?: number;
}

const HOUR = 3_600_000;

/**
 * Gives an account a past in one outcome, as if it had always had the money: shares that were bought an hour ago,
 * a quarter of them for sale, and a cancelled order. If the outcome is decided, they were bought in time and have
 * been paid out.
 */
export function giveOutcomeTrades(sandbox: Sandbox, address: string, wish: OutcomeTradesWish = {}) {
  const { outcomeId = 301, side = 0, shares = 20, price = 0.4 } = wish;
  const market = marketByCoin(sandbox, `#${outcomeId}${side}`);
  if (market?.kind !== 'outcome') throw new Error(`There is no outcome ${outcomeId}`);
  const account = accountAt(sandbox, address);
  const { endsAt } = market.place.market.event;
  const settlement = settlementOf(sandbox, market.place.market);
  const boughtAt = Math.min(sandbox.now(), settlement?.at ?? endsAt, endsAt) - HOUR;
  const terms: OrderTerms = {
    market,
    isBuy: true,
    price: units(price),
    size: BigInt(shares) * ONE,
    tif: 'Gtc',
  };
  const times = { placedAt: boughtAt, statusAt: boughtAt, filledAt: boughtAt };
  const bought: Order = { ...terms, ...times, oid: nextId(sandbox), left: 0n, status: 'filled' };
  deposit(account, 'spot', valueAt(terms.price, terms.size));
  account.orders.push(bought);
  bookFill(sandbox, account, bought, { price: terms.price, size: terms.size, crossed: true });
  if (settlement) {
    catchUp(sandbox, account);
  } else {
    const sale = { ...terms, isBuy: false, size: BigInt(Math.ceil(shares / 4)) * ONE };
    placeOrder(sandbox, account, { ...sale, price: units(0.99) });
    closeOrder(sandbox, placeOrder(sandbox, account, { ...sale, price: units(0.98) }).order, 'canceled');
  }
  return { outcomeId, coin: market.coin, token: market.token };
}
