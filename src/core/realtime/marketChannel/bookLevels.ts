import { isRecord } from '@/core/records';

/** A level as the feed sends it: decimal texts or numbers, the levels in no promised order. */
export interface FeedLevel {
  price: string | number;
  size: string | number;
}

const isLevel = (level: unknown): level is FeedLevel =>
  isRecord(level) && (typeof level.price === 'string' || typeof level.price === 'number');

export const readLevels = (levels: unknown): FeedLevel[] =>
  Array.isArray(levels) ? levels.filter(isLevel) : [];

/** The price at the top of one side of a book, written as it came. */
export function bestPrice(side: 'bids' | 'asks', levels: unknown): string | number | undefined {
  const direction = side === 'bids' ? 1 : -1;
  let best: { written: string | number; rank: number } | undefined;
  for (const { price } of readLevels(levels)) {
    const rank = Number(price) * direction;
    if (!Number.isNaN(rank) && (!best || rank > best.rank)) best = { written: price, rank };
  }
  return best?.written;
}
