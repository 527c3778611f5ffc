import { useInfiniteQuery } from '@tanstack/react-query';
import type * as v from 'valibot';
import { useAuth } from '@/core/auth/AuthProvider';
import { readPagedList } from '@/core/query/pagedList';
import { comboQueryKeys } from './comboQueryKeys';
import { getComboActivity } from './comboReads';
import type { ComboPagination } from './comboRecords';

interface ComboActivityFeedOptions {
  /** Default: the person's own account. */
  address?: string;
  limit?: number;
  marketIds?: readonly string[];
  enabled?: boolean;
  staleTime?: number;
}

/** Where the next page begins: at a cursor, else at an offset. */
export function getNextComboActivityPage(
  { hasMore, nextCursor, offset = 0, limit }: v.InferOutput<typeof ComboPagination>,
  usualLimit: number,
): string | number | undefined {
  return hasMore ? nextCursor || offset + (limit ?? usualLimit) : undefined;
}

/** What an account did with combos, the latest first, page by page. */
export function useComboActivity(options: ComboActivityFeedOptions = {}) {
  const { limit = 50, enabled = true, staleTime = 120_000 } = options;
  const { user } = useAuth();
  const address = options.address || user?.polymarketProxyAddress;
  const named = options.marketIds?.filter(Boolean) ?? [];
  const marketIds = named.length > 0 ? named : undefined;
  const query = useInfiniteQuery({
    queryKey: comboQueryKeys.activity(address, { limit, ...(marketIds && { marketIds }) }),
    queryFn({ pageParam }) {
      if (!address) throw new Error('Address missing');
      const place = typeof pageParam === 'string' ? { cursor: pageParam } : { offset: pageParam };
      return getComboActivity({ address, marketIds, limit, ...place });
    },
    initialPageParam: 0 as string | number,
    getNextPageParam: ({ pagination }) => getNextComboActivityPage(pagination, limit),
    enabled: enabled && Boolean(address),
    staleTime,
  });
  return {
    ...readPagedList(query),
    activity: query.data?.pages.flatMap((page) => page.activity) ?? [],
    /** Something was read, maybe nothing but an empty list. */
    hasLoaded: query.data !== undefined,
    fetchActivity: query.refetch,
  };
}
