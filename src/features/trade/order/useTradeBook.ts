import { useDeferredValue } from 'react';
import { parseTickSize } from '@/core/chains/venue/polymarket';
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
  isLoading: boolean;
  /** The market's tick size and smallest order are still on their way: live offers can be here before them. */
  isReadingRules?: boolean;
  tickSize: number;
  /** Shares; 0 while it is not known. */
  minOrderSize: number;
  /** Unknown where the venue does not say: there may be a fee. */
  feeRateBps: number | undefined;
  freshness: BookFreshness;
}

interface TradedToken {
  platform?: string;
  conditionId?: string;
  tokenId: string;
}

/** The live book of the token that is bought or sold, with the market's rules for orders. */
export function useTradeBook({ platform, conditionId, tokenId }: TradedToken): TradeBook {
  // The modal stands before it asks for anything.
  const isDrawn = useDeferredValue(true, false);
  const { orderBook, query, ...own } = useUnifiedOrderBook({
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
  const isLoading = (!orderBook || isOld) && isAwaited;
  const book = isLoading ? undefined : orderBook;
  const ageMs = book && age;
  return {
    ...analyzeBook(book?.bids ?? [], book?.asks ?? []),
    hasOrderBook: book !== undefined,
    isLoading,
    isReadingRules: !isDrawn || query.isLoading,
    tickSize: parseTickSize(String(orderBook?.tickSize)),
    minOrderSize: Number(orderBook?.minOrderSize) || 0,
    feeRateBps: orderBook?.feeRateBps,
    freshness: {
      ageMs,
      isStale: isOld && !isLoading,
      isCriticallyStale: (ageMs ?? 0) > ORDER_BOOK_FRESHNESS.STALE_CRITICAL_MS,
    },
  };
}
