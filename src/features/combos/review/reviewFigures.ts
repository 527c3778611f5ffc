import { formatSpendableUsd } from '@/core/figures';
import type { Translate } from '@/ui/language';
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

/** What stands over the payout. */
export const sayToWin = (isLeastPayout: boolean, t: Translate): string =>
  isLeastPayout ? t('combo.toWinAtLeast', 'To win at least') : t('combo.toWin', 'To win');

/**
 * `payout` is what the quote pays: once there is one, it is what the ticket shows, to the cent, as the positions will. Of the
 * least that is signed for, no part of a cent is added.
 */
export function getReviewFigures({
  prices,
  stake,
  payout,
  isLeastPayout = false,
  status,
}: {
  prices: readonly unknown[];
  stake: string;
  payout: string | undefined;
  isLeastPayout?: boolean;
  /** Of the pending execution. */
  status?: string;
}): ReviewFigures {
  if (payout !== undefined) {
    return {
      odds: formatComboOdds(Number(payout) / Number(stake)),
      toWin: isLeastPayout ? formatSpendableUsd(Number(payout)) : formatExactUsd(payout),
    };
  }
  // What may have been bought pays what was signed: today's prices say nothing about that.
  const isEstimate = status === undefined || status === 'quote_expired' || QUOTING_STATUSES.has(status);
  const quote = isEstimate ? getIndicativeQuote(prices, stake) : null;
  return { odds: formatComboOdds(quote?.multiplier), toWin: formatCurrency(quote?.potentialPayout) };
}
