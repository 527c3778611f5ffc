import { useQuery } from '@tanstack/react-query';
import { retryOnce } from '@/core/query/queryClient';
import { useCancelWhenOff } from '@/core/query/useCancelWhenOff';
import { getSocialAccessToken, isSocialReader, socialApi, useSocialToken } from '@/core/social/socialClient';
import { socialQueryKeys } from '@/core/social/socialQueryKeys';

/** What moves the markets now. */
export function useSocialCatalysts({ enabled = true }: { enabled?: boolean } = {}) {
  const viewer = useSocialToken();
  const queryKey = socialQueryKeys.catalysts(viewer.viewerKey);
  const isOn = enabled && isSocialReader(viewer);
  useCancelWhenOff(queryKey, isOn);
  return useQuery({
    queryKey,
    queryFn: async ({ signal }) => socialApi.getCatalysts(await getSocialAccessToken(), signal),
    enabled: isOn,
    staleTime: 30_000,
    gcTime: 300_000,
    retry: retryOnce,
  });
}
