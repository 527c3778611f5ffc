import { isRecord } from '@/core/records';

/** One price of a book, with everything that is on offer up to it. */
export interface Hip4BookLevel {
  /** From 0 to 1, per share. */
  price: number;
  /** Shares. */
  size: number;
  total: number;
}

/** Of one side of an outcome; the best price first. */
export interface Hip4SideBook {
  bids: readonly Hip4BookLevel[];
  asks: readonly Hip4BookLevel[];
}

/** Nobody reads further down. */
export const MOST_LEVELS = 12;

/** The levels that can be traded with. Both the exchange's fields and the backend's are read. */
export function normalizeLevels(levels: unknown): Hip4BookLevel[] {
  const kept: Hip4BookLevel[] = [];
  for (const level of Array.isArray(levels) ? levels : []) {
    if (kept.length === MOST_LEVELS) break;
    if (!isRecord(level)) continue;
    const [price, size] = [Number(level.px ?? level.price), Number(level.sz ?? level.size)];
    if (!isPositive(price) || !isPositive(size)) continue;
    kept.push({ price, size, total: size + (kept.at(-1)?.total ?? 0) });
  }
  return kept;
}

const isPositive = (value: number) => Number.isFinite(value) && value > 0;

const EMPTY: Hip4SideBook = { bids: [], asks: [] };

/** A book as the exchange sends it: bids, then asks. */
export const toSideBook = (book: { levels: readonly unknown[] } | null | undefined): Hip4SideBook =>
  book ? { bids: normalizeLevels(book.levels[0]), asks: normalizeLevels(book.levels[1]) } : EMPTY;

/**
 * The dollars that wait in an outcome's book. Whoever sells one side offers to buy the other, so the bids of both
 * sides are all there is.
 */
export const getBookDepth = (yes: Hip4SideBook, no: Hip4SideBook): number =>
  [...yes.bids, ...no.bids].reduce((dollars, { price, size }) => dollars + price * size, 0);

/** Between the best bid and the best ask; none while one of them is missing. */
export function getSpread({ bids: [bid], asks: [ask] }: Hip4SideBook): number | undefined {
  return bid && ask && Math.max(ask.price - bid.price, 0);
}
