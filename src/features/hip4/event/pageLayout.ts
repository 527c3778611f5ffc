import type { Hip4Event, Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import { getHip4SidePrices } from '@/core/hyperliquid/catalog/sidePrices';
import { getHip4PriceMarket, type Hip4PriceMarket } from '../prices/priceMarket';

/** How an event is laid out. */
interface PageLayout {
  /** The event as a question about a price. */
  price: Hip4PriceMarket | null;
  /** Up or down against one price at the end: an overview takes the place of title, statistics and order book. */
  hasOverview: boolean;
  /** The underlying's live price, against a target to touch or a range. */
  hasLiveLine: boolean;
  hasOdds: boolean;
  /** A list of outcomes to choose from, in place of one yes/no market. */
  isSeveral: boolean;
}

export function getPageLayout(event: Hip4Event): PageLayout {
  const price = getHip4PriceMarket(event);
  const isSeveral = event.type === 'multiOutcome';
  const hasOverview = price?.kind === 'at-expiry' && !isSeveral;
  return {
    price,
    hasOverview,
    hasLiveLine: price !== null && !hasOverview,
    hasOdds: !hasOverview && price?.kind !== 'range',
    isSeveral,
  };
}

/** The outcome that the page is about: the chosen one, or else the likeliest. */
export const selectMarket = (event: Hip4Event, chosenId: number | null): Hip4OutcomeMarket | undefined =>
  event.markets.find(({ outcomeId }) => outcomeId === chosenId) ?? listOutcomes(event)[0];

/** The likeliest outcome first, those that are decided last, by the catalogue's prices: live ones would move the rows under a finger. */
export function listOutcomes({ markets, settledOutcomeIds }: Hip4Event): Hip4OutcomeMarket[] {
  const rank = (market: Hip4OutcomeMarket) =>
    getHip4SidePrices(market).yes - (settledOutcomeIds.includes(market.outcomeId) ? 1 : 0);
  return [...markets].sort((one, other) => (rank(other) || 0) - (rank(one) || 0));
}
