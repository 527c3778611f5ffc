import { useQuery } from '@tanstack/react-query';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import type { NumberLike } from '@/core/predictions/unifiedRecords';
import { ORDER_BOOK_FRESHNESS } from '@/core/realtime/orderBook/orderBookFreshness';
import {
  type OrderbookLevel,
  usePolymarketOrderBook,
} from '@/core/realtime/orderBook/usePolymarketOrderBook';
import { isRecord, readNumber } from '@/core/records';

interface UnifiedOrderBook {
  /** In no promised order. */
  bids: OrderbookLevel[];
  asks: OrderbookLevel[];
  /** Milliseconds. */
  timestamp: number;
  tickSize?: NumberLike;
  minOrderSize?: NumberLike;
  feeRateBps?: number;
}

/** Live books carry no tick size, which changes as a price nears 0 or 1: the read goes on beside them. */
const POLL_WHILE_LIVE_MS = 20_000;
const POLL_MS = 5000;

/** Venues send a level as a pair or as a record, and its numbers also as texts. */
export function normalizeLevels(levels: unknown): OrderbookLevel[] {
  if (!Array.isArray(levels)) return [];
  return levels
    .map((level) => (Array.isArray(level) ? level : isRecord(level) ? [level.price, level.size] : []))
    .map(([price, size]) => ({ price: Number(price), size: Number(size) }))
    .filter(({ price, size }) => Number.isFinite(price) && Number.isFinite(size));
}

async function fetchUnifiedOrderBook(
  platform: string,
  marketId: string,
  tokenId?: string,
  signal?: AbortSignal,
): Promise<UnifiedOrderBook> {
  const response = await discoveryClient.getMarketOrderbook(`${platform}:${marketId}`, { signal });
  const own = tokenId ? response.outcomes?.find((outcome) => outcome.tokenId === tokenId) : undefined;
  const { bids, asks } = own ?? response;
  const { tickSize, minOrderSize, feeRateBps } = response;
  return {
    bids: normalizeLevels(bids),
    asks: normalizeLevels(asks),
    timestamp: readNumber(response.timestamp) ?? Date.now(),
    tickSize,
    minOrderSize,
    feeRateBps,
  };
}

interface UnifiedOrderBookOptions {
  platform?: string;
  /** The market's condition id, or the venue's own id of it, without the venue before it. */
  marketId: string | undefined;
  /** Whose book it is. Without one it is the first outcome's, and only polled. */
  tokenId?: string;
  enabled?: boolean;
}

/** One outcome's order book on any venue, with the market's tick size and minimum order. */
export function useUnifiedOrderBook({
  platform = 'polymarket',
  marketId,
  tokenId,
  enabled = true,
}: UnifiedOrderBookOptions) {
  const isWanted = enabled && Boolean(marketId);
  const liveTokenId = isWanted && platform === 'polymarket' ? tokenId : undefined;
  const live = usePolymarketOrderBook(liveTokenId);
  const isLive = Boolean(liveTokenId) && live.isConnected;
  const query = useQuery({
    queryKey: ['prediction-market', 'unified-order-book', platform, marketId, tokenId],
    queryFn: ({ signal }) => fetchUnifiedOrderBook(platform, marketId ?? '', tokenId, signal),
    enabled: isWanted,
    staleTime: ORDER_BOOK_FRESHNESS.FRESH_THRESHOLD_MS,
    refetchInterval: isLive ? POLL_WHILE_LIVE_MS : POLL_MS,
  });

  // Never later than it arrived, like the live book's time, or the two could not be compared.
  const fetched = query.data && {
    ...query.data,
    timestamp: Math.min(query.data.timestamp, query.dataUpdatedAt),
  };
  const orderBook: UnifiedOrderBook | undefined =
    live.timestamp && live.timestamp >= (fetched?.timestamp ?? 0)
      ? { ...fetched, bids: live.bids, asks: live.asks, timestamp: live.timestamp }
      : fetched;
  const bestBid = bestOf(orderBook?.bids, Math.max);
  const bestAsk = bestOf(orderBook?.asks, Math.min);
  return {
    query,
    orderBook,
    connectionState: isLive ? ('connected' as const) : ('disconnected' as const),
    bestBid,
    bestAsk,
    spread: bestBid === undefined || bestAsk === undefined ? undefined : Math.max(0, bestAsk - bestBid),
  };
}

function bestOf(levels: OrderbookLevel[] | undefined, pick: (...prices: number[]) => number) {
  const prices = levels
    ?.filter(({ price, size }) => size > 0 && price > 0 && price < 1)
    .map(({ price }) => price);
  return prices?.length ? pick(...prices) : undefined;
}
