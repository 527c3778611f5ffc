import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { predictionMarketPaths } from '@/core/backendPaths';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { PredictionsApiError } from '@/core/predictions/transport/errors';
import { retryTwice } from '@/core/query/queryClient';
import { isRecord } from '@/core/records';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useServerLead } from '@/core/serverClock';
import { readFeedTime } from '../feedTime';
import { type FeedLevel, readLevels, readSides, type TopOfBook } from '../marketChannel/bookLevels';
import { getHeardTop } from '../marketChannel/polymarketWs';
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
  /** When an order in it last changed, in milliseconds. A quiet book can be old and still hold. */
  changedAt: number | undefined;
  /** By the phone's clock. */
  receivedAt: number;
  /** Orders have changed since, and these are the best prices now. What is offered at them is not known. */
  newerTop?: Pick<TopOfBook, 'bestBid' | 'bestAsk'>;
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

/** A book as it came, with the time of its last change. */
interface ReceivedBook {
  bids?: unknown;
  asks?: unknown;
  timestamp?: unknown;
}

function readBook(book: ReceivedBook): PolymarketOrderBook {
  const read = (levels: unknown) =>
    readLevels(levels)
      .map(toOrderbookLevel)
      .filter(({ price, size }) => Number.isFinite(price) && Number.isFinite(size));
  return {
    bids: read(book.bids),
    asks: read(book.asks),
    changedAt: readFeedTime(book.timestamp),
    receivedAt: Date.now(),
  };
}

const secondOf = ({ changedAt = 0 }: PolymarketOrderBook) => Math.floor(changedAt / 1000);

/**
 * Answers and live books overtake each other, by seconds at most; an older one never stands over a newer. Some times
 * come in whole seconds, so within a second the later arrival counts.
 */
function newerBook(known: PolymarketOrderBook | undefined, next: PolymarketOrderBook): PolymarketOrderBook {
  const isOvertaken = known && next.changedAt && secondOf(known) > secondOf(next);
  const isRecent = known && next.receivedAt - known.receivedAt < ORDER_BOOK_FRESHNESS.FRESH_THRESHOLD_MS;
  return isOvertaken && isRecent ? known : next;
}

/**
 * The feed tells a whole book once, and then only its best prices. What they rule out is gone; the rest is read anew. A
 * book that was asked for at `askedAt` may know of the changes since.
 */
function afterChanges(
  tokenId: string,
  book: PolymarketOrderBook,
  askedAt = Number.NEGATIVE_INFINITY,
): PolymarketOrderBook {
  const { bestBid, bestAsk, movedAt } = getHeardTop(tokenId) ?? {};
  if (movedAt === undefined || movedAt < askedAt) return book;
  const [highest, lowest] = [bestBid ?? (bestBid === null ? 0 : 1), bestAsk ?? (bestAsk === null ? 1 : 0)];
  const bids = book.bids.filter(({ price }) => price <= Number(highest));
  const asks = book.asks.filter(({ price }) => price >= Number(lowest));
  const isSame = book.newerTop?.bestBid === bestBid && book.newerTop?.bestAsk === bestAsk;
  return isSame && book.newerTop ? book : { ...book, bids, asks, newerTop: { bestBid, bestAsk } };
}

/** What is known after an answer that was asked for at `askedAt`. */
function afterAnswer(
  queryClient: QueryClient,
  tokenId: string,
  answer: ReceivedBook,
  askedAt: number,
): PolymarketOrderBook {
  const known = queryClient.getQueryData<PolymarketOrderBook>(predictionOrderBookQueryKey(tokenId));
  return afterChanges(tokenId, newerBook(known, readBook(answer)), askedAt);
}

/** Takes in a book that another address of the backend has told. */
export function takeOrderBook(...answer: Parameters<typeof afterAnswer>): void {
  const [queryClient, tokenId] = answer;
  queryClient.setQueryData(predictionOrderBookQueryKey(tokenId), afterAnswer(...answer));
}

/** However fast a market moves, its book is not read more often: where somebody trades, and where they only look. */
const CATCH_UP_MS = { traded: 2000, shown: 6000 };
const PAUSE_AFTER_FAILURE_MS = 10_000;

const NO_LEVELS: OrderbookLevel[] = [];

/** One outcome's order book: fetched once, then kept live by the market feed. */
export function usePolymarketOrderBook(
  tokenId: string | null | undefined,
  use: keyof typeof CATCH_UP_MS = 'shown',
) {
  const queryClient = useQueryClient();
  const query = useQuery<PolymarketOrderBook>({
    queryKey: predictionOrderBookQueryKey(tokenId),
    enabled: Boolean(tokenId),
    staleTime: ({ state }) => (state.data?.newerTop ? 0 : ORDER_BOOK_FRESHNESS.FRESH_THRESHOLD_MS),
    retry: retryTwice,
    async queryFn({ signal }) {
      // The client's own addresses begin after the version.
      const askedAt = Date.now();
      const path = predictionMarketPaths.orderBook(tokenId ?? '').replace(/^\/v1/, '');
      const answer = await getPredictionsClient().request('GET', path, {
        signal,
        structuredErrors: true,
      });
      const sides = readSides(answer);
      if (!sides) throw new Error('The order book can’t be read');
      const { timestamp } = isRecord(answer) ? answer : {};
      return afterAnswer(queryClient, tokenId ?? '', { ...sides, timestamp }, askedAt);
    },
  });
  const { isConnected } = usePolymarketMarketWebSocket({
    assetIds: tokenId ? [tokenId] : [],
    // A book can still arrive for the token that was shown a moment ago: it goes where it belongs.
    onBookUpdate: (book, assetId) =>
      queryClient.setQueryData<PolymarketOrderBook>(predictionOrderBookQueryKey(assetId), (known) =>
        newerBook(known, readBook(book)),
      ),
    onBookChange(assetId) {
      const key = predictionOrderBookQueryKey(assetId);
      const known = queryClient.getQueryData<PolymarketOrderBook>(key);
      const next = known && afterChanges(assetId, known);
      if (next !== known) queryClient.setQueryData(key, next);
    },
  });

  const lead = useServerLead();
  const isMissing = isMissingOrderBook(query.error);
  // What was offered before the book went away is not to be had any more.
  const book = isMissing ? undefined : query.data;
  const isOutdated = useIsAppActive() && book?.newerTop !== undefined;
  const pauseMs = query.isError ? PAUSE_AFTER_FAILURE_MS : CATCH_UP_MS[use];
  const { refetch } = query;
  useEffect(() => {
    if (!isOutdated) return;
    const timer = setInterval(() => void refetch({ cancelRefetch: false }), pauseMs);
    return () => clearInterval(timer);
  }, [isOutdated, pauseMs, refetch]);
  return {
    bids: book?.bids ?? NO_LEVELS,
    asks: book?.asks ?? NO_LEVELS,
    newerTop: book?.newerTop,
    /** When the book was last known to hold, by the server's clock; for `isOrderBookFresh` and `getOrderBookAge`. */
    timestamp: book && book.receivedAt + lead,
    /** Whether live books can arrive. */
    isConnected,
    /** Nothing has come yet. A failure stands until there is a book, however often it is asked for meanwhile. */
    isLoading: query.isLoading && !query.isFetched,
    /** There is no book to trade against. */
    isMissing,
    error: query.error,
    refetch,
  };
}
