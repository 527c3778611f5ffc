import { useQuery } from '@tanstack/react-query';
import { getSocialAccessToken, isSocialReader, socialApi, useSocialToken } from '../socialClient';
import { socialQueryKeys } from '../socialQueryKeys';
import { useCancelWhenOff } from '../useCancelWhenOff';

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
    retry: 1,
  });
}
