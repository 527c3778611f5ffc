import type { SearchState } from '../answers/searchState';

/** What stands below the search field. "rows" may carry a notice besides. */
export type SearchBody = 'landing' | 'loading' | 'rows' | 'empty' | 'unavailable' | 'error';

/** `rowCount` counts what is left to show: an answer may have rows and still show none. */
export function getSearchBody({
  state,
  rowCount,
  hasNextPage,
}: {
  state: SearchState;
  rowCount: number;
  hasNextPage: boolean;
}): SearchBody {
  if (state === 'landing') return 'landing';
  if (rowCount > 0) return 'rows';
  if (state === 'error' || state === 'unavailable') return state;
  return state === 'loading' || state === 'refreshing' || hasNextPage ? 'loading' : 'empty';
}
