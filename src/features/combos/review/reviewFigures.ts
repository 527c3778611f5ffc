import { QUOTING_STATUSES } from '../execution/comboExecution';
import {
  computeComboQuoteFromPrices,
  formatComboOdds,
  type IndicativeComboQuote,
  isComboLegPrice,
} from '../markets/comboQuote';
import { formatCurrency, formatExactUsd } from './comboTexts';

/** Nothing until every pick has a price: the others alone would be a smaller combo, with other odds. */
export const getIndicativeQuote = (
  prices: readonly unknown[],
  stake?: string,
): IndicativeComboQuote | null =>
  prices.every(isComboLegPrice) ? computeComboQuoteFromPrices(prices, stake) : null;

export interface ReviewFigures {
  odds: string;
  toWin: string;
}

/** `payout` is what the quote pays: once there is one, it is what the ticket shows, to the cent, as the
 * positions will. */
export function getReviewFigures({
  prices,
  stake,
  payout,
  status,
}: {
  prices: readonly unknown[];
  stake: string;
  payout: string | undefined;
  /** Of the pending execution. */
  status?: string;
}): ReviewFigures {
  if (payout !== undefined) {
    return { odds: formatComboOdds(Number(payout) / Number(stake)), toWin: formatExactUsd(payout) };
  }
  // What may have been bought pays what was signed: today's prices say nothing about that.
  const isEstimate = status === undefined || status === 'quote_expired' || QUOTING_STATUSES.has(status);
  const quote = isEstimate ? getIndicativeQuote(prices, stake) : null;
  return { odds: formatComboOdds(quote?.multiplier), toWin: formatCurrency(quote?.potentialPayout) };
}
