import { type InfiniteData, keepPreviousData, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { isSupportedUnifiedPlatform } from '@/core/markets/platformRules';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { type UnifiedEvent, UnifiedEventRecord } from '@/core/predictions/unifiedRecords';
import { Flag, validItems } from '@/core/schemas';
import { marketDiscoveryCache } from '@/core/sdk/caches/readCaches';
import {
  buildUnifiedEventsListParams,
  resolveUnifiedEventsFilters,
  toPlatformList,
  type UnifiedEventsFilters,
} from '../filters/filterParams';
import { selectPlatform, useListFilters, usePredictionFiltersStore } from '../filters/filtersStore';

const MINUTE_MS = 60_000;
export const SHORTEST_SEARCH = 2;

export const UNIFIED_EVENTS_INFINITE_QUERY_KEY = ['unified-markets', 'events', 'infinite'] as const;
export const UNIFIED_SEARCH_QUERY_KEY = ['unified-markets', 'search'] as const;

/** A page as the device keeps it. */
const UnifiedEventsPage = v.object({
  /** Without the events of venues that the app does not know. */
  data: validItems(UnifiedEventRecord),
  /** How many the server sent, those included: the next page begins after them. */
  received: v.number(),
  hasMore: Flag,
});
type UnifiedEventsPage = v.InferOutput<typeof UnifiedEventsPage>;

const keepSupported = (events: readonly UnifiedEvent[]): UnifiedEvent[] =>
  events.filter(({ platform }) => isSupportedUnifiedPlatform(platform));

async function fetchPage(
  filters: UnifiedEventsFilters,
  pageSize: number,
  offset: number,
): Promise<UnifiedEventsPage> {
  const params = buildUnifiedEventsListParams(filters, pageSize, offset);
  const { data, received, hasMore } = await discoveryClient.listEvents({ includeCombos: true, ...params });
  return { data: keepSupported(data), received, hasMore };
}

/** An empty page leads nowhere, whatever it says of more. */
const getNextOffset = (last: UnifiedEventsPage, pages: readonly UnifiedEventsPage[]): number | undefined =>
  last.hasMore && last.received > 0 ? pages.reduce((sum, { received }) => sum + received, 0) : undefined;

const joinPages = ({ pages }: InfiniteData<UnifiedEventsPage, number>): UnifiedEvent[] =>
  pages.flatMap(({ data }) => data);

const NONE: readonly UnifiedEvent[] = [];

export interface UnifiedEventsOptions {
  pageSize?: number;
  enabled?: boolean;
  staleTime?: number;
  /** Laid over the filters that were chosen, for a list with a purpose of its own. */
  filtersOverride?: Partial<UnifiedEventsFilters>;
}

/**
 * The events that match the chosen filters, page by page. The first page is kept on the device; while other filters
 * load, the events of those before stay.
 */
export function useUnifiedEventsInfinite({
  pageSize = 20,
  enabled = true,
  staleTime = 30 * MINUTE_MS,
  filtersOverride,
}: UnifiedEventsOptions = {}) {
  const { platform, sortBy, category } = resolveUnifiedEventsFilters(useListFilters(), filtersOverride);
  const filters = { platform, sortBy, category };
  const queryKey = [
    ...UNIFIED_EVENTS_INFINITE_QUERY_KEY,
    filters,
    pageSize,
    { includeCombos: true },
  ] as const;
  const query = useInfiniteQuery({
    queryKey,
    queryFn({ pageParam }) {
      const fetchThis = () => fetchPage(filters, pageSize, pageParam);
      return pageParam === 0 ? marketDiscoveryCache.fetch(queryKey, fetchThis) : fetchThis();
    },
    initialPageParam: 0,
    getNextPageParam: getNextOffset,
    placeholderData: keepPreviousData,
    select: joinPages,
    staleTime,
    enabled,
    ...marketDiscoveryCache.firstPage(queryKey, 0, UnifiedEventsPage),
  });
  const events = query.data ?? NONE;
  return { ...query, events, totalLoaded: events.length };
}

export const useFlattenedUnifiedEvents = () => useUnifiedEventsInfinite();

/** Events whose texts match, on the chosen venue. */
export function useUnifiedSearch(query: string, { limit = 20, enabled = true } = {}) {
  const platform = usePredictionFiltersStore(selectPlatform);
  const text = query.trim();
  return useQuery({
    queryKey: [...UNIFIED_SEARCH_QUERY_KEY, text, { platform, limit, includeCombos: true }],
    async queryFn({ signal }) {
      const options = { platform: toPlatformList(platform), limit, includeCombos: true, signal };
      const answer = await discoveryClient.search(text, options);
      return { ...answer, data: keepSupported(answer.data) };
    },
    staleTime: MINUTE_MS,
    enabled: enabled && text.length >= SHORTEST_SEARCH,
  });
}
