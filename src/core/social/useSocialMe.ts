import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { repeatableMutation } from '@/core/query';
import type { SocialSettingsPatch } from './records/socialMeRecords';
import { getSocialAccessToken, socialApi, useSocialToken } from './socialClient';
import { socialQueryKeys } from './socialQueryKeys';

/** The signed-in person's own social account. */
export function useSocialMe({ enabled = true }: { enabled?: boolean } = {}) {
  const { sdkReady } = useSocialToken();
  return useQuery({
    queryKey: socialQueryKeys.me,
    queryFn: async ({ signal }) => socialApi.getMe(await getSocialAccessToken(), signal),
    enabled: enabled && sdkReady,
    staleTime: 60_000,
  });
}

/** Changes settings of that account. What comes back is shown only to the person who asked for it. */
export function useUpdateSocialSettings() {
  const queryClient = useQueryClient();
  const mutation = useMutation({
    ...repeatableMutation,
    mutationFn: async ({ patch }: { patch: SocialSettingsPatch; userId: string | null }) =>
      socialApi.updateSettings(await getSocialAccessToken(), patch),
    async onSuccess(me, { userId }) {
      const isTheirs = () => userId !== null && userId === getCurrentUserId();
      if (!isTheirs()) return;
      // A read that began before the change must not bring the old settings back.
      await queryClient.cancelQueries({ queryKey: socialQueryKeys.me, exact: true });
      if (isTheirs()) queryClient.setQueryData(socialQueryKeys.me, me);
    },
  });
  return {
    ...mutation,
    mutate: (patch: SocialSettingsPatch) => mutation.mutate({ patch, userId: getCurrentUserId() }),
    mutateAsync: (patch: SocialSettingsPatch) => mutation.mutateAsync({ patch, userId: getCurrentUserId() }),
  };
}
