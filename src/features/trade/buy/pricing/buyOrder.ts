import { floorToCents } from '@/core/cents';
import { MARKET_BUY_MINIMUM_VALUE_USD as SMALLEST } from '@/core/trading/orders/unifiedOrder';
import type { BookAnalysis } from '../../order/bookAnalysis';
import {
  calculateMarketBuySizing,
  calculateMaxAffordableMarketBuyAmount,
  getPreparedMarketBuyPrice,
  isCovered,
  type MarketBuyPrices,
} from './marketBuySizing';

/** What an entry comes to as an order. With a price or a size of 0 there is nothing to send. */
export interface BuyOrder {
  /** The most that is paid for a share, on the tick grid. */
  price: number;
  size: number;
  /** The order's dollars, as the person reads them. */
  amount: number;
  /** What a share is expected to cost. */
  expectedPrice: number;
  /** Every share at `price`. */
  mostCost: number;
}

type Offers = Pick<BookAnalysis, 'asks'> & { tickSize: number };

/** The worst ask that the amount reaches. An average lies off the tick grid, and often has no protected price. */
function pricesFor(amount: number, { asks, tickSize }: Offers): MarketBuyPrices {
  let expectedPrice = 0;
  let reached = 0;
  for (const { price, size } of asks) {
    expectedPrice = price;
    reached += price * size;
    if (isCovered(amount, reached)) break;
  }
  return { expectedPrice, protectedPrice: getPreparedMarketBuyPrice(expectedPrice, tickSize) };
}

export function sizeMarketBuy(amount: number, book: Offers): BuyOrder {
  const { expectedPrice, protectedPrice } = pricesFor(amount, book);
  const { sizeInShares, exchangeCost } = calculateMarketBuySizing({ amount, expectedPrice, protectedPrice });
  return { price: protectedPrice, size: sizeInShares, amount, expectedPrice, mostCost: exchangeCost };
}

/** The largest market buy that the balance pays for. A smaller amount may reach other prices, so each is tried. */
export function findMaxMarketBuy(balance: number, book: Offers): number {
  let amount = floorToCents(balance);
  for (;;) {
    const affordable = calculateMaxAffordableMarketBuyAmount({ balance, ...pricesFor(amount, book) });
    if (affordable >= amount) return amount;
    amount = affordable;
  }
}

/** A limit order is entered in dollars or in shares; the other follows from the price. */
type LimitWish = { amount: number } | { shares: number };

export function sizeLimitBuy(wish: LimitWish, price: number, balance: number | undefined): BuyOrder {
  const size = 'shares' in wish ? wish.shares : sharesFor(wish.amount, price, balance);
  const cost = Number((size * price).toFixed(6));
  return { price, size, amount: cost, expectedPrice: price, mostCost: cost };
}

/**
 * To the nearest hundredth, unless that last part of a share is more than the balance pays for. Of the venue's smallest amount it
 * may not leave less.
 */
function sharesFor(amount: number, price: number, balance = Number.POSITIVE_INFINITY): number {
  if (!(price > 0)) return 0;
  const hundredths = inHundredths(amount / price);
  const isTooLittle = amount >= SMALLEST && (Math.round(hundredths) / 100) * price < SMALLEST;
  const nearest = (isTooLittle ? Math.ceil(hundredths) : Math.round(hundredths)) / 100;
  return isCovered(nearest * price, balance) ? nearest : Math.floor(hundredths) / 100;
}

/** Without the noise of binary fractions, in which 1.15 is 114.99999999999999 hundredths. */
const inHundredths = (value: number) => Number((value * 100).toFixed(6));
