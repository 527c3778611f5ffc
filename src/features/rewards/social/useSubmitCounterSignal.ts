import { useMutation, useQueryClient } from '@tanstack/react-query';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import type { CounterSignalSubmission } from '@/core/social/records/xpRecords';
import { isSocialAnswerLost, requireSocialToken, socialApi } from '@/core/social/socialClient';
import { socialXpQueryKeys } from './useSocialXpProgress';

/** Submits a source for review. Tried once: a second try would be another submission, or refused as one. */
export function useSubmitCounterSignal() {
  const queryClient = useQueryClient();
  return useMutation({
    // Noted at the start: when the answer comes, this hook may be running for somebody else.
    onMutate: () => getCurrentUserId(),
    mutationFn: async (submission: CounterSignalSubmission) =>
      socialApi.submitCounterSignal(await requireSocialToken(), submission),
    onSettled(_answer, error, _submission, userId) {
      // Without an answer it may have arrived all the same.
      if (!userId || (error && !isSocialAnswerLost(error))) return;
      void queryClient.invalidateQueries({ queryKey: socialXpQueryKeys.progress(userId), exact: true });
    },
  });
}
