/*
 * Loads the combo-ready feed page by page and turns a failed response into an error that carries
 * its HTTP status. The first page goes through the device cache with a test that accepts only a
 * "ready" answer, while later pages come straight from the server. The outcome then steers the
 * hook: a 4xx is not retried, and a feed still in preparation is asked for again at a short
 * interval.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { buildAddress } from '@/core/predictions/transport/address';
import { useFreshReads } from '@/core/query/useFreshReads';
import { isRecord, readText } from '@/core/records';
import { SERVER_URL } from '@/core/sdk/environment';
import { sendToBackend } from '@/core/sdk/sendToBackend';
import { readSports } from './readSports';
import { SPORTS_LIST_POLL_MS, SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import {
  CACHED_READ_REFRESH_UNAVAILABLE,
  fetchSportsWithCache,
  firstPageFromCache,
  pollEvery,
} from './sportsSnapshots';
import { ComboReadyAnswer } from './sportsViews';

const PAGE_SIZE = 12;
/** How often the server is asked whether it has finished the feed. */
const WARMING_POLL_MS = 5000;

export class ComboReadySportsRequestError extends Error {
  override name = 'ComboReadySportsRequestError';
  readonly status: number;
  readonly code?: string;

  constructor(message: string, status: number, code?: string) {
    super(message);
    this.status = status;
    this.code = code;
  }
}

export async function fetchComboReadySportsPage(
  sport: string,
  cursor?: string | null,
  signal?: AbortSignal,
): Promise<ComboReadyAnswer> {
  // Both null and an empty cursor become undefined, so the first page is asked for without a
  // cursor value.
  const query = { sport, limit: PAGE_SIZE, cursor: cursor || undefined };
  const address = buildAddress(`${SERVER_URL}/sports/combo-ready`, query);
  return await sendToBackend(address, { signal }, readComboReadySports);
}

async function readComboReadySports(response: Response): Promise<ComboReadyAnswer> {
  if (response.ok) return readSports(ComboReadyAnswer, await response.json());
  // An error body need not be JSON. The catch keeps a parse failure from hiding the status, and
  // the message then falls back to, say, "Combo-ready Sports failed: 503".
  const body: unknown = await response.json().catch(() => undefined);
  const { error, code } = isRecord(body) ? body : {};
  const message = readText(error) ?? `Combo-ready Sports failed: ${response.status}`;
  throw new ComboReadySportsRequestError(message, response.status, readText(code));
}

const isRefused = (error: unknown) =>
  error instanceof ComboReadySportsRequestError && error.status >= 400 && error.status <= 499;

/**
 * The games and events of a sport, or of all, whose outcomes combos take. While the server still prepares the feed,
 * what the device kept stays on screen: the unfinished page counts as a failure, and is asked for again soon.
 */
export function useComboReadySports(sport: string, enabled = true) {
  // " NBA " and "nba" share one cache entry, and blank text becomes "all".
  const sportKey = sport.trim().toLowerCase() || 'all';
  const queryKey = SPORTS_QUERY_KEYS.comboReady(sportKey);
  const query = useInfiniteQuery({
    queryKey,
    queryFn({ pageParam, signal }) {
      const ask = () => fetchComboReadySportsPage(sportKey, pageParam, signal);
      return pageParam === null
        ? fetchSportsWithCache(queryKey, ask, ({ status }) => status === 'ready')
        : ask();
    },
    initialPageParam: null as string | null,
    // Both are needed: an empty cursor would be dropped from the request and bring the first page
    // again.
    getNextPageParam: ({ hasMore, cursor }) => (hasMore && cursor ? cursor : undefined),
    enabled,
    staleTime: 30_000,
    gcTime: 600_000,
    // The count starts at 0, so a failure outside 400 to 499 gets one retry, two attempts in all.
    retry: (retriesMade, error) => !isRefused(error) && retriesMade < 1,
    refetchInterval(query) {
      const { data, error } = query.state;
      const isWarming =
        data?.pages[0]?.status === 'warming' || error?.message === CACHED_READ_REFRESH_UNAVAILABLE;
      // The wait runs from the last answer or failure: one that came 2 seconds ago leaves 3000 ms.
      // False means no polling from here.
      return isWarming && pollEvery(WARMING_POLL_MS)(query);
    },
    ...firstPageFromCache(queryKey, ComboReadyAnswer),
  });
  useFreshReads([queryKey], enabled, SPORTS_LIST_POLL_MS);
  return query;
}
