import type { OrderbookLevel } from '@/core/realtime/orderBook/usePolymarketOrderBook';

/** What a trade modal reads from an order book. */
export interface BookAnalysis {
  /** The best first, and only levels that can be traded. */
  bids: OrderbookLevel[];
  asks: OrderbookLevel[];
  bestBid?: number;
  bestAsk?: number;
  bestBidSize: number;
  hasValidBid: boolean;
  hasValidAsk: boolean;
  /** Dollars, over all levels. */
  bidLiquidity: number;
  askLiquidity: number;
  /** Dollars a share, and in percent of the middle price. Unknown while a side is empty. */
  spread?: number;
  spreadPercent?: number;
  isHighSpread: boolean;
  isDangerSpread: boolean;
}

const HIGH_SPREAD_PERCENT = 15;
const DANGER_SPREAD_PERCENT = 30;
/** Between 2¢ and 3¢ lies 40 %, and no book could be tighter. */
const SMALLEST_WIDE_SPREAD = 0.03;

export function analyzeBook(
  anyBids: readonly OrderbookLevel[],
  anyAsks: readonly OrderbookLevel[],
): BookAnalysis {
  const bids = anyBids.filter(isTradable).sort((one, other) => other.price - one.price);
  const asks = anyAsks.filter(isTradable).sort((one, other) => one.price - other.price);
  const [bid] = bids;
  const [ask] = asks;
  const spread = bid && ask && Math.max(0, Number((ask.price - bid.price).toFixed(6)));
  const spreadPercent = bid && ask && ((spread ?? 0) / ((ask.price + bid.price) / 2)) * 100;
  const width = (spread ?? 0) >= SMALLEST_WIDE_SPREAD ? (spreadPercent ?? 0) : 0;
  return {
    bids,
    asks,
    bestBid: bid?.price,
    bestAsk: ask?.price,
    bestBidSize: bid?.size ?? 0,
    hasValidBid: bid !== undefined,
    hasValidAsk: ask !== undefined,
    bidLiquidity: depthOf(bids),
    askLiquidity: depthOf(asks),
    spread,
    spreadPercent,
    isHighSpread: width > HIGH_SPREAD_PERCENT,
    isDangerSpread: width > DANGER_SPREAD_PERCENT,
  };
}

const isTradable = ({ price, size }: OrderbookLevel) => size > 0 && price > 0 && price < 1;

const depthOf = (levels: readonly OrderbookLevel[]) =>
  levels.reduce((dollars, { price, size }) => dollars + price * size, 0);
