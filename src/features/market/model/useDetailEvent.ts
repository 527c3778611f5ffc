import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useLiveMarketResolution } from '@/core/realtime/liveOdds/useLiveOdds';
import { isRecord } from '@/core/records';
import { isMarketResolved } from './eventReading';

export type DetailLoadState = 'loading' | 'failed' | 'not_found' | 'ready';

/** The socket tells of prices and verdicts, but not that trading has stopped. */
const REFRESH_MS = 30_000;
/** The record can be slower than the socket that tells of a verdict: until it knows it, it is asked again. */
const VERDICT_MS = 5000;

/** The event of the market page, read again now and then, and at once when one of its markets is decided. */
export function useDetailEvent(slug: string, isActive: boolean) {
  const options = unifiedEventQueryOptions(slug);
  const eventQuery = useQuery({
    ...options,
    enabled: slug !== '',
    staleTime: REFRESH_MS,
    refetchInterval: ({ state }) =>
      isActive && state.data != null && state.data.status !== 'resolved' && REFRESH_MS,
  });
  useFreshReads([options.queryKey], isActive);
  const { data: event, error, isError, refetch } = eventQuery;

  const undecided = event?.markets?.filter((market) => !isMarketResolved(market)) ?? [];
  const verdict = useLiveMarketResolution(undecided.map(({ outcomes }) => outcomes[0]?.tokenId));
  const decidedMarket = verdict?.market;
  useEffect(() => {
    if (!isActive || decidedMarket === undefined) return;
    void refetch();
    const timer = setInterval(() => void refetch({ cancelRefetch: false }), VERDICT_MS);
    return () => clearInterval(timer);
  }, [isActive, decidedMarket, refetch]);

  const isUnknown = slug === '' || (isRecord(error) && error.status === 404);
  // Offline, the read waits for the network; the person should not have to.
  const hasFailed = isError;
  const loadState: DetailLoadState = event
    ? 'ready'
    : isUnknown
      ? 'not_found'
      : hasFailed
        ? 'failed'
        : 'loading';
  return { eventQuery, event, loadState, hasRefreshFailed: event !== undefined && hasFailed };
}
