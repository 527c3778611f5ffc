import { useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { newestFirst, useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { getReadState, holdFailure } from '@/core/query/readState';
import { DEFAULT_PREDICTION_SMART_SEARCH_SORT } from './answers/searchClient';
import { applyPredictionSmartLocalBadges, buildPredictionSmartSearchContext } from './answers/searchContext';
import { useInfinitePredictionSmartSearch } from './answers/searchQueries';
import { mergeResults } from './answers/searchRecords';
import { derivePredictionSmartSearchState } from './answers/searchState';
import { getPredictionSmartActiveFilterCount, type SearchChoice } from './filters/searchFilters';
import { isOffered } from './results/resultKinds';
import { getSearchBody } from './results/searchBody';
import { useRoundResults } from './rounds/useRoundResults';

/** The rows that answer a search, page by page, and how the search stands. */
export function useSearchResults({
  query,
  sort,
  scope,
  filters,
  enabled,
}: SearchChoice & { query: string; sort: string; enabled: boolean }) {
  const { user, isAuthenticated, isGuestMode } = useAuth();
  const saved = useBookmarksStore((state) => state.bookmarks);
  const bookmarks = newestFirst(Object.values(saved));
  const context = buildPredictionSmartSearchContext({
    isAuthenticated,
    isGuestMode,
    polymarketProxyAddress: user?.polymarketProxyAddress,
    bookmarks,
    currentScope: scope,
  });
  const search = useInfinitePredictionSmartSearch({ query, sort, scope, filters, context }, { enabled });
  const { isFetching, isError, hasNextPage, isFetchNextPageError, isFetchingNextPage, fetchNextPage } =
    search;
  const { state, response } = derivePredictionSmartSearchState({
    showResults: enabled,
    currentQuery: query,
    response: search.data,
    isFetching,
    isError,
  });

  // The app's own rounds know no other order and no facets.
  const isPlain =
    sort === DEFAULT_PREDICTION_SMART_SEARCH_SORT && getPredictionSmartActiveFilterCount(filters) === 0;
  const { rounds, read: roundsRead } = useRoundResults({ query, scope, enabled: enabled && isPlain });
  const offered = response?.data.filter(isOffered) ?? [];
  const rows = applyPredictionSmartLocalBadges(mergeResults(rounds, offered), bookmarks);

  // A page of nothing but hidden rows adds nothing to the list, whose end would then never be reached again.
  const isPageHidden = search.lastPage !== undefined && !search.lastPage.data.some(isOffered);
  const canGoOn = enabled && hasNextPage && !isFetching && !isError;
  const mustGoOn = canGoOn && isPageHidden;
  useEffect(() => {
    if (mustGoOn) void fetchNextPage();
  }, [mustGoOn, fetchNextPage]);

  const found = getSearchBody({ state, rowCount: rows.length, hasNextPage });
  // Nothing was found only when the rounds have been read, too.
  const roundsState = roundsRead ? getReadState([holdFailure(roundsRead)]) : 'complete';
  const missing = { loading: 'loading', failed: 'error', complete: 'empty' } as const;
  return {
    body: found === 'empty' ? missing[roundsState] : found,
    state,
    response,
    rows,
    /** These rows answer another choice of filters than the present one. */
    isOutdated: search.isPlaceholderData,
    isSearching: enabled && isFetching && !isFetchingNextPage,
    isLoadingMore: isFetchingNextPage,
    hasFailedToGoOn: isFetchNextPageError,
    hasMore: hasNextPage,
    loadMore() {
      if (canGoOn) void fetchNextPage();
    },
    retry(): void {
      void (isFetchNextPageError ? fetchNextPage() : search.refetch());
      if (roundsState === 'failed') void roundsRead?.refetch();
    },
  };
}
