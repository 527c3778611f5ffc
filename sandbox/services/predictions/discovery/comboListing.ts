/*
 * Turns an event into a game for combos: it drops the markets that are not eligible, describes
 * both sides of the others and groups them by kind. An event without an eligible market gives
 * empty legs, by which a caller can leave it out.
 */
import type { Sandbox } from '../../../sandbox.ts';
import type { WorldEvent, WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { comboEligibility, eventImage } from '../../../world/markets/unified.ts';
import { quoteOf } from '../../../world/markets/world.ts';

/** What combos call the kinds of markets that a game has. */
const KINDS: Record<string, string> = { moneyline: 'moneyline', spreads: 'spread', totals: 'total' };
const kindOf = ({ sports }: WorldMarket): string => KINDS[sports?.marketType ?? ''] ?? 'other';

/** An event with those of its markets that combos take, by kind. */
export function comboGame(sandbox: Sandbox, event: WorldEvent, origin: string) {
  const imageUrl = `${origin}${eventImage(event)}`;
  const markets = event.markets.flatMap((market) => {
    const combo = comboEligibility(sandbox, market);
    if (combo.state !== 'eligible') return [];
    const { price } = quoteOf(sandbox, market);
    // The quote is the price of the first outcome, and the second gets the rest up to 1: 0.9 gives
    // 0.1. Rounding to four places removes the remainder that floating point leaves in 1 - 0.9.
    const side = (index: 0 | 1) => ({
      positionId: combo.comboPositionIds[index],
      label: market.outcomes[index],
      indicativePrice: Number((index === 0 ? price : 1 - price).toFixed(4)),
    });
    const { conditionId, question: title } = market;
    return { conditionId, title, kind: kindOf(market), imageUrl, outcomes: { yes: side(0), no: side(1) } };
  });
  return { id: event.id, title: event.title, imageUrl, legs: Object.groupBy(markets, ({ kind }) => kind) };
}
