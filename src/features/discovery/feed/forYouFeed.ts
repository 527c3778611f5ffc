import { infiniteQueryOptions, useInfiniteQuery } from '@tanstack/react-query';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { PredictionForYouRequest, PredictionForYouResponse } from '@/core/predictions/trading/feed';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { marketDiscoveryCache } from '@/core/sdk/caches/readCaches';
import type { PredictionPersonalizationProfile } from '../interests/personalizationModel';
import { readEvents } from '../readEvents';
import { FEED_PAGE_SIZE } from './feedSource';

const MINUTE_MS = 60_000;

/** How the backend ranked an event for one person, and the token by which its reports are known. */
export interface ForYouTracking {
  feedSessionId: string;
  rankingVersion: string;
  profileRevision: number;
  trackingToken: string;
  rank: number;
  reasonCodes: string[];
}

export interface RankedEvent extends UnifiedEvent {
  __forYouTracking?: ForYouTracking;
}

export interface PredictionForYouPage {
  cursor: string | null;
  events: RankedEvent[];
  hasMore: boolean;
  stale: boolean;
  /** "personalized" when the ranking is the person's own. */
  personalizationState: string;
  feedSessionId: string;
}

type PageParam = { cursor: string; feedSessionId: string } | null;

export function adaptPredictionForYouResponse(response: PredictionForYouResponse): PredictionForYouPage {
  const { feedSessionId, rankingVersion, profileRevision } = response;
  return {
    cursor: response.nextCursor,
    events: response.items.flatMap(({ event, trackingToken, rank, reasonCodes }) =>
      readEvents([event]).map((readable) => ({
        ...readable,
        __forYouTracking: {
          feedSessionId,
          rankingVersion,
          profileRevision,
          trackingToken,
          rank,
          reasonCodes: [...reasonCodes],
        },
      })),
    ),
    hasMore: response.hasMore,
    stale: response.stale,
    personalizationState: response.state,
    feedSessionId,
  };
}

/** A page from the device shows what was there, but neither goes on nor reports anything. */
const toStoredPage = (page: PredictionForYouPage): PredictionForYouPage => ({
  ...page,
  cursor: null,
  hasMore: false,
  stale: true,
  feedSessionId: '',
  events: page.events.map((event) => ({
    ...event,
    ...(event.__forYouTracking && {
      __forYouTracking: { ...event.__forYouTracking, feedSessionId: '', trackingToken: '' },
    }),
  })),
});

export interface ForYouFeedInput {
  /** Whose feed it is: an account's, or "guest". */
  scope: string;
  profile: PredictionPersonalizationProfile | undefined;
}

/** The backend knows an account's interests; a guest's are sent along. */
function explicitPreferencesOf({ scope, profile }: ForYouFeedInput) {
  if (scope !== 'guest' || !profile) return undefined;
  const { categorySlugs, subtopicSlugs, excludedTopicSlugs } = profile;
  return { categorySlugs, subtopicSlugs, excludedTopicSlugs };
}

export function getPredictionForYouInfiniteQueryOptions({
  scope,
  profile,
  pageSize = FEED_PAGE_SIZE,
  includeCombos = false,
}: ForYouFeedInput & { pageSize?: number; includeCombos?: boolean }) {
  const explicitPreferences = explicitPreferencesOf({ scope, profile });
  const interests = JSON.stringify(explicitPreferences ?? null);
  const queryKey = ['prediction', 'forYou', scope, interests, pageSize, { includeCombos }] as const;
  const fetchPage = async (next: PageParam): Promise<PredictionForYouPage> => {
    const request: PredictionForYouRequest = {
      limit: pageSize,
      ...(includeCombos && { includeCombos }),
      ...next,
      ...(explicitPreferences && { explicitPreferences }),
    };
    return adaptPredictionForYouResponse(await getPredictionsClient().getPredictionForYou(request));
  };
  return infiniteQueryOptions({
    queryKey,
    queryFn: ({ pageParam }) =>
      pageParam === null
        ? marketDiscoveryCache.fetch(queryKey, () => fetchPage(null), { toStored: toStoredPage })
        : fetchPage(pageParam),
    initialPageParam: null as PageParam,
    getNextPageParam: ({ hasMore, cursor, feedSessionId }): PageParam | undefined =>
      hasMore && cursor ? { cursor, feedSessionId } : undefined,
    staleTime: MINUTE_MS,
    gcTime: 10 * MINUTE_MS,
    retry: 1,
    refetchOnMount: 'always',
    ...marketDiscoveryCache.firstPage<PredictionForYouPage, PageParam>(queryKey, null),
  });
}

export function usePredictionForYouFeed({
  enabled = true,
  ...input
}: ForYouFeedInput & { pageSize?: number; enabled?: boolean }) {
  return useInfiniteQuery({
    ...getPredictionForYouInfiniteQueryOptions({ ...input, includeCombos: true }),
    enabled,
    // Other feeds start without reading what the device keeps for this one.
    ...(!enabled && { initialData: undefined }),
  });
}

const personalReasons: ReadonlySet<string> = new Set([
  'preferred_category',
  'preferred_subtopic',
  'based_on_activity',
]);

export const isPredictionForYouPersonalizedEvent = ({ __forYouTracking }: RankedEvent): boolean =>
  __forYouTracking?.reasonCodes.some((reason) => personalReasons.has(reason)) ?? false;

interface FeedPart {
  cursor: string | null;
  events: UnifiedEvent[];
  hasMore: boolean;
}

/**
 * What was ranked for this person, or else what is trending. Hand over all loaded pages as one: a later page with
 * nothing personal in it must not turn the whole feed around.
 */
export function resolvePredictionForYouPage({
  personalizedPage,
  trendingPage,
}: {
  personalizedPage: (FeedPart & { personalizationState: string }) | undefined;
  trendingPage: FeedPart | undefined;
}): (FeedPart & { isFallback: boolean }) | undefined {
  const personal =
    personalizedPage?.personalizationState === 'personalized'
      ? personalizedPage.events.filter(isPredictionForYouPersonalizedEvent)
      : [];
  if (personalizedPage && personal.length > 0) {
    const { cursor, hasMore } = personalizedPage;
    return { cursor, events: personal, hasMore, isFallback: false };
  }
  if (!trendingPage) return undefined;
  const { cursor, events, hasMore } = trendingPage;
  return { cursor, events, hasMore, isFallback: true };
}
