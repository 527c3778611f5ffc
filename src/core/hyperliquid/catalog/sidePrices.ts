import type { Hip4OutcomeMarket } from './hip4Event';

const restOf = (price: number): number => Number((1 - price).toFixed(8));

/** What each side costs, from 0 to 1. They share a dollar, so one price tells the other; NaN while neither is known. */
export function getHip4SidePrices({ yesPrice, noPrice }: Pick<Hip4OutcomeMarket, 'yesPrice' | 'noPrice'>): {
  yes: number;
  no: number;
} {
  return {
    yes: Number.isFinite(yesPrice) ? yesPrice : restOf(noPrice),
    no: Number.isFinite(noPrice) ? noPrice : restOf(yesPrice),
  };
}
