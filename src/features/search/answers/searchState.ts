import type { PredictionSmartSearchResponse } from './searchRecords';

export type SearchState =
  'landing' | 'error' | 'loading' | 'empty' | 'unavailable' | 'partial' | 'refreshing' | 'results';

interface PredictionSmartSearchState {
  state: SearchState;
  /** Always an answer to the current query. */
  response: PredictionSmartSearchResponse | undefined;
}

/** What the screen says about its search. An answer to another query than the current one counts as none. */
export function derivePredictionSmartSearchState({
  showResults,
  currentQuery,
  response,
  isFetching,
  isError,
}: {
  showResults: boolean;
  currentQuery: string;
  response: PredictionSmartSearchResponse | undefined;
  isFetching: boolean;
  isError: boolean;
}): PredictionSmartSearchState {
  if (!showResults) return { state: 'landing', response: undefined };
  const current = response?.query.trim() === currentQuery.trim() ? response : undefined;
  if (isError) return { state: 'error', response: current };
  if (!current) return { state: isFetching ? 'loading' : 'empty', response: undefined };
  return { state: stateOf(current, isFetching), response: current };
}

function stateOf({ meta, data }: PredictionSmartSearchResponse, isFetching: boolean): SearchState {
  if (meta?.state === 'unavailable') return 'unavailable';
  if (meta?.partial) return 'partial';
  if (isFetching) return 'refreshing';
  return data.length === 0 ? 'empty' : 'results';
}
