import { formatUsd } from '@/features/market/texts/priceTexts';
import {
  computeComboQuoteFromPrices,
  formatComboOdds,
  type IndicativeComboQuote,
  isComboLegPrice,
} from '../markets/comboQuote';
import { formatCurrency } from './comboTexts';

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
}: {
  prices: readonly unknown[];
  stake: string;
  payout: string | undefined;
}): ReviewFigures {
  if (payout !== undefined) {
    return { odds: formatComboOdds(Number(payout) / Number(stake)), toWin: formatUsd(Number(payout)) };
  }
  const quote = getIndicativeQuote(prices, stake);
  return { odds: formatComboOdds(quote?.multiplier), toWin: formatCurrency(quote?.potentialPayout) };
}
