import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { eventImage } from '../../world/markets/unified.ts';

/** The market that something social is about. */
export const namedMarket = (market: WorldMarket, origin: string) => ({
  title: market.question,
  slug: market.event.slug,
  conditionId: market.conditionId,
  imageUrl: `${origin}${eventImage(market.event)}`,
});
