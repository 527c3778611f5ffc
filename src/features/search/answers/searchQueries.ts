import { type InfiniteData, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import {
  fetchPredictionSmartSearch,
  normalizePredictionSmartSearchRequest,
  type PredictionSmartSearchRequest,
  predictionSmartSearchKeys,
} from './searchClient';
import {
  mergeResults,
  type PredictionSmartSearchResponse,
  type PredictionSmartSearchResult,
} from './searchRecords';

const READ = {
  staleTime: 30_000,
  gcTime: 300_000,
  retry: false,
  // The screen shows what went wrong.
  meta: { suppressGlobalError: true },
} as const;

/** One page of answers. */
export function usePredictionSmartSearch(request: PredictionSmartSearchRequest, { enabled = true } = {}) {
  const page = normalizePredictionSmartSearchRequest({ ...request, includeCombos: true });
  return useQuery({
    ...READ,
    queryKey: predictionSmartSearchKeys.search(page),
    queryFn: ({ signal }) => fetchPredictionSmartSearch(page, signal),
    enabled,
  });
}

/** All pages that have been asked for, as one answer. */
export function useInfinitePredictionSmartSearch(
  request: PredictionSmartSearchRequest,
  { enabled = true } = {},
) {
  const first = normalizePredictionSmartSearchRequest({ ...request, includeCombos: true, offset: 0 });
  const query = useInfiniteQuery({
    ...READ,
    queryKey: predictionSmartSearchKeys.infinite(first),
    queryFn: ({ pageParam: offset, signal }) => fetchPredictionSmartSearch({ ...first, offset }, signal),
    initialPageParam: 0,
    getNextPageParam: getNextSearchOffset,
    // While the same words are searched in another way, what was found before stays in sight.
    placeholderData: (before) => (before?.pages[0]?.query.trim() === first.query.trim() ? before : undefined),
    enabled,
  });
  return { ...query, data: query.data && mergeSearchPages(query.data), lastPage: query.data?.pages.at(-1) };
}

export function getNextSearchOffset({
  data,
  pagination: { offset, limit, hasMore },
}: Pick<PredictionSmartSearchResponse, 'data' | 'pagination'>): number | undefined {
  // An empty page leads nowhere, whatever it says of more.
  return hasMore && limit > 0 && data.length > 0 ? offset + limit : undefined;
}

export function mergeSearchPages({
  pages,
}: Pick<InfiniteData<PredictionSmartSearchResponse>, 'pages'>): PredictionSmartSearchResponse | undefined {
  const [first, last] = [pages[0], pages.at(-1)];
  if (!first || !last) return undefined;
  const { total, offset } = first.pagination;
  const partial = pages.some(({ meta }) => meta?.partial);
  return {
    ...first,
    data: mergeResults<PredictionSmartSearchResult>(...pages.map(({ data }) => data)),
    pagination: { ...last.pagination, total, offset },
    meta: last.meta ? { partial, state: partial ? 'partial' : last.meta.state } : first.meta,
  };
}
