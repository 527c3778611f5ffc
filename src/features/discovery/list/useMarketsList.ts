import { useMemo, useState } from 'react';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useNextPages } from '@/ui/lists/useNextPages';
import { gatherFeedEvents } from '../feed/feedItems';
import {
  UNIFIED_EVENTS_INFINITE_QUERY_KEY,
  UNIFIED_SEARCH_QUERY_KEY,
  useUnifiedEventsInfinite,
  useUnifiedSearch,
} from './events/unifiedEvents';
import type { UnifiedEventsFilters } from './filters/filterParams';

export interface MarketsListInput {
  /** The list is the one on screen. */
  isActive: boolean;
  isSearching: boolean;
  /** As it was typed. */
  searchQuery: string;
  /** The same once the person stopped typing. */
  debouncedSearchQuery: string;
  /** Narrows what a search finds, where the backend can't. */
  searchFilter?: (event: UnifiedEvent) => boolean;
  filtersOverride?: Partial<UnifiedEventsFilters>;
}

/** As long as a feed. */
const FRESH_MS = 120_000;
/** Few of the results may pass a filter. */
const FILTERED_SEARCH = { limit: 100 };

/** The events of the markets list, or those that a search found in their place. */
export function useMarketsList(input: MarketsListInput) {
  const { isActive, isSearching, searchQuery, debouncedSearchQuery, searchFilter, filtersOverride } = input;
  const list = useUnifiedEventsInfinite({ enabled: !isSearching, staleTime: FRESH_MS, filtersOverride });
  const search = useUnifiedSearch(debouncedSearchQuery, {
    enabled: isSearching,
    ...(searchFilter && FILTERED_SEARCH),
  });
  useFreshReads([UNIFIED_EVENTS_INFINITE_QUERY_KEY, UNIFIED_SEARCH_QUERY_KEY], isActive);
  const found = isSearching ? search.data?.data : list.events;
  const filter = isSearching ? searchFilter : undefined;
  // Cells are known by their events: a list that is the same stays the same.
  const events = useMemo(
    () => gatherFeedEvents([{ events: (filter ? found?.filter(filter) : found) ?? [] }]),
    [found, filter],
  );
  const hasNextPage = list.hasNextPage && !isSearching;
  const loadMore = useNextPages({ ...list, hasNextPage }, events.length, isActive);

  const shown = isSearching ? search : list;
  const isEmpty = events.length === 0;
  const hasFailedToGoOn = !isSearching && list.isFetchNextPageError && !isEmpty;
  const [isRefreshing, setIsRefreshing] = useState(false);
  return {
    events,
    // The filters before may have left nothing, and so may the pages so far: that says nothing of what is to come.
    isEventsLoading:
      !isSearching && (list.isLoading || (isEmpty && (list.isPlaceholderData || list.isFetchingNextPage))),
    isSearchPending: isSearching && (search.isLoading || searchQuery.trim() !== debouncedSearchQuery.trim()),
    hasFailed: shown.isError && !hasFailedToGoOn,
    hasFailedToGoOn,
    isFetchingNextPage: !isSearching && list.isFetchingNextPage,
    loadMore,
    isRefreshing,
    async refresh() {
      setIsRefreshing(true);
      // A failure shows in the state of the query.
      await shown.refetch();
      setIsRefreshing(false);
    },
  };
}
