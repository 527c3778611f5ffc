/*
 * Loads the games of a sports page by cursor, under a key that holds the locale, UTC offset and
 * calendar day. Locale and day stay as they were when the list was first asked for, so midnight
 * does not swap the list under the reader; a new id or limit reads them anew. The first page goes
 * through the device cache, later ones do not. When the server no longer knows a cursor, an effect
 * reloads the list.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { useMinute } from '@/core/markets/useMinute';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { useFreshReads } from '@/core/query/useFreshReads';
import { isRecord, readText } from '@/core/records';
import { getPlainTag } from '@/platform/languageTag';
import { readSports } from './readSports';
import { SPORTS_LIST_POLL_MS, SPORTS_QUERY_KEYS } from './sportsQueryKeys';
import { fetchSportsWithCache, firstPageFromCache } from './sportsSnapshots';
import { SportsPagePayload } from './sportsViews';

const MINUTE_MS = 60_000;

/** The list has changed so much that the server no longer knows where its next page begins. */
const STALE_CURSOR = 'SPORTS_PAGE_STALE_CURSOR';

function getErrorCode(error: unknown): string | undefined {
  // The code may stand on the error itself or one level down, under `error`.
  if (!isRecord(error)) return undefined;
  return readText(error.code) ?? (isRecord(error.error) ? readText(error.error.code) : undefined);
}

/** Where and when the person is: the server groups games by their calendar. */
function readPlace(now: number, utcOffsetMinutes: number) {
  // Shifting the time by the offset makes the UTC date read as the local one: 23:30 UTC on March 4
  // with an offset of 120 becomes 01:30 on March 5, hence "2026-03-05".
  return {
    locale: getPlainTag(new Intl.DateTimeFormat().resolvedOptions().locale || 'en'),
    localDate: new Date(now + utcOffsetMinutes * MINUTE_MS).toISOString().slice(0, 10),
  };
}

/** The games of "sports", a sport or a league, page by page. */
export function useSportsPage(pageId: string, enabled = true, limit = 20) {
  const id = pageId.trim().toLowerCase();
  // The platform counts minutes from local time to UTC, so the sign is turned: UTC+2 gives 120.
  const [utcOffsetMinutes] = useState(() => -new Date().getTimezoneOffset());
  const now = useMinute();
  const [asked, setAsked] = useState(() => ({ id, limit, ...readPlace(now, utcOffsetMinutes) }));
  const isSameList = asked.id === id && asked.limit === limit;
  const { locale, localDate } = isSameList ? asked : readPlace(now, utcOffsetMinutes);
  // Setting state while rendering is allowed only behind this condition; otherwise it would never
  // settle. The current render already uses the new place, so its key matches that of the next.
  if (!isSameList) setAsked({ id, limit, locale, localDate });

  const isEnabled = enabled && id !== '';
  const view = { locale, utcOffsetMinutes, limit, includeCombos: true };
  const queryKey = [...SPORTS_QUERY_KEYS.page(id), { ...view, localDate }] as const;
  const query = useInfiniteQuery({
    queryKey,
    queryFn({ pageParam }) {
      const ask = async () => {
        const cursor = pageParam ?? undefined;
        const answer = await discoveryClient.getSportsPage(id, { ...view, view: 'games', cursor });
        return readSports(SportsPagePayload, answer);
      };
      return pageParam === null ? fetchSportsWithCache(queryKey, ask) : ask();
    },
    initialPageParam: null as string | null,
    // Null or undefined ends the list.
    getNextPageParam: ({ nextCursor }) => nextCursor,
    enabled: isEnabled,
    staleTime: 5 * MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    refetchOnReconnect: true,
    ...firstPageFromCache(queryKey, SportsPagePayload),
  });

  useFreshReads([queryKey], isEnabled, SPORTS_LIST_POLL_MS);

  const { error, isFetching, isFetchNextPageError, refetch } = query;
  const handled = useRef<unknown>(undefined);
  useEffect(() => {
    const isStale = isFetchNextPageError && getErrorCode(error) === STALE_CURSOR;
    if (!isEnabled || isFetching || !isStale || handled.current === error) return;
    // Each error object is handled once, or the effect could reload again for the same failure.
    // The refetch starts from the first page and so collects new cursors.
    handled.current = error;
    void refetch();
  }, [isEnabled, isFetching, isFetchNextPageError, error, refetch]);
  return query;
}
