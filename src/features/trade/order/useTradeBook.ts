import { useQuery } from '@tanstack/react-query';
import { useDeferredValue } from 'react';
import { findTickSize, parseTickSize } from '@/core/chains/venue/polymarket';
import { findMarketByConditionId, isOpenForTrading } from '@/core/markets/outcomes/eventOutcomes';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { ORDER_BOOK_FRESHNESS } from '@/core/realtime/orderBook/orderBookFreshness';
import { useUnifiedOrderBook } from '@/core/realtime/orderBook/useUnifiedOrderBook';
import { useServerTime } from '@/core/serverClock';
import { analyzeBook, type BookAnalysis } from './bookAnalysis';

interface BookFreshness {
  isStale: boolean;
  isCriticallyStale: boolean;
  /** Unknown without a book. */
  ageMs?: number;
}

export interface TradeBook extends BookAnalysis {
  hasOrderBook: boolean;
  /** The best prices, which the feed tells before the orders behind them. For figures that no order is made from. */
  top: { bestBid?: number; bestAsk?: number };
  isLoading: boolean;
  /** The market has just moved, as after a goal: it is loading because the offers of a moment ago are gone. */
  hasJumped?: boolean;
  /** The market takes no orders any more. */
  isClosed?: boolean;
  /** The market's tick size and smallest order are still on their way: live offers can be here before them. */
  isReadingRules?: boolean;
  tickSize: number;
  /** Shares; 0 while it is not known. */
  minOrderSize: number;
  /** Unknown where the venue does not say: there may be a fee. */
  feeRateBps: number | undefined;
  freshness: BookFreshness;
}

/** Farther than prices usually go before the book is read anew, in dollars. */
const JUMP = 0.03;

const isBehind = (known: number | undefined, told: number | undefined): boolean =>
  told !== undefined && (known === undefined || Math.abs(told - known) > JUMP);

/** Whether the best prices have left these orders behind. */
function hasLeft(
  { bids, asks }: Pick<BookAnalysis, 'bids' | 'asks'> = { bids: [], asks: [] },
  bestBid: number | undefined,
  bestAsk: number | undefined,
): boolean {
  const known = analyzeBook(bids, asks);
  return isBehind(known.bestBid, bestBid) || isBehind(known.bestAsk, bestAsk);
}

interface TradedToken {
  platform?: string;
  conditionId?: string;
  tokenId: string;
}

/** The live book of the token that is bought or sold, with the market's rules for orders. */
export function useTradeBook({ platform = 'polymarket', conditionId, tokenId }: TradedToken): TradeBook {
  // The modal stands before it asks for anything.
  const isDrawn = useDeferredValue(true, false);
  const { orderBook, query, bestBid, bestAsk, ...own } = useUnifiedOrderBook({
    platform,
    marketId: conditionId || tokenId,
    tokenId,
    enabled: isDrawn && tokenId !== '',
    isTraded: true,
  });
  // A silent book brings no render by itself, and still grows old.
  const now = useServerTime();
  const age = orderBook && Math.max(0, now - orderBook.timestamp);
  const isOld = age !== undefined && age > ORDER_BOOK_FRESHNESS.STALE_WARNING_MS;
  // An old book from an earlier visit is neither traded on nor warned of while the new one is on its way.
  const isAwaited = !isDrawn || own.isAwaited || (query.isFetching && !query.isFetchedAfterMount);
  const hasJumped = !isOld && hasLeft(orderBook, bestBid, bestAsk);
  const isLoading = hasJumped || ((!orderBook || isOld) && isAwaited);
  const book = isLoading ? undefined : orderBook;
  const ageMs = book && age;
  const offers = analyzeBook(book?.bids ?? [], book?.asks ?? []);
  const isEmpty = !isLoading && !offers.hasValidBid && !offers.hasValidAsk;
  return {
    ...offers,
    hasOrderBook: book !== undefined,
    top: book || hasJumped ? { bestBid, bestAsk } : {},
    isLoading,
    hasJumped,
    isClosed: useIsMarketClosed(platform === 'polymarket' && isEmpty ? conditionId : undefined),
    isReadingRules: !isDrawn || query.isLoading,
    // Near 0 and 1 a market counts in finer steps. Where the book does not say so, or not yet, its offers do.
    tickSize: findTickSize(
      [...offers.bids, ...offers.asks].map(({ price }) => price),
      parseTickSize(String(orderBook?.tickSize)),
    ),
    minOrderSize: Number(orderBook?.minOrderSize) || 0,
    feeRateBps: orderBook?.feeRateBps,
    freshness: {
      ageMs,
      isStale: isOld && !isLoading,
      isCriticallyStale: (ageMs ?? 0) > ORDER_BOOK_FRESHNESS.STALE_CRITICAL_MS,
    },
  };
}

/** A book can be empty for a moment, or because trading has ended: only the market's own record tells. */
function useIsMarketClosed(conditionId: string | undefined): boolean {
  const { data: event } = useQuery({
    ...unifiedEventQueryOptions(conditionId ?? ''),
    enabled: Boolean(conditionId),
    staleTime: 0,
  });
  const market = event && findMarketByConditionId(event, conditionId);
  return market !== undefined && !isOpenForTrading(market);
}
