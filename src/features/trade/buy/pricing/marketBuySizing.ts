import { isPriceAlignedToTickSize, roundToTickSize } from '@/core/chains/venue/polymarket';

/** A market buy is an order with a price limit. These choose that limit and the shares, so that it can be paid. */

const UNITS_PER_DOLLAR = 100_000_000;
/** Forgives what binary fractions lose, before a ceiling or a floor. */
const TOLERANCE = 1e-9;

const isPositive = (value: number) => Number.isFinite(value) && value > 0;
const isPrice = (value: number) => value > 0 && value < 1;

/** The worst price that the buy accepts: the last tick within 2 % of the expected price. 0 when there is none. */
export function getPreparedMarketBuyPrice(
  expectedPrice: number | null | undefined,
  tickSize: number,
): number {
  if (expectedPrice == null || !isPrice(expectedPrice) || !isPrice(tickSize)) return 0;
  const expected = Math.round(expectedPrice * UNITS_PER_DOLLAR);
  const tick = Math.round(tickSize * UNITS_PER_DOLLAR);
  if (tick <= 0) return 0;
  const ceiling = Math.min(Math.floor((expected * 102) / 100), UNITS_PER_DOLLAR - tick);
  const onGrid = Math.floor(ceiling / tick) * tick;
  return onGrid >= expected ? onGrid / UNITS_PER_DOLLAR : 0;
}

/**
 * The price limit of a purchase that reaches the offers up to this price, or whose price is known from elsewhere. Carrying it out
 * takes some seconds, in which the next tick may be the best that is left. 0 without a price.
 */
export function getPurchasePriceLimit(price: number, tickSize: number): number {
  if (!isPrice(price) || !isPrice(tickSize)) return 0;
  if (isPriceAlignedToTickSize(price, tickSize)) {
    return getPreparedMarketBuyPrice(price + tickSize, tickSize) || 1 - tickSize;
  }
  // The market may count in finer steps by now.
  const ticks = Math.min(Math.ceil((price * 1.02) / tickSize), Math.round(1 / tickSize) - 1);
  const limit = roundToTickSize(ticks * tickSize, tickSize);
  const finer = FINER_TICKS.find((tick) => tick < tickSize);
  return limit > price || !finer ? limit : getPurchasePriceLimit(price, finer);
}

/** In which markets count that have become finer. */
const FINER_TICKS = [0.01, 0.001, 0.0001];

export interface MarketBuyPrices {
  expectedPrice: number;
  protectedPrice: number;
}

interface MarketBuySizing {
  sizeInShares: number;
  /** The most that the order can cost, which can be more than the amount: every share at the protected price. */
  exchangeCost: number;
}

export function calculateMarketBuySizing({
  amount,
  expectedPrice,
  protectedPrice,
}: MarketBuyPrices & { amount: number }): MarketBuySizing {
  if (!isPositive(amount) || !isPositive(expectedPrice) || !isPositive(protectedPrice)) {
    return { sizeInShares: 0, exchangeCost: 0 };
  }
  const atExpected = Math.round((amount / expectedPrice) * 100) / 100;
  const atProtected = Math.ceil((amount / protectedPrice - TOLERANCE) * 100) / 100;
  const sizeInShares = Math.max(atExpected, atProtected);
  return { sizeInShares, exchangeCost: sizeInShares * protectedPrice };
}

/** The largest amount, in whole cents, whose order the balance pays for at the protected price. */
export function calculateMaxAffordableMarketBuyAmount({
  balance,
  expectedPrice,
  protectedPrice,
}: MarketBuyPrices & { balance: number }): number {
  if (!isPositive(balance) || !isPositive(expectedPrice) || !isPositive(protectedPrice)) return 0;
  let low = 0;
  let high = Math.floor(balance * 100 + TOLERANCE);
  let best = 0;
  while (low <= high) {
    const cents = Math.floor((low + high) / 2);
    const { exchangeCost } = calculateMarketBuySizing({ amount: cents / 100, expectedPrice, protectedPrice });
    if (isCovered(exchangeCost, balance)) {
      best = cents;
      low = cents + 1;
    } else high = cents - 1;
  }
  return best / 100;
}

export const isCovered = (cost: number, balance: number): boolean => cost <= balance + TOLERANCE;
