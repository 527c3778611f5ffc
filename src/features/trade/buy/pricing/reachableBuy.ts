import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import { highestPriceOf, takeOffers } from '@/core/trading/purchases/liveOffers';
import type { TradeBook } from '../../order/useTradeBook';
import type { BuyOrder } from './buyOrder';

interface ReachableBuy {
  /** With the figures of what can be bought. Its costs are still those of the whole amount, should more be offered. */
  quote?: PredictionPurchasePreparation;
  shares: number;
  dollars: number;
}

/** Offers that are known to hold. */
export const getLiveAsks = (book: TradeBook) =>
  book.hasJumped || (book.hasOrderBook && !book.freshness.isStale) ? book.asks : undefined;

/** What a market buy gets for its amount, or for the part of it that finds offers up to its highest price. */
export function getReachableBuy(
  order: BuyOrder,
  quote: PredictionPurchasePreparation | undefined,
  book: TradeBook,
): ReachableBuy {
  const { amount } = order;
  const whole = { quote, shares: quote ? Number(quote.terms.expectedShares) : order.size, dollars: amount };
  const asks = quote ? getLiveAsks(book) : book.asks;
  if (!asks || !(amount > 0)) return whole;
  const highestPrice = quote ? highestPriceOf(quote.terms) : order.price;
  const { shares, dollars, isWhole } = takeOffers(asks, amount, highestPrice);
  // A quote may count no more than what is on offer. An order buys no more than its size.
  if (isWhole || (!quote && shares >= whole.shares)) return whole;
  return { quote: quote && scaleQuote(quote, shares, dollars / amount), shares, dollars };
}

function scaleQuote(
  quote: PredictionPurchasePreparation,
  shares: number,
  part: number,
): PredictionPurchasePreparation {
  const { terms } = quote;
  const { target, estimatedVenueFeeUsd: fee } = terms;
  const scale = (dollars: string) => (Number(dollars) * part).toFixed(6);
  return {
    ...quote,
    terms: {
      ...terms,
      expectedShares: shares.toFixed(6),
      estimatedVenueFeeUsd: fee && scale(fee),
      target: 'collateralUsd' in target ? { ...target, collateralUsd: scale(target.collateralUsd) } : target,
    },
  };
}
