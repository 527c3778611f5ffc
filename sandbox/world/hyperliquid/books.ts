import type { Sandbox } from '../../sandbox.ts';
import { bookOf, tradesBetween, tradingQuote } from '../markets/quotes.ts';
import { isTrading } from '../markets/world.ts';
import { chanceAt, hashText } from '../noise.ts';
import { DECIMALS, max, min, ONE, stepOf, units } from './amounts.ts';
import type { Market } from './markets.ts';
import { settlementOf } from './settlements.ts';

/** Prices, books and the crowd's trades. Like the rest of the world they follow from the time alone. */

export interface Level {
  price: bigint;
  size: bigint;
  orders: number;
}

export interface CrowdTrade {
  id: number;
  isBuy: boolean;
  price: bigint;
  size: bigint;
  at: number;
}

/** The step between prices of this size: five figures at most, but every whole number is a price. */
export function tickAt(market: Market, price: bigint): bigint {
  const finest = stepOf((market.kind === 'perp' ? 6 : DECIMALS) - market.sizeDecimals);
  const fifthFigure = 10n ** BigInt(Math.max(String(price).length - 5, 0));
  return max(finest, min(fifthFigure, ONE));
}

/** What the market's coin cost at a moment of trading. */
export function priceAt(market: Market, at: number): bigint {
  if (market.kind === 'outcome') {
    const { price } = tradingQuote(market.place.market, Math.min(at, market.place.market.event.endsAt));
    return market.place.outcome === 0 ? units(price) : ONE - units(price);
  }
  const price = units(market.priceAt(at - (at % 1000)));
  return price - (price % tickAt(market, price));
}

/** What a share has paid, once its outcome is settled. */
export function payoutOf(sandbox: Sandbox, market: Market): bigint | undefined {
  if (market.kind !== 'outcome') return undefined;
  const settlement = settlementOf(sandbox, market.place.market);
  return settlement && (market.place.outcome === 0 ? settlement.toYes : ONE - settlement.toYes);
}

export const markOf = (sandbox: Sandbox, market: Market): bigint =>
  payoutOf(sandbox, market) ?? priceAt(market, sandbox.now());

export const isOpen = (sandbox: Sandbox, market: Market): boolean =>
  market.kind !== 'outcome' || isTrading(sandbox, market.place.market);

/** The size that so many dollars buy. */
function sizeFor(market: Market, dollars: number, price: bigint): bigint {
  const lot = stepOf(market.sizeDecimals);
  return max((units(dollars) * ONE) / price / lot, 1n) * lot;
}

/** Best prices first. Orders of people are not in it, and what they take is not missing from it. */
export function bookFor(sandbox: Sandbox, market: Market): { bids: Level[]; asks: Level[] } {
  if (!isOpen(sandbox, market)) return { bids: [], asks: [] };
  const now = sandbox.now();
  if (market.kind === 'outcome') {
    const { bids, asks } = bookOf(market.place.market, market.place.outcome, now);
    const level = ({ price, size }: { price: number; size: number }): Level => ({
      price: units(price),
      size: BigInt(Math.round(size)) * ONE,
      orders: 1 + (Math.round(size) % 5),
    });
    return { bids: bids.map(level), asks: asks.map(level) };
  }
  const mid = priceAt(market, now);
  const tick = tickAt(market, mid);
  const side = (direction: 1 | -1) =>
    Array.from({ length: 20 }, (_, step): Level => {
      const price = mid + BigInt(direction * (step + 1)) * tick;
      const luck = chanceAt(hashText(market.coin) + direction * (step + 1), Math.floor(now / 1000));
      return {
        price,
        size: sizeFor(market, 4000 * (step + 1) * (0.3 + luck), price),
        orders: 1 + Math.floor(luck * 6),
      };
    });
  return { bids: side(-1), asks: side(1) };
}

/** Between the best prices; where one side is empty, what the market's coin costs. */
export function middleOf(sandbox: Sandbox, market: Market): bigint {
  const {
    bids: [bid],
    asks: [ask],
  } = bookFor(sandbox, market);
  return bid && ask ? (bid.price + ask.price) / 2n : markOf(sandbox, market);
}

const TRADE_INTERVAL = 2000;

/** The crowd's latest trades after a moment, oldest first. */
export function tradesSince(sandbox: Sandbox, market: Market, since: number, limit = 10): CrowdTrade[] {
  const now = sandbox.now();
  if (market.kind === 'outcome') {
    const { market: question, outcome } = market.place;
    const until = Math.min(now, settlementOf(sandbox, question)?.at ?? now);
    // Both sides share one book: whoever buys the one sells the other.
    return tradesBetween(question, since, until, limit).map((trade) => ({
      id: hashText(`${market.coin}/${trade.id}`),
      isBuy: (trade.side === 'BUY') === (trade.outcome === outcome),
      price: trade.outcome === outcome ? units(trade.price) : ONE - units(trade.price),
      size: BigInt(Math.ceil(trade.shares)) * ONE,
      at: trade.at,
    }));
  }
  const seed = hashText(`trades/${market.coin}`);
  const latest = Math.floor(now / TRADE_INTERVAL);
  return Array.from({ length: limit }, (_, index) => latest - limit + 1 + index)
    .filter((slot) => slot * TRADE_INTERVAL > since)
    .map((slot) => {
      const at = slot * TRADE_INTERVAL;
      const price = priceAt(market, at);
      const size = sizeFor(market, 20 + 9000 * chanceAt(seed + 1, slot) ** 4, price);
      return { id: slot * 1_000_000 + market.asset, isBuy: chanceAt(seed, slot) < 0.5, price, size, at };
    });
}
