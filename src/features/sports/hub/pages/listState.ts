import { getListState, type Read } from '@/core/query/readState';
import type { SportsHubListItem } from '../hubList';

const LOADING = { type: 'loading_skeleton', count: 3 } as const;
const PAGE_ERROR = { type: 'page_error' } as const;

/** The rows; or while there are none, what becomes of the reads that may still bring some. */
export function fillHubList(
  rows: readonly SportsHubListItem[] | undefined,
  reads: readonly Read[],
): readonly SportsHubListItem[] {
  const isEmpty = !rows || rows.every(({ type }) => type === 'empty_state');
  const state = getListState(isEmpty ? 0 : rows.length, reads);
  if (state === 'failed') return [PAGE_ERROR];
  // A page that nobody has looked at has asked for nothing yet.
  return state === 'loading' || !rows ? [LOADING] : rows;
}

/** What is shown was read before, and could not be read again. */
export const hasRefreshFailed = (reads: readonly Read[]): boolean =>
  reads.some(({ data, isError }) => data !== undefined && isError);
