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

/** No offer is within the price limit any more: nobody would get anything. */
export const isOutOfReach = (terms: PredictionPurchaseTerms, [best]: readonly OrderbookLevel[]): boolean =>
  best !== undefined && best.price > highestPriceOf(terms);

/**
 * The market trades elsewhere by now, as after a goal: nobody would get what the quote says. `priceBefore` is the best
 * offer of a market that the quotes still fitted. Without a fall from there, a high price says nothing: shares may be
 * counted at the price limit, or only those that are on offer.
 */
export function hasLeftQuote(
  terms: PredictionPurchaseTerms,
  asks: readonly OrderbookLevel[],
  priceBefore = 0,
): boolean {
  if (asks.length === 0) return false;
  if (isOutOfReach(terms, asks)) return true;
  const amount = Number(terms.requestedNotionalUsd);
  const limit = highestPriceOf(terms);
  const { worstPrice } = takeOffers(asks, amount, limit);
  const expected = Math.min(amount / Number(terms.expectedShares), limit);
  return [priceBefore, expected].every((price) => price - slackFor(price) > worstPrice);
}
