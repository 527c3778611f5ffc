import { useQuery } from '@tanstack/react-query';
import { readableData } from '@/core/social/readableData';
import { getSocialAccessToken, socialApi, useSocialToken } from '@/core/social/socialClient';
import { socialQueryKeys } from '@/core/social/socialQueryKeys';

/** One post. Its data goes when the post is deleted or made private. */
export function useSocialPost(postId: string | undefined) {
  const { sdkReady, viewerKey } = useSocialToken();
  const query = useQuery({
    queryKey: socialQueryKeys.post(postId, viewerKey),
    queryFn: async ({ signal }) => socialApi.getPost(await getSocialAccessToken(), postId ?? '', signal),
    enabled: Boolean(postId) && sdkReady,
    staleTime: 30_000,
  });
  return { ...query, data: readableData(query) };
}
