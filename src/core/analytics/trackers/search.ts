/*
 * Reports a search from opening it to choosing a result. The two property builders reduce the
 * query to its trimmed length, and the trackers add the surface and pass the whole to `track`.
 */
import type { UnknownRecord } from '@/core/records';
import { ANALYTICS_EVENTS } from '../events';
import { track } from '../track';

export interface SearchSelection {
  resultId: string;
  resultType: string;
  resultPosition?: number;
}

/** What people search for is theirs: only the length of the query is recorded. */
export function getSearchResultProperties(query: string, resultCount: number): UnknownRecord {
  // Spaces at the ends do not count: "  fed rates " has length 9.
  return { query_length: query.trim().length, result_count: resultCount, is_empty: resultCount === 0 };
}

export function getSearchSelectionProperties(query: string, selection: SearchSelection): UnknownRecord {
  const { resultId, resultType, resultPosition } = selection;
  // The position is left out only when undefined, so a first place numbered 0 is still sent.
  return {
    query_length: query.trim().length,
    result_id: resultId,
    result_type: resultType,
    ...(resultPosition !== undefined && { result_position: resultPosition }),
  };
}

export function trackSearchOpened(surface: string, extra: UnknownRecord = {}): Promise<void> {
  return track(ANALYTICS_EVENTS.SEARCH_OPENED, { surface, ...extra });
}

export async function trackSearchResults(
  surface: string,
  query: string,
  resultCount: number,
  extra: UnknownRecord = {},
): Promise<void> {
  // `extra` comes last, so a key such as `surface` in it replaces the value built here.
  const properties = { surface, ...getSearchResultProperties(query, resultCount), ...extra };
  await track(ANALYTICS_EVENTS.SEARCH_PERFORMED, properties);
  // An empty search sends two events with the same properties, the general one first.
  if (resultCount === 0) await track(ANALYTICS_EVENTS.SEARCH_EMPTY_RESULT, properties);
}

export function trackSearchResultSelected(
  surface: string,
  query: string,
  selection: SearchSelection,
  extra: UnknownRecord = {},
): Promise<void> {
  const properties = { surface, ...getSearchSelectionProperties(query, selection), ...extra };
  return track(ANALYTICS_EVENTS.SEARCH_RESULT_SELECTED, properties);
}
