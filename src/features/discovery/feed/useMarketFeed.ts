import { type InfiniteData, type QueryKey, type UseInfiniteQueryResult, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import {
  getPredictionEventFeedInfiniteQueryOptions,
  type PredictionEventFeedPage,
  usePredictionEventFeed,
} from './eventFeedQuery';
import { gatherFeedEvents } from './feedItems';
import { FEED_PAGE_SIZE, type PredictionFeedSource } from './feedSource';
import {
  type ForYouFeedInput,
  getPredictionForYouInfiniteQueryOptions,
  type PredictionForYouPage,
  resolvePredictionForYouPage,
  usePredictionForYouFeed,
} from './forYouFeed';

const TRENDING: PredictionFeedSource = { type: 'system', id: 'popular' };
const NOBODY: ForYouFeedInput = { scope: 'guest', profile: undefined };
/** Pages without anything to show that are turned one after the other. */
const MOST_EMPTY_PAGES = 5;

const personalKeyOf = (forYou: ForYouFeedInput): QueryKey =>
  getPredictionForYouInfiniteQueryOptions({ ...forYou, includeCombos: true }).queryKey;
const eventFeedKeyOf = (source: PredictionFeedSource): QueryKey =>
  getPredictionEventFeedInfiniteQueryOptions(source, FEED_PAGE_SIZE, true).queryKey;

/** All loaded pages as one. */
function joinPages<Page extends { events: unknown[] }>(
  data: InfiniteData<Page, unknown> | undefined,
): Page | undefined {
  const last = data?.pages.at(-1);
  return last && { ...last, events: data?.pages.flatMap(({ events }) => events) };
}

/** A restored page is followed by a fresh one that says what the feed really is. */
const joinForYouPages = (data: InfiniteData<PredictionForYouPage, unknown> | undefined) => {
  const joined = joinPages(data);
  const isPersonal = data?.pages.some((page) => page.personalizationState === 'personalized');
  return joined && { ...joined, personalizationState: isPersonal ? 'personalized' : joined.personalizationState };
};

export interface MarketFeedInput {
  source?: PredictionFeedSource;
  /** Given for the feed that is ranked for one person. */
  forYou?: ForYouFeedInput;
}

/** The events of one feed with everything a list needs to load, refresh and go on. */
export function useMarketFeed({ source, forYou }: MarketFeedInput) {
  const feedSource = forYou ? TRENDING : (source ?? TRENDING);
  const personal = usePredictionForYouFeed({ ...(forYou ?? NOBODY), enabled: forYou !== undefined });
  const personalizedPage = forYou && joinForYouPages(personal.data);
  const isPersonal =
    forYou !== undefined &&
    resolvePredictionForYouPage({ personalizedPage, trendingPage: undefined }) !== undefined;
  const needsTrending = forYou !== undefined && !isPersonal && !personal.isPending;
  const common = usePredictionEventFeed({
    source: feedSource,
    enabled: forYou === undefined || needsTrending,
  });
  const trendingPage = forYou && !needsTrending ? undefined : joinPages<PredictionEventFeedPage>(common.data);
  const shown = forYou ? resolvePredictionForYouPage({ personalizedPage, trendingPage }) : trendingPage;
  const isFallback = forYou !== undefined && !isPersonal;

  const queries = forYou ? (isPersonal ? [personal] : [personal, common]) : [common];
  const paged: UseInfiniteQueryResult = isPersonal ? personal : common;
  const events = gatherFeedEvents(shown ? [shown] : []);
  const isWaiting = queries.some(({ isPending, isEnabled }) => isPending && isEnabled);
  const { loadMore, isLoadingMore } = useEndlessPages(paged, events.length);
  const { refresh, isRefreshing } = useRefresh([
    ...(forYou ? [{ queryKey: personalKeyOf(forYou), refetch: personal.refetch }] : []),
    ...(isPersonal ? [] : [{ queryKey: eventFeedKeyOf(feedSource), refetch: common.refetch }]),
  ]);
  return {
    events,
    hasMore: shown?.hasMore ?? false,
    isFallback,
    isLoading: events.length === 0 && isWaiting,
    isOffline: events.length === 0 && queries.some(({ isPaused }) => isPaused),
    hasFailed: paged.isError && !paged.isFetchNextPageError,
    hasFailedToGoOn: paged.isFetchNextPageError,
    loadMore,
    isLoadingMore,
    refresh,
    isRefreshing,
  };
}

/**
 * Turns the next page when the list nears its end. A page can hold nothing that is shown; the list would then wait
 * for a scroll that cannot come, so that the one after it is turned at once.
 */
function useEndlessPages(query: UseInfiniteQueryResult, shownCount: number) {
  const { hasNextPage, isFetchingNextPage, isFetching, isFetchNextPageError, fetchNextPage } = query;
  const asked = useRef<{ shownCount: number; emptyPages: number } | null>(null);
  const loadMore = () => {
    if (!hasNextPage || isFetching) return;
    asked.current = { shownCount, emptyPages: 0 };
    void fetchNextPage();
  };
  useEffect(() => {
    const request = asked.current;
    if (!request || isFetching) return;
    const isFruitless = shownCount === request.shownCount && !isFetchNextPageError;
    if (!isFruitless || !hasNextPage || request.emptyPages >= MOST_EMPTY_PAGES) {
      asked.current = null;
      return;
    }
    request.emptyPages += 1;
    void fetchNextPage();
  }, [isFetching, shownCount, hasNextPage, isFetchNextPageError, fetchNextPage]);
  return { loadMore, isLoadingMore: isFetchingNextPage };
}

/** Asks for the first page anew and forgets the ones after it: whoever refreshes stands at the top. */
function useRefresh(feeds: readonly { queryKey: QueryKey; refetch: () => Promise<unknown> }[]) {
  const queryClient = useQueryClient();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refresh = async () => {
    setIsRefreshing(true);
    for (const { queryKey } of feeds) {
      const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt;
      queryClient.setQueryData<InfiniteData<unknown>>(queryKey, keepFirstPage, { updatedAt });
    }
    // A failure shows in the state of its query.
    await Promise.all(feeds.map(({ refetch }) => refetch()));
    setIsRefreshing(false);
  };
  return { refresh, isRefreshing };
}

const keepFirstPage = (data: InfiniteData<unknown> | undefined) =>
  data && { pages: data.pages.slice(0, 1), pageParams: data.pageParams.slice(0, 1) };
