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

interface PolymarketOrderBook {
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

/** The backend has no book for this token. */
export const isMissingOrderBook = (error: unknown): boolean =>
  error instanceof PredictionsApiError && error.status === 404;

function readBook(book: { bids?: unknown; asks?: unknown; timestamp?: unknown }): PolymarketOrderBook {
  const read = (levels: unknown) =>
    readLevels(levels)
      .map(toOrderbookLevel)
      .filter(({ price, size }) => Number.isFinite(price) && Number.isFinite(size));
  return { bids: read(book.bids), asks: read(book.asks), timestamp: readFeedTime(book.timestamp) };
}

const secondOf = ({ timestamp = 0 }: PolymarketOrderBook) => Math.floor(timestamp / 1000);

/**
 * Answers and live books overtake each other; an older one never stands over a newer. Some times come in whole
 * seconds, so within a second the later arrival counts.
 */
function newerBook(known: PolymarketOrderBook | undefined, next: PolymarketOrderBook): PolymarketOrderBook {
  return known && next.timestamp && secondOf(known) > secondOf(next) ? known : next;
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
  const { isConnected } = usePolymarketMarketWebSocket({
    assetIds: tokenId ? [tokenId] : [],
    // A book can still arrive for the token that was shown a moment ago: it goes where it belongs.
    onBookUpdate: (book, assetId) =>
      queryClient.setQueryData<PolymarketOrderBook>(predictionOrderBookQueryKey(assetId), (known) =>
        newerBook(known, readBook(book)),
      ),
  });

  const isMissing = isMissingOrderBook(query.error);
  // What was offered before the book went away is not to be had any more.
  const book = isMissing ? undefined : query.data;
  return {
    bids: book?.bids ?? NO_LEVELS,
    asks: book?.asks ?? NO_LEVELS,
    // Never later than it arrived: on a phone whose clock is slow it would stay fresh for too long.
    timestamp: book?.timestamp && Math.min(book.timestamp, query.dataUpdatedAt),
    /** Whether live books can arrive. */
    isConnected,
    isLoading: query.isLoading,
    /** There is no book to trade against. */
    isMissing,
    error: query.error,
    refetch: query.refetch,
  };
}
