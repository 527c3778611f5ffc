import { useQuery } from '@tanstack/react-query';
import { socialDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { readableData } from './readableData';
import { SocialProfile } from './records/postRecords';
import { getSocialAccessToken, socialApi, useSocialToken } from './socialClient';
import { socialQueryKeys } from './socialQueryKeys';

/** Somebody's social profile. */
export function useSocialProfile(profileId: string | undefined) {
  const { sdkReady, viewerKey } = useSocialToken();
  const queryKey = socialQueryKeys.profile(profileId, viewerKey);
  const query = useQuery({
    queryKey,
    queryFn: ({ signal }) =>
      socialDiscoveryCache.fetch(queryKey, async () =>
        socialApi.getProfile(await getSocialAccessToken(), profileId ?? '', signal),
      ),
    ...socialDiscoveryCache.initialData(queryKey, SocialProfile),
    enabled: Boolean(profileId) && sdkReady,
    staleTime: 60_000,
  });
  return { ...query, data: readableData(query) };
}
