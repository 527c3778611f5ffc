import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { activityStreamChannel } from './ActivityStreamChannel';
import {
  type ActivityFilters,
  type ActivityStreamItem,
  fetchActivityStream,
  fetchActivityStreamStats,
  fetchMarketActivityStream,
} from './activityStream';
import { addLiveItems, mergeActivities, passesFilter } from './liveActivity';

export const MINUTE_MS = 60_000;

export const activityStreamQueryKeys = {
  all: ['insights', 'activity-stream'],
  list: ({ types, marketIds, minSeverity }: ActivityFilters) =>
    ['insights', 'activity-stream', 'list', { types, marketIds, minSeverity }] as const,
  market: (marketId: string) => ['insights', 'activity-stream', 'market', marketId] as const,
  stats: () => ['insights', 'activity-stream', 'stats'] as const,
} as const;

interface ActivityStreamOptions extends ActivityFilters {
  limit?: number;
  /** Also follows what happens from now on. */
  enableWebSocket?: boolean;
  /** In milliseconds; a minute at least. */
  pollingInterval?: number;
  enabled?: boolean;
}

/** Notable events of the markets. */
export function useActivityStream({
  limit = 20,
  enableWebSocket = false,
  pollingInterval = 30_000,
  enabled = true,
  ...filters
}: ActivityStreamOptions = {}) {
  const isAppActive = useIsAppActive();
  const query = useQuery({
    queryKey: activityStreamQueryKeys.list(filters),
    queryFn: ({ signal }) => fetchActivityStream(filters, limit, signal),
    enabled,
    staleTime: MINUTE_MS,
    refetchInterval: isAppActive && Math.max(pollingInterval, MINUTE_MS),
  });
  const { items, isConnected } = useLiveActivities(enableWebSocket && enabled, filters, limit);
  // Held items may have come under another filter.
  const live = items.filter((item) => passesFilter(item, filters));
  return {
    ...query,
    activities: mergeActivities(live, query.data?.activities ?? [], limit),
    realtimeCount: live.length,
    isConnected,
    hasMore: query.data?.hasMore ?? false,
  };
}

function useLiveActivities(isFollowed: boolean, filters: ActivityFilters, limit: number) {
  const [items, setItems] = useState<readonly ActivityStreamItem[]>([]);
  const [isConnected, setIsConnected] = useState(() => activityStreamChannel.isConnected());
  const receive = useEffectEvent((activities: readonly ActivityStreamItem[]) => {
    const wanted = activities.filter((item) => passesFilter(item, filters));
    setItems((held) => addLiveItems(held, wanted, limit));
  });

  useEffect(() => {
    if (!isFollowed) return;
    const hear = (activities: ActivityStreamItem[]) => receive(activities);
    const connected = () => setIsConnected(true);
    const disconnected = () => setIsConnected(false);
    activityStreamChannel.on('activity', hear);
    activityStreamChannel.on('connected', connected);
    activityStreamChannel.on('disconnected', disconnected);
    activityStreamChannel.subscribe();
    // Others may have opened the socket since the first frame.
    setIsConnected(activityStreamChannel.isConnected());
    return () => {
      activityStreamChannel.off('activity', hear);
      activityStreamChannel.off('connected', connected);
      activityStreamChannel.off('disconnected', disconnected);
      activityStreamChannel.unsubscribe();
    };
  }, [isFollowed]);

  return { items, isConnected };
}

interface MarketActivityOptions {
  marketId: string;
  limit?: number;
  enabled?: boolean;
}

/** The notable events of one market, as the server sends them. */
export function useMarketActivityStream({ marketId, limit = 10, enabled = true }: MarketActivityOptions) {
  const isAppActive = useIsAppActive();
  return useQuery({
    queryKey: activityStreamQueryKeys.market(marketId),
    queryFn: ({ signal }) => fetchMarketActivityStream(marketId, limit, signal),
    enabled: enabled && marketId !== '',
    staleTime: MINUTE_MS,
    refetchInterval: isAppActive && MINUTE_MS,
  });
}

/** How much has happened, as the server counts it. */
export function useActivityStreamStats(enabled = true) {
  const isAppActive = useIsAppActive();
  return useQuery({
    queryKey: activityStreamQueryKeys.stats(),
    queryFn: ({ signal }) => fetchActivityStreamStats(signal),
    enabled,
    staleTime: MINUTE_MS,
    refetchInterval: isAppActive && 2 * MINUTE_MS,
  });
}
