import { infiniteQueryOptions, useInfiniteQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import {
  buildPredictionEventFeedQueryConfig,
  FEED_PAGE_SIZE,
  getFeedCacheId,
  isExpiringToday,
  type PredictionFeedSource,
} from '@/core/markets/categories/feedSource';
import { filterEventsByPredictionTheme, type PredictionTheme } from '@/core/markets/categories/themes';
import type { EventsPage } from '@/core/predictions/discovery/DiscoveryClient';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { type UnifiedEvent, UnifiedEventRecord } from '@/core/predictions/unifiedRecords';
import { Flag, orNull, validItems } from '@/core/schemas';
import { marketFeedCacheFor } from '@/core/sdk/caches/readCaches';
import { serverNow } from '@/core/serverClock';
import { dedupePredictionEvents } from './dedupePredictionEvents';

const MINUTE_MS = 60_000;
/** Server pages that are searched for one page of a theme. */
const MOST_THEME_REQUESTS = 5;

/** A page as the device keeps it. */
const PredictionEventFeedPage = v.object({
  cursor: orNull(v.string()),
  events: validItems(UnifiedEventRecord),
  hasMore: Flag,
});
export type PredictionEventFeedPage = v.InferOutput<typeof PredictionEventFeedPage>;

type Cursor = string | null;

/**
 * One feed of events, page by page. Its first page is kept on the device, so that the feed shows at once on the
 * next start while it is being refreshed.
 */
export function getPredictionEventFeedInfiniteQueryOptions(
  source: PredictionFeedSource,
  pageSize = FEED_PAGE_SIZE,
  includeCombos = false,
) {
  const queryKey = [
    'prediction',
    'eventFeed',
    source,
    pageSize,
    { includeCombos },
    // Another day is another feed.
    ...(isExpiringToday(source) ? [new Date(serverNow()).toISOString().slice(0, 10)] : []),
  ] as const;
  const cache = marketFeedCacheFor(getFeedCacheId(source));
  const ask = (cursor: Cursor): Promise<EventsPage> => {
    const now = new Date(serverNow());
    const config = buildPredictionEventFeedQueryConfig(source, pageSize, now, cursor, includeCombos);
    return discoveryClient.listEvents(config.listParams);
  };
  const fetchPage = async (cursor: Cursor): Promise<PredictionEventFeedPage> =>
    source.type === 'theme'
      ? gatherThemePage(source.theme, pageSize, cursor, ask)
      : toPage(await ask(cursor));
  return infiniteQueryOptions({
    queryKey,
    queryFn: ({ pageParam }) =>
      pageParam === null ? cache.fetch(queryKey, () => fetchPage(null)) : fetchPage(pageParam),
    initialPageParam: null as Cursor,
    getNextPageParam: ({ hasMore, cursor }) => (hasMore && cursor ? cursor : undefined),
    staleTime: 2 * MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    ...cache.firstPage(queryKey, null as Cursor, PredictionEventFeedPage),
  });
}

const toPage = ({ data, cursor, hasMore }: EventsPage): PredictionEventFeedPage => ({
  cursor,
  events: dedupePredictionEvents(data),
  hasMore,
});

async function gatherThemePage(
  theme: PredictionTheme,
  pageSize: number,
  start: Cursor,
  ask: (cursor: Cursor) => Promise<EventsPage>,
): Promise<PredictionEventFeedPage> {
  const found: UnifiedEvent[] = [];
  let cursor = start;
  let hasMore = true;
  for (let asked = 0; found.length < pageSize && hasMore && asked < MOST_THEME_REQUESTS; asked += 1) {
    const answer = await ask(cursor);
    found.push(...filterEventsByPredictionTheme(answer.data, theme));
    cursor = answer.cursor;
    hasMore = answer.hasMore && Boolean(cursor);
  }
  return { cursor, events: dedupePredictionEvents(found), hasMore };
}

interface PredictionEventFeedOptions {
  source: PredictionFeedSource;
  pageSize?: number;
  enabled?: boolean;
}

export function usePredictionEventFeed({
  source,
  pageSize = FEED_PAGE_SIZE,
  enabled = true,
}: PredictionEventFeedOptions) {
  // The options name the present day: kept from an earlier drawing, they would show yesterday's feed.
  'use no memo';
  return useInfiniteQuery({ ...getPredictionEventFeedInfiniteQueryOptions(source, pageSize, true), enabled });
}
