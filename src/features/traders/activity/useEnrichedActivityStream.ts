import { useInfiniteQuery } from '@tanstack/react-query';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { type EnrichedActivityFilters, type EnrichedActivityPage, fetchEnrichedPage } from './activityStream';
import { MINUTE_MS } from './useActivityStream';

interface EnrichedActivityOptions extends Partial<EnrichedActivityFilters> {
  /** In milliseconds; a minute at least. */
  pollingInterval?: number;
  enabled?: boolean;
}

export function nextEnrichedOffset(
  last: EnrichedActivityPage,
  pages: readonly EnrichedActivityPage[],
): number | null | undefined {
  if (!last.hasMore) return undefined;
  if (last.nextOffset !== undefined) return last.nextOffset;
  return pages.reduce((sum, { activities }) => sum + activities.length, 0);
}

/** What whales do, with who they are; page after page. */
export function useEnrichedActivityStream({
  pollingInterval = 15_000,
  enabled = true,
  limit = 20,
  ...others
}: EnrichedActivityOptions = {}) {
  const isAppActive = useIsAppActive();
  const filters: EnrichedActivityFilters = { ...others, limit };
  const query = useInfiniteQuery({
    queryKey: ['insights', 'enriched-activities', filters],
    queryFn: ({ pageParam, signal }) => fetchEnrichedPage(filters, pageParam, signal),
    initialPageParam: 0,
    getNextPageParam: nextEnrichedOffset,
    enabled,
    staleTime: MINUTE_MS,
    refetchInterval: isAppActive && Math.max(pollingInterval, MINUTE_MS),
  });
  return {
    ...query,
    activities: query.data?.pages.flatMap((page) => page.activities) ?? [],
    hasMore: query.hasNextPage,
  };
}
