import { infiniteQueryOptions, useInfiniteQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { FEED_PAGE_SIZE } from '@/core/markets/categories/feedSource';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { PredictionForYouRequest, PredictionForYouResponse } from '@/core/predictions/trading/feed';
import { type UnifiedEvent, UnifiedEventRecord } from '@/core/predictions/unifiedRecords';
import { retryOnce } from '@/core/query/queryClient';
import { AnyText, anyItems, Flag, maybe, orNull, validItems } from '@/core/schemas';
import { marketDiscoveryCache } from '@/core/sdk/caches/readCaches';
import type { PredictionPersonalizationProfile } from '../interests/personalizationModel';

const MINUTE_MS = 60_000;

/** How the backend ranked an event for one person, and the token by which its reports are known. */
const ForYouTracking = v.object({
  feedSessionId: AnyText,
  rankingVersion: AnyText,
  profileRevision: orNull(v.number()),
  trackingToken: AnyText,
  rank: v.fallback(v.number(), 0),
  reasonCodes: anyItems(v.string()),
});
export type ForYouTracking = v.InferOutput<typeof ForYouTracking>;

export interface RankedEvent extends UnifiedEvent {
  __forYouTracking?: ForYouTracking;
}

/** A page as the device keeps it. */
const PredictionForYouPage = v.object({
  cursor: orNull(v.string()),
  events: validItems(
    v.intersect([UnifiedEventRecord, v.object({ __forYouTracking: maybe(ForYouTracking) })]),
  ),
  hasMore: Flag,
  stale: Flag,
  /** "personalized" when the ranking is the person's own. */
  personalizationState: AnyText,
  feedSessionId: AnyText,
});
export type PredictionForYouPage = Omit<v.InferOutput<typeof PredictionForYouPage>, 'events'> & {
  events: RankedEvent[];
};

type PageParam = { cursor: string; feedSessionId: string } | null;

export function adaptPredictionForYouResponse(response: PredictionForYouResponse): PredictionForYouPage {
  const { feedSessionId, rankingVersion, profileRevision } = response;
  return {
    cursor: response.nextCursor,
    events: response.items.map(({ event, ...ranking }) => ({
      ...event,
      __forYouTracking: { feedSessionId, rankingVersion, profileRevision, ...ranking },
    })),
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
    retry: retryOnce,
    refetchOnMount: 'always',
    ...marketDiscoveryCache.firstPage(queryKey, null as PageParam, PredictionForYouPage),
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
