import { useQuery } from '@tanstack/react-query';
import { retryOnce } from '@/core/query/queryClient';
import { requireSocialToken, socialApi, useSocialToken } from '@/core/social/socialClient';

export const socialXpQueryKeys = {
  all: ['social', 'xp'],
  progress: (userKey: string) => ['social', 'xp', 'progress', userKey] as const,
} as const;

/** What somebody has earned with contributions that others can use. Guests earn nothing, and nothing is asked. */
export function useSocialXpProgress({ enabled = true }: { enabled?: boolean } = {}) {
  const { hasToken, viewerKey } = useSocialToken();
  return useQuery({
    queryKey: socialXpQueryKeys.progress(viewerKey),
    queryFn: async ({ signal }) => socialApi.getSocialXpProgress(await requireSocialToken(), signal),
    enabled: enabled && hasToken && viewerKey !== 'guest',
    staleTime: 30_000,
    gcTime: 300_000,
    retry: retryOnce,
  });
}
