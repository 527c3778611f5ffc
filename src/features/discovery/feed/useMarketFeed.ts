import { type InfiniteData, type UseInfiniteQueryResult, useQueryClient } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { FEED_PAGE_SIZE, type PredictionFeedSource } from '@/core/markets/categories/feedSource';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useNextPages } from '@/ui/lists/useNextPages';
import {
  getPredictionEventFeedInfiniteQueryOptions,
  type PredictionEventFeedPage,
  usePredictionEventFeed,
} from './eventFeedQuery';
import { gatherFeedEvents } from './feedItems';
import {
  type ForYouFeedInput,
  getPredictionForYouInfiniteQueryOptions,
  type PredictionForYouPage,
  resolvePredictionForYouPage,
  usePredictionForYouFeed,
} from './forYouFeed';

export const TRENDING_SOURCE: PredictionFeedSource = { type: 'system', id: 'popular' };
const POLL_MS = 120_000;
/** A read takes all pages that are loaded. With more than these it comes less often. */
const PAGES_PER_POLL = 3;
const NOBODY: ForYouFeedInput = { scope: 'guest', profile: undefined };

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

/** Events of another venue, which the backend does not list with the others. */
export interface Hip4Addition {
  addTo(
    events: readonly UnifiedEvent[],
    feed: { personalized: boolean; hasMore: boolean },
  ): readonly UnifiedEvent[];
}

function gatherEvents(
  personal: Pages<PredictionForYouPage>,
  trending: Pages<PredictionEventFeedPage>,
  hip4?: Hip4Addition,
) {
  const shown = resolvePredictionForYouPage({
    personalizedPage: joinPersonalPages(personal),
    trendingPage: joinPages(trending),
  });
  if (!shown) return gatherFeedEvents([]);
  const { events, hasMore, isFallback } = shown;
  return gatherFeedEvents([
    { events: hip4?.addTo(events, { personalized: !isFallback, hasMore }) ?? events },
  ]);
}

interface MarketFeedInput {
  source: PredictionFeedSource;
  /** Given for the feed that is ranked for one person; what is trending stands in for it. */
  forYou?: ForYouFeedInput;
  hip4?: Hip4Addition;
  /** This feed is the one on screen. */
  isActive?: boolean;
  /** Nobody is reading further down: the feed is kept fresh. */
  isAtTop?: boolean;
}

/** The events of one feed with everything a list needs to load, refresh and go on. */
export function useMarketFeed({ source, forYou, hip4, isActive = false, isAtTop = true }: MarketFeedInput) {
  const isForYou = forYou !== undefined;
  const commonSource = isForYou ? TRENDING_SOURCE : source;
  const personal = usePredictionForYouFeed({ ...(forYou ?? NOBODY), enabled: isForYou });
  const personalData = isForYou ? personal.data : undefined;
  const isPersonal = hasPersonalEvents(personalData);
  const needsCommon = !isForYou || (!isPersonal && !personal.isPending);
  const common = usePredictionEventFeed({ source: commonSource, enabled: needsCommon });
  const commonData = needsCommon ? common.data : undefined;
  const pageCount = (commonData ?? personalData)?.pages.length ?? 1;
  useFreshReads(
    [
      ['prediction', 'eventFeed', commonSource],
      ['prediction', 'forYou', forYou?.scope ?? NOBODY.scope],
    ],
    isActive,
    isAtTop ? POLL_MS * Math.ceil(pageCount / PAGES_PER_POLL) : undefined,
  );
  // Rows are known by their events: a list that is the same stays the same.
  const events = useMemo(
    () => gatherEvents(personalData, commonData, hip4),
    [personalData, commonData, hip4],
  );

  // While nobody knows yet which of the two is shown, this is the personal one: the other has not been asked for.
  const paged: UseInfiniteQueryResult = needsCommon ? common : personal;
  const asked: UseInfiniteQueryResult[] = [...(isForYou ? [personal] : []), ...(needsCommon ? [common] : [])];
  const isEmpty = events.length === 0;
  const { refresh, isRefreshing } = useRefresh(isPersonal ? undefined : commonSource, forYou);
  return {
    events,
    isFallback: isForYou && !isPersonal,
    /** Which of the person's interests it was ranked by. */
    profileRevision: personalData?.pages[0]?.events[0]?.__forYouTracking?.profileRevision,
    /** Nothing matches the person's interests: a feed that can't be read does not say that. */
    hasNoMatches: personalData !== undefined && !isPersonal,
    isLoading: isEmpty && asked.some(({ isPending, isFetchingNextPage }) => isPending || isFetchingNextPage),
    // While all pages so far are empty, the one that failed may be the first with something to show.
    hasFailed: asked.some(
      ({ isError, isFetchNextPageError }) => isError && (isEmpty || !isFetchNextPageError),
    ),
    hasFailedToGoOn: paged.isFetchNextPageError && !isEmpty,
    isLoadingMore: paged.isFetchingNextPage,
    loadMore: useNextPages(paged, events.length, isActive),
    refresh,
    isRefreshing: isRefreshing && asked.some(({ isFetching }) => isFetching),
  };
}

/**
 * Asks for the first pages anew. The ones after them go once that has worked: whoever refreshes stands at the top.
 */
function useRefresh(source: PredictionFeedSource | undefined, forYou: ForYouFeedInput | undefined) {
  const queryClient = useQueryClient();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refresh = async () => {
    if (isRefreshing) return;
    setIsRefreshing(true);
    const common = source && getPredictionEventFeedInfiniteQueryOptions(source, FEED_PAGE_SIZE, true);
    const personal = forYou && getPredictionForYouInfiniteQueryOptions({ ...forYou, includeCombos: true });
    // What is on its way, such as a later page, would pass for the fresh answer.
    for (const { queryKey } of [common, personal].filter((options) => options !== undefined)) {
      void queryClient.cancelQueries({ queryKey, exact: true });
    }
    const anew = { pages: 1, staleTime: 0 };
    // A failure shows in the state of its query.
    await Promise.allSettled([
      common && queryClient.infiniteQuery({ ...common, ...anew }),
      personal && queryClient.infiniteQuery({ ...personal, ...anew }),
    ]);
    setIsRefreshing(false);
  };
  return { refresh: () => void refresh(), isRefreshing };
}
