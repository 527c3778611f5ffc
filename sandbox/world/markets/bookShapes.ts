import type { WorldMarket } from './catalogue/worldModel.ts';

/**
 * Books that are bad to trade in, as one outcome sees them; the other outcome sees the mirror.
 * - "thin": a few shares on each of a few levels
 * - "wide": 30 cents or more between bid and ask
 * - "one-sided": bids, and nobody who sells
 * - "without-bids": asks, and nobody who buys
 * - "silent": last changed over a minute ago, and will not change again
 */
export const BOOK_SHAPES = ['thin', 'wide', 'one-sided', 'without-bids', 'silent'] as const;
export type BookShape = (typeof BOOK_SHAPES)[number];

/** Every sandbox has markets of its own. */
const shapes = new WeakMap<WorldMarket, { shape: BookShape | null; outcome: 0 | 1; at: number }>();

/** Null gives the market its usual book back. */
export function shapeBook(
  market: WorldMarket,
  shape: BookShape | null,
  at: number,
  outcome: 0 | 1 = 0,
): void {
  shapes.set(market, { shape, outcome, at });
}

/** The shape, whose it is, and since when. */
export const bookShapeOf = (market: WorldMarket) => shapes.get(market);
