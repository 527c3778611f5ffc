import { infiniteQueryOptions, useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { socialDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { readableData } from './readableData';
import { SocialFeedAnswer, type SocialFeedQuery } from './records/feedRecords';
import { getSocialAccessToken, socialApi, useSocialToken } from './socialClient';
import { socialQueryKeys } from './socialQueryKeys';

type Cursor = string | null;

/** Posts, newest first and page by page. The first page is there at once after a restart. */
export function useSocialFeed({
  scope,
  profileId,
  size,
  limit = 20,
  enabled = true,
}: SocialFeedQuery & { enabled?: boolean }) {
  const { sdkReady, viewerKey } = useSocialToken();
  const queryClient = useQueryClient();
  const queryKey = socialQueryKeys.feed(scope, profileId, viewerKey, size);
  const options = infiniteQueryOptions({
    queryKey,
    queryFn({ pageParam: cursor, signal }) {
      const fetchPage = async () =>
        socialApi.getFeed(await getSocialAccessToken(), { scope, profileId, cursor, limit, size }, signal);
      return cursor === null ? socialDiscoveryCache.fetch(queryKey, fetchPage) : fetchPage();
    },
    initialPageParam: null as Cursor,
    getNextPageParam: ({ nextCursor }) => nextCursor,
    ...socialDiscoveryCache.firstPage(queryKey, null as Cursor, SocialFeedAnswer),
    staleTime: 30_000,
  });
  const query = useInfiniteQuery({ ...options, enabled: enabled && sdkReady });
  const pages = readableData(query)?.pages ?? [];
  return {
    ...query,
    /**
     * Asks for the newest posts. The pages after them go once those have come, and come again as somebody scrolls. A
     * failure shows in the state of the query.
     */
    async refresh() {
      // What is on its way, such as a later page, would pass for the fresh answer.
      void queryClient.cancelQueries({ queryKey, exact: true });
      await queryClient.infiniteQuery({ ...options, pages: 1, staleTime: 0 }).catch(() => undefined);
    },
    posts: pages.flatMap(({ posts }) => posts),
    suggestedProfiles: pages[0]?.suggestedProfiles ?? [],
  };
}
