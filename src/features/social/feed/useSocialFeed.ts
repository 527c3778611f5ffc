import { type InfiniteData, useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { socialDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { readableData } from '../readableData';
import { getSocialAccessToken, socialApi, useSocialToken } from '../socialClient';
import { socialQueryKeys } from '../socialQueryKeys';
import type { SocialFeedPage, SocialFeedQuery } from './feedRecords';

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
  const query = useInfiniteQuery({
    queryKey,
    queryFn({ pageParam: cursor, signal }) {
      const fetchPage = async () =>
        socialApi.getFeed(await getSocialAccessToken(), { scope, profileId, cursor, limit, size }, signal);
      return cursor === null ? socialDiscoveryCache.fetch(queryKey, fetchPage) : fetchPage();
    },
    initialPageParam: null as Cursor,
    getNextPageParam: ({ nextCursor }) => nextCursor,
    ...socialDiscoveryCache.firstPage<SocialFeedPage, Cursor>(queryKey, null),
    enabled: enabled && sdkReady,
    staleTime: 30_000,
  });
  const pages = readableData(query)?.pages ?? [];
  return {
    ...query,
    /** Asks for the newest posts. The pages after them come again as somebody scrolls. */
    async refresh() {
      queryClient.setQueryData<InfiniteData<SocialFeedPage, Cursor>>(
        queryKey,
        (loaded) => loaded && { pages: loaded.pages.slice(0, 1), pageParams: loaded.pageParams.slice(0, 1) },
      );
      await query.refetch();
    },
    posts: pages.flatMap(({ posts }) => posts),
    suggestedProfiles: pages[0]?.suggestedProfiles ?? [],
  };
}
