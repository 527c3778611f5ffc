import { mapActivityTrades, mapFallbackTrades, type TradeRow } from '../../summaries/tradeRows';
import {
  ACTIVITY_TRADES_LIMIT,
  LIVE_TRADES_POLL_MS,
  useMarketActivityTrades,
} from '../marketActivityQueries';
import { useMarketTrades } from '../useMarketTrades';

export interface LatestTradesOptions {
  conditionId?: string;
  platform: string;
  enabled: boolean;
}

export interface LatestTrades {
  /** Undefined until a source has answered. An empty list means that nobody traded. */
  trades: TradeRow[] | undefined;
  isLoading: boolean;
  /** The list's source is polled, and its latest read succeeded. */
  isLive: boolean;
  retry(): void;
}

/** A market's latest trades from the backend, or from the venue for as long as the backend has never answered. */
export function useLatestTrades({ conditionId, platform, enabled }: LatestTradesOptions): LatestTrades {
  const primary = useMarketActivityTrades(conditionId, { enabled, live: enabled });
  const usesFallback = primary.isUnavailable && platform === 'polymarket';
  const fallback = useMarketTrades({
    conditionId,
    platform,
    limit: ACTIVITY_TRADES_LIMIT,
    pollingInterval: LIVE_TRADES_POLL_MS,
    enabled: enabled && usesFallback,
  });
  const isReading = enabled && Boolean(conditionId);
  const retry = () => {
    void primary.refetch();
    if (usesFallback) void fallback.refetch();
  };

  if (usesFallback) {
    const { hasAnswered, isUnavailable, isBehind } = fallback;
    return {
      trades: hasAnswered ? mapFallbackTrades(fallback.trades) : undefined,
      isLoading: isReading && !hasAnswered && !isUnavailable && !isBehind,
      isLive: isReading && hasAnswered && !isBehind,
      retry,
    };
  }
  const { data, isUnavailable, isSuccess } = primary;
  return {
    trades: data && mapActivityTrades(data.items),
    isLoading: isReading && !data && !isUnavailable,
    isLive: isReading && isSuccess,
    retry,
  };
}
