import { formatTenthCents } from '@/core/figures';
import type { NumberLike } from '@/core/predictions/unifiedRecords';

interface DepthLevel {
  /** The outcome's chance, from 0 to 1. */
  price: number;
  /** Shares that wait at this price. */
  size: number;
}

type Levels = readonly { price?: NumberLike | null; size?: NumberLike | null }[] | null | undefined;

/** The best prices of one side of a book, best first. */
export function getTopDepthLevels(levels: Levels, side: 'bid' | 'ask', limit?: number): DepthLevel[] {
  const direction = side === 'bid' ? -1 : 1;
  return (levels ?? [])
    .map(({ price, size }) => ({ price: Number(price), size: Number(size) }))
    .filter((level) => Object.values(level).every((value) => Number.isFinite(value) && value > 0))
    .sort((one, other) => direction * (one.price - other.price))
    .slice(0, limit);
}

export interface TopOfBook {
  bestBid: number;
  bestAsk: number;
  /** Below 0 while the book is crossed. */
  spread: number;
  midpoint: number;
}

/** Null unless somebody buys and somebody sells. */
export function getTopOfBook(bids: Levels, asks: Levels): TopOfBook | null {
  const [bestBid] = getTopDepthLevels(bids, 'bid', 1);
  const [bestAsk] = getTopDepthLevels(asks, 'ask', 1);
  if (!bestBid || !bestAsk) return null;
  return {
    bestBid: bestBid.price,
    bestAsk: bestAsk.price,
    spread: bestAsk.price - bestBid.price,
    midpoint: (bestAsk.price + bestBid.price) / 2,
  };
}

/** "45.5¢". */
export const formatDepthCents = (price: number): string =>
  Number.isFinite(price) ? formatTenthCents(price) : '--';

/** "999", "1.5K", "2.5M". */
export function formatDepthSize(size: number): string {
  if (size >= 1_000_000) return `${(size / 1_000_000).toFixed(1)}M`;
  return size >= 1000 ? `${(size / 1000).toFixed(1)}K` : size.toFixed(0);
}

export interface DepthSide extends DepthLevel {
  /** Its size as a part of the largest one on its side: 0 to 1. */
  share: number;
}

export interface DepthRow {
  /** 0 is the best price on both sides. */
  index: number;
  bid?: DepthSide;
  ask?: DepthSide;
}

const LADDER_LEVELS = 10;

/** The best bids and asks side by side. */
export function buildDepthRows(bids: Levels, asks: Levels): DepthRow[] {
  const sideOf = (levels: Levels, side: 'bid' | 'ask'): DepthSide[] => {
    const top = getTopDepthLevels(levels, side, LADDER_LEVELS);
    const largest = Math.max(...top.map(({ size }) => size));
    return top.map((level) => ({ ...level, share: level.size / largest }));
  };
  const [buyers, sellers] = [sideOf(bids, 'bid'), sideOf(asks, 'ask')];
  const longer = buyers.length > sellers.length ? buyers : sellers;
  return longer.map((_, index) => ({ index, bid: buyers[index], ask: sellers[index] }));
}
