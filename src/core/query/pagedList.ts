import type { UseInfiniteQueryResult } from '@tanstack/react-query';

/** How a list that is read page by page stands, and how it goes on. Its rows are the caller's. */
export const readPagedList = (query: UseInfiniteQueryResult) => ({
  /** False while there is nowhere to ask. */
  isEnabled: query.isEnabled,
  isLoading: query.isLoading,
  isSuccess: query.isSuccess,
  isFetching: query.isFetching,
  isError: query.isError,
  isFetchingMore: query.isFetchingNextPage,
  /** The rows that are there are good all the same. */
  hasMoreFailed: query.isFetchNextPageError,
  hasMore: query.hasNextPage,
  /** Joins a load that is under way: a list asks again and again while it nears its end. */
  fetchMore: () => query.fetchNextPage({ cancelRefetch: false }),
});
