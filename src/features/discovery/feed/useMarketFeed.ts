import {
  type InfiniteData,
  type QueryKey,
  type UseInfiniteQueryResult,
  useQueryClient,
} from '@tanstack/react-query';
import { useEffect, useMemo, useRef, useState } from 'react';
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

export const TRENDING_SOURCE: PredictionFeedSource = { type: 'system', id: 'popular' };
const NOBODY: ForYouFeedInput = { scope: 'guest', profile: undefined };
/** Pages without anything to show that are turned one after the other. */
const MOST_EMPTY_PAGES = 5;

type Pages<Page> = InfiniteData<Page, unknown> | undefined;

/** All loaded pages as one. */
function joinPages<Page extends { events: unknown[] }>(data: Pages<Page>): Page | undefined {
  const last = data?.pages.at(-1);
  return last && { ...last, events: data?.pages.flatMap(({ events }) => events) };
}

function joinPersonalPages(data: Pages<PredictionForYouPage>): PredictionForYouPage | undefined {
  const joined = joinPages(data);
  // A later page says "personalized" as little as it holds anything personal.
  const isPersonal = data?.pages.some((page) => page.personalizationState === 'personalized');
  return joined && (isPersonal ? { ...joined, personalizationState: 'personalized' } : joined);
}

const hasPersonalEvents = (data: Pages<PredictionForYouPage>): boolean =>
  resolvePredictionForYouPage({ personalizedPage: joinPersonalPages(data), trendingPage: undefined }) !==
  undefined;

function gatherEvents(personal: Pages<PredictionForYouPage>, trending: Pages<PredictionEventFeedPage>) {
  const shown = resolvePredictionForYouPage({
    personalizedPage: joinPersonalPages(personal),
    trendingPage: joinPages(trending),
  });
  return gatherFeedEvents(shown ? [shown] : []);
}

export interface MarketFeedInput {
  source: PredictionFeedSource;
  /** Given for the feed that is ranked for one person; what is trending stands in for it. */
  forYou?: ForYouFeedInput;
}

/** The events of one feed with everything a list needs to load, refresh and go on. */
export function useMarketFeed({ source, forYou }: MarketFeedInput) {
  const isForYou = forYou !== undefined;
  const commonSource = isForYou ? TRENDING_SOURCE : source;
  const personal = usePredictionForYouFeed({ ...(forYou ?? NOBODY), enabled: isForYou });
  const personalData = isForYou ? personal.data : undefined;
  const isPersonal = useMemo(() => hasPersonalEvents(personalData), [personalData]);
  const needsCommon = !isForYou || (!isPersonal && !personal.isPending);
  const common = usePredictionEventFeed({ source: commonSource, enabled: needsCommon });
  const commonData = needsCommon ? common.data : undefined;
  // Rows are known by their events: a list that is the same stays the same.
  const events = useMemo(() => gatherEvents(personalData, commonData), [personalData, commonData]);

  const paged: UseInfiniteQueryResult = isPersonal ? personal : common;
  const asked = [...(isForYou ? [personal] : []), ...(needsCommon ? [common] : [])];
  const isEmpty = events.length === 0;
  const personalKey = forYou && personalKeyOf(forYou);
  return {
    events,
    isFallback: isForYou && !isPersonal,
    isLoading: isEmpty && asked.some(({ isPending }) => isPending),
    isOffline: isEmpty && asked.some(({ isPaused }) => isPaused),
    hasFailed: paged.isError && !paged.isFetchNextPageError,
    hasFailedToGoOn: paged.isFetchNextPageError,
    isLoadingMore: paged.isFetchingNextPage,
    loadMore: useNextPages(paged, events.length),
    ...useRefresh(isPersonal ? undefined : commonKeyOf(commonSource), personalKey),
  };
}

const personalKeyOf = (forYou: ForYouFeedInput): QueryKey =>
  getPredictionForYouInfiniteQueryOptions({ ...forYou, includeCombos: true }).queryKey;
const commonKeyOf = (source: PredictionFeedSource): QueryKey =>
  getPredictionEventFeedInfiniteQueryOptions(source, FEED_PAGE_SIZE, true).queryKey;

/**
 * Turns the next page when the list nears its end. A page can hold nothing that is shown; the list would then wait
 * for a scroll that cannot come, so that the one after it is turned at once.
 */
function useNextPages(query: UseInfiniteQueryResult, shownCount: number): () => void {
  const { hasNextPage, isFetching, isFetchNextPageError, fetchNextPage } = query;
  const asked = useRef<{ shownCount: number; emptyPages: number } | null>(null);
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
  return () => {
    if (!hasNextPage || isFetching) return;
    asked.current = { shownCount, emptyPages: 0 };
    void fetchNextPage();
  };
}

/** Asks for the first pages anew and forgets the ones after them: whoever refreshes stands at the top. */
function useRefresh(...keys: readonly (QueryKey | undefined)[]) {
  const queryClient = useQueryClient();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refetch = async () => {
    setIsRefreshing(true);
    const refetches = keys.flatMap((queryKey) => {
      if (!queryKey) return [];
      const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt;
      queryClient.setQueryData<InfiniteData<unknown>>(queryKey, keepFirstPage, { updatedAt });
      return [queryClient.refetchQueries({ queryKey, exact: true })];
    });
    // A failure shows in the state of its query.
    await Promise.all(refetches);
    setIsRefreshing(false);
  };
  const latest = useRef(refetch);
  useEffect(() => {
    latest.current = refetch;
  });
  // The rows of a list take this one, and are drawn again only for news of their own.
  const refresh = useMemo(() => () => void latest.current(), []);
  return { refresh, isRefreshing };
}

const keepFirstPage = (data: InfiniteData<unknown> | undefined) =>
  data && { pages: data.pages.slice(0, 1), pageParams: data.pageParams.slice(0, 1) };
