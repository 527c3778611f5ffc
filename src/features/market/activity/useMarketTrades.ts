import { useQuery } from '@tanstack/react-query';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import type { MarketTrade } from '@/core/sdk/predictions/PredictionMarketService';
import { hasOnlyFailed } from './marketActivityQueries';

interface MarketTradesOptions {
  conditionId?: string;
  /** Wins over `conditionId`. */
  eventId?: string;
  platform?: string;
  limit?: number;
  side?: 'BUY' | 'SELL';
  enabled?: boolean;
  /** Milliseconds; 0 reads once. */
  pollingInterval?: number;
}

const NO_TRADES: MarketTrade[] = [];

/** The latest trades of a market or a whole event, as Polymarket itself reports them. */
export function useMarketTrades({
  conditionId,
  eventId,
  platform = 'polymarket',
  limit = 50,
  side,
  enabled = true,
  pollingInterval = 30_000,
}: MarketTradesOptions) {
  const { sdk } = useNuvraSDK();
  const query = useQuery({
    queryKey: eventId
      ? (['event-trades', eventId, limit, side] as const)
      : (['market-trades', conditionId, limit, side] as const),
    async queryFn() {
      if (sdk && eventId) return sdk.predictionMarkets.getEventTrades({ eventId, limit, side });
      if (sdk && conditionId) return sdk.predictionMarkets.getMarketTrades({ conditionId, limit, side });
      return NO_TRADES;
    },
    enabled: enabled && Boolean(sdk) && platform === 'polymarket' && Boolean(eventId || conditionId),
    staleTime: 30_000,
    refetchInterval: pollingInterval > 0 && pollingInterval,
  });
  const { data, isPending, isError, error, isRefetching, refetch, failureCount } = query;
  return {
    trades: data ?? NO_TRADES,
    isPending,
    isError,
    error,
    isRefetching,
    refetch,
    /** False: `trades` is empty because nothing has been read, not because nobody traded. */
    hasAnswered: data !== undefined,
    isUnavailable: hasOnlyFailed(query),
    /** The latest try failed, even if others follow, or the phone is offline. */
    isBehind: isError || failureCount > 0,
  };
}
