import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import type { OrderbookLevel } from '@/core/realtime/orderBook/usePolymarketOrderBook';

/** What a purchase finds in the book as it stands. Everywhere the best offer comes first. */

export interface TakenOffers {
  shares: number;
  dollars: number;
  /** The dearest offer that is reached; 0 when there is none. */
  worstPrice: number;
  /** The offers are enough for the whole amount. */
  isWhole: boolean;
}

/** A cent may be left over: prices have no end of decimals. */
const CENT = 0.01;

export function takeOffers(asks: readonly OrderbookLevel[], amount: number, highestPrice = 1): TakenOffers {
  let shares = 0;
  let dollars = 0;
  let worstPrice = 0;
  for (const { price, size } of asks) {
    if (price > highestPrice || amount - dollars < CENT / 2) break;
    const taken = Math.min(size, (amount - dollars) / price);
    shares += taken;
    dollars += taken * price;
    worstPrice = price;
  }
  return { shares, dollars, worstPrice, isWhole: amount - dollars < CENT };
}

/** Not every quote says it, and then any price will do. */
export const highestPriceOf = ({ maximumPrice }: PredictionPurchaseTerms): number =>
  Number(maximumPrice) || 1;

/** Fees can lie in a quote's price, and the book has moved a little since. */
const slackFor = (price: number) => CENT + price * 0.03;
/** An order for whole shares is sized by its price limit, which lies this far above the price at most. */
const widestLimitOver = (price: number) => price * 1.25 + 5 * CENT;

/** The market trades elsewhere by now, as after a goal: nobody would get what the quote says. */
export function hasLeftQuote(terms: PredictionPurchaseTerms, asks: readonly OrderbookLevel[]): boolean {
  const [best] = asks;
  if (!best) return false;
  const limit = highestPriceOf(terms);
  if (best.price > limit) return true;
  const amount = Number(terms.requestedNotionalUsd);
  const { worstPrice, isWhole } = takeOffers(asks, amount, limit);
  if (terms.target.kind === 'hip4_ioc') return limit < 1 && limit > widestLimitOver(worstPrice);
  const price = amount / Number(terms.expectedShares);
  const highest = isWhole ? worstPrice : limit;
  return price < best.price - slackFor(price) || price > highest + slackFor(price);
}
