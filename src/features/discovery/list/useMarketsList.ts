import { useMemo, useState } from 'react';
import { gatherFeedEvents } from '../feed/feedItems';
import { useUnifiedEventsInfinite, useUnifiedSearch } from './events/unifiedEvents';
import { useNextPages } from './events/useNextPages';
import type { UnifiedEventsFilters } from './filters/filterParams';

export interface MarketsListInput {
  isSearching: boolean;
  /** As it was typed. */
  searchQuery: string;
  /** The same once the person stopped typing. */
  debouncedSearchQuery: string;
  filtersOverride?: Partial<UnifiedEventsFilters>;
}

/** The events of the markets list, or those that a search found in their place. */
export function useMarketsList(input: MarketsListInput) {
  const { isSearching, searchQuery, debouncedSearchQuery, filtersOverride } = input;
  const list = useUnifiedEventsInfinite({ enabled: !isSearching, filtersOverride });
  const search = useUnifiedSearch(debouncedSearchQuery, { enabled: isSearching });
  const found = isSearching ? search.data?.data : list.events;
  // Cells are known by their events: a list that is the same stays the same.
  const events = useMemo(() => gatherFeedEvents([{ events: found ?? [] }]), [found]);
  const hasNextPage = list.hasNextPage && !isSearching;
  const loadMore = useNextPages({ ...list, hasNextPage }, events.length);

  const shown = isSearching ? search : list;
  const hasFailedToGoOn = !isSearching && list.isFetchNextPageError;
  const [isRefreshing, setIsRefreshing] = useState(false);
  return {
    events,
    isEventsLoading: !isSearching && list.isLoading,
    isSearchPending: isSearching && (search.isLoading || searchQuery.trim() !== debouncedSearchQuery.trim()),
    isOffline: shown.isPaused,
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
