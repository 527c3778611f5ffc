import { useQuery, useQueryClient } from '@tanstack/react-query';
import { predictionMarketPaths } from '@/core/backendPaths';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { PredictionsApiError } from '@/core/predictions/transport/errors';
import { readFeedTime } from '../feedTime';
import { type FeedLevel, readLevels } from '../marketChannel/bookLevels';
import { usePolymarketMarketWebSocket } from '../marketChannel/usePolymarketMarketWebSocket';
import { ORDER_BOOK_FRESHNESS } from './orderBookFreshness';

export interface OrderbookLevel {
  price: number;
  size: number;
}

export interface PolymarketOrderBook {
  /** In no promised order. */
  bids: OrderbookLevel[];
  asks: OrderbookLevel[];
  /** Milliseconds; for `isOrderBookFresh` and `getOrderBookAge`. */
  timestamp: number | undefined;
}

export const predictionOrderBookQueryKey = (tokenId: string | null | undefined) =>
  ['prediction-market', 'order-book', tokenId || 'unknown'] as const;

export const toOrderbookLevel = ({ price, size }: FeedLevel): OrderbookLevel => ({
  price: Number(price),
  size: Number(size),
});

/** The backend knows the token, or not, but has no book for it. */
export const isMissingOrderBook = (error: unknown): boolean =>
  error instanceof PredictionsApiError && error.status === 404;

function readBook(book: { bids?: unknown; asks?: unknown; timestamp?: unknown }): PolymarketOrderBook {
  const read = (levels: unknown) =>
    readLevels(levels)
      .map(toOrderbookLevel)
      .filter(({ price, size }) => Number.isFinite(price) && Number.isFinite(size));
  return { bids: read(book.bids), asks: read(book.asks), timestamp: readFeedTime(book.timestamp) };
}

/** Answers and live books overtake each other; the older one never stands over the newer. */
function newerBook(known: PolymarketOrderBook | undefined, next: PolymarketOrderBook): PolymarketOrderBook {
  return known?.timestamp && next.timestamp && known.timestamp > next.timestamp ? known : next;
}

const NO_LEVELS: OrderbookLevel[] = [];
const MOST_RETRIES = 2;

/** One outcome's order book: fetched once, then kept live by the market feed. */
export function usePolymarketOrderBook(tokenId: string | null | undefined) {
  const queryClient = useQueryClient();
  const queryKey = predictionOrderBookQueryKey(tokenId);
  const query = useQuery({
    queryKey,
    enabled: Boolean(tokenId),
    staleTime: ORDER_BOOK_FRESHNESS.FRESH_THRESHOLD_MS,
    retry: (retriesMade, error) => !isMissingOrderBook(error) && retriesMade < MOST_RETRIES,
    async queryFn({ signal }) {
      // The client's own addresses begin after the version.
      const path = predictionMarketPaths.orderBook(tokenId ?? '').replace(/^\/v1/, '');
      const answer = await getPredictionsClient().request<object>('GET', path, {
        signal,
        structuredErrors: true,
      });
      return newerBook(queryClient.getQueryData(queryKey), readBook(answer));
    },
  });
  usePolymarketMarketWebSocket({
    assetIds: tokenId ? [tokenId] : [],
    onBookUpdate: (book) =>
      queryClient.setQueryData<PolymarketOrderBook>(queryKey, (known) => newerBook(known, readBook(book))),
  });

  return {
    bids: query.data?.bids ?? NO_LEVELS,
    asks: query.data?.asks ?? NO_LEVELS,
    timestamp: query.data?.timestamp,
    isLoading: query.isLoading,
    /** There is no book to trade against. */
    isMissing: isMissingOrderBook(query.error),
    error: query.error,
    refetch: query.refetch,
  };
}
