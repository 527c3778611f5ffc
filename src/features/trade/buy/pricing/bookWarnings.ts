import { formatExactCents, formatUsd, formatWholeUsd } from '@/core/figures';
import type { TradeBook } from '../../order/useTradeBook';

/** All that is wrong with a book for a buyer. The modal tells only the worst. */
export interface BuyWarnings {
  showCriticallyStale: boolean;
  showNoSellers: boolean;
  showOneSidedBook: boolean;
  showDangerSpread: boolean;
  showPriceImpact: boolean;
  showHighSpread: boolean;
  showStale: boolean;
  staleAgeSeconds?: number;
  /** What is on offer near the best price. */
  liquidityFormatted: string;
  spreadFormatted?: string;
}

/** An order that has to reach further above the best ask moves the price. */
const NEAR_BEST_ASK = 0.03;

/** `marketAmount` is 0 for a limit order, which takes nothing above its price. */
export function getBuyWarnings(book: TradeBook, marketAmount: number): BuyWarnings {
  const { asks, bestAsk = 0, hasValidAsk, spread, freshness } = book;
  const nearDepth = asks
    .filter(({ price }) => price - bestAsk < NEAR_BEST_ASK + book.tickSize / 2)
    .reduce((dollars, { price, size }) => dollars + price * size, 0);
  return {
    showCriticallyStale: freshness.isCriticallyStale,
    showNoSellers: book.hasOrderBook && !hasValidAsk,
    showOneSidedBook: hasValidAsk && !book.hasValidBid,
    showDangerSpread: book.isDangerSpread,
    showPriceImpact: hasValidAsk && marketAmount > nearDepth,
    showHighSpread: book.isHighSpread,
    showStale: freshness.isStale,
    staleAgeSeconds: freshness.ageMs === undefined ? undefined : Math.floor(freshness.ageMs / 1000),
    liquidityFormatted: nearDepth < 100 ? formatUsd(nearDepth) : formatWholeUsd(nearDepth),
    spreadFormatted: spread === undefined ? undefined : formatExactCents(spread),
  };
}
