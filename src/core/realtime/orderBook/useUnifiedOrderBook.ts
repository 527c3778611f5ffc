import { type QueryClient, type QueryKey, useQuery, useQueryClient } from '@tanstack/react-query';
import * as v from 'valibot';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { isRecord, readList } from '@/core/records';
import { Figure, maybe } from '@/core/schemas';
import { readAnswer } from '@/core/sdk/readAnswer';
import { serverNow, useServerLead } from '@/core/serverClock';
import { readFeedTime } from '../feedTime';
import { readSides } from '../marketChannel/bookLevels';
import { ORDER_BOOK_FRESHNESS } from './orderBookFreshness';
import {
  type OrderbookLevel,
  predictionOrderBookQueryKey,
  takeOrderBook,
  usePolymarketOrderBook,
} from './usePolymarketOrderBook';

/** Live books carry no tick size, which changes as a price nears 0 or 1: the read goes on beside them. */
const POLL_WHILE_LIVE_MS = 20_000;
const POLL_MS = 5000;

/** Venues send a level as a pair or as a record, and its numbers also as texts. */
const normalizeLevels = (levels: readonly unknown[]): OrderbookLevel[] =>
  levels
    .map((level) => (Array.isArray(level) ? level : isRecord(level) ? [level.price, level.size] : []))
    .map(([price, size]) => ({ price: Number(price), size: Number(size) }))
    .filter(({ price, size }) => Number.isFinite(price) && Number.isFinite(size));

const NumberLike = v.union([v.number(), v.string()]);

const BookFacts = v.object({
  /** Milliseconds. */
  timestamp: Figure,
  tickSize: maybe(NumberLike),
  minOrderSize: maybe(NumberLike),
  feeRateBps: Figure,
});

interface UnifiedOrderBook extends v.InferOutput<typeof BookFacts> {
  /** In no promised order. */
  bids: OrderbookLevel[];
  asks: OrderbookLevel[];
  /** When an order in it last changed, in milliseconds. A quiet book can be old and still hold. */
  changedAt?: number;
  /** Of a book on screen: when it was last known to hold. */
  timestamp: number;
  /** It is not the token's for certain: an answer with a single book has that of the market's first outcome. */
  isOfMarket?: boolean;
}

/**
 * With a book for each outcome token, the wanted one's counts; otherwise there is only one. Another outcome's book must
 * never stand in for it.
 */
export function readUnifiedOrderBook(answer: unknown, tokenId?: string): UnifiedOrderBook {
  const { timestamp, ...facts } = readAnswer(BookFacts, answer);
  const outcomes = isRecord(answer) ? readList(answer.outcomes) : [];
  const isOwn = (outcome: unknown) => isRecord(outcome) && outcome.tokenId === tokenId;
  const isOfMarket = !tokenId || outcomes.length === 0;
  const sides = readSides(isOfMarket ? answer : outcomes.find(isOwn));
  if (!sides) throw new Error('The order book can’t be read');
  return {
    ...facts,
    bids: normalizeLevels(sides.bids),
    asks: normalizeLevels(sides.asks),
    changedAt: readFeedTime(timestamp),
    timestamp: timestamp ?? serverNow(),
    isOfMarket,
  };
}

interface UnifiedOrderBookOptions {
  platform?: string;
  /** The market's condition id, or the venue's own id of it, without the venue before it. */
  marketId: string | undefined;
  /** Whose book it is. Without one it is the first outcome's, and only polled. */
  tokenId?: string;
  enabled?: boolean;
  /**
   * An order is being made from it: after a change it is read anew sooner, and no other outcome's book stands in for it.
   */
  isTraded?: boolean;
}

/** One outcome's order book on any venue, with the market's tick size and minimum order. */
export function useUnifiedOrderBook({
  platform = 'polymarket',
  marketId,
  tokenId,
  enabled = true,
  isTraded = false,
}: UnifiedOrderBookOptions) {
  const queryClient = useQueryClient();
  const isWanted = enabled && Boolean(marketId);
  const liveTokenId = isWanted && platform === 'polymarket' ? tokenId : undefined;
  const live = usePolymarketOrderBook(liveTokenId, isTraded ? 'traded' : 'shown');
  const isLive = Boolean(liveTokenId) && live.isConnected;
  const query = useQuery({
    queryKey: ['prediction-market', 'unified-order-book', platform, marketId, tokenId],
    async queryFn({ signal }) {
      const askedAt = Date.now();
      const answer = await discoveryClient.getMarketOrderbook(`${platform}:${marketId}`, { signal });
      const book = readUnifiedOrderBook(answer, tokenId);
      // An outcome has one book on screen, whoever brought the news of it.
      if (liveTokenId && !book.isOfMarket)
        takeOrderBook(queryClient, liveTokenId, { ...book, timestamp: book.changedAt }, askedAt);
      // It can't say whether the token's own book still holds, and the feed is silent as long as nothing changes.
      else if (liveTokenId) readIfStale(queryClient, predictionOrderBookQueryKey(liveTokenId));
      return book;
    },
    enabled: isWanted,
    staleTime: ORDER_BOOK_FRESHNESS.FRESH_THRESHOLD_MS,
    refetchInterval: isLive ? POLL_WHILE_LIVE_MS : POLL_MS,
  });

  const readAt = query.dataUpdatedAt + useServerLead();
  const facts = query.data;
  const orderBook: UnifiedOrderBook | undefined = live.timestamp
    ? { ...facts, bids: live.bids, asks: live.asks, timestamp: live.timestamp }
    : facts && !(isTraded && tokenId && facts.isOfMarket)
      ? { ...facts, timestamp: readAt }
      : undefined;
  // After a jump the orders on one side are gone, and those on the other are no longer the best.
  const bestBid = readBest(live.newerTop?.bestBid) ?? bestOf(orderBook?.bids, Math.max);
  const bestAsk = readBest(live.newerTop?.bestAsk) ?? bestOf(orderBook?.asks, Math.min);
  return {
    query,
    orderBook,
    /** The token's own book is still on its way. */
    isAwaited: !orderBook && live.isLoading,
    connectionState: isLive ? ('connected' as const) : ('disconnected' as const),
    bestBid,
    bestAsk,
    spread: bestBid === undefined || bestAsk === undefined ? undefined : Math.max(0, bestAsk - bestBid),
  };
}

const readIfStale = (queryClient: QueryClient, queryKey: QueryKey) =>
  void queryClient.refetchQueries({ queryKey, exact: true, stale: true }, { cancelRefetch: false });

const readBest = (price: string | number | null | undefined) => (price ? Number(price) : undefined);

function bestOf(levels: OrderbookLevel[] | undefined, pick: (...prices: number[]) => number) {
  const prices = levels
    ?.filter(({ price, size }) => size > 0 && price > 0 && price < 1)
    .map(({ price }) => price);
  return prices?.length ? pick(...prices) : undefined;
}
