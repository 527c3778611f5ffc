import { useMutation, useQueryClient } from '@tanstack/react-query';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { repeatableMutation } from '@/core/query';
import { noteOwner } from '@/core/session/owner';
import type { SocialReaction, SocialVisibility } from '@/core/social/records/postRecords';
import { refreshSocial } from '@/core/social/refreshSocial';
import {
  getSocialAccessToken,
  isSocialAnswerLost,
  type SocialPostAnswer,
  type SocialToken,
  socialApi,
} from '@/core/social/socialClient';
import { socialQueryKeys } from '@/core/social/socialQueryKeys';

/**
 * A change of one post. The post's page shows it at once, everything else asks anew. So does the post itself when only
 * the answer was lost: it may be public by now, or no longer.
 */
function usePostMutation<Change extends { postId: string }, Answer extends SocialPostAnswer | null>(
  send: (token: SocialToken, change: Change) => Promise<Answer>,
  options: object = {},
) {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: async (change: Change) => send(await getSocialAccessToken(), change),
    onMutate: () => noteOwner(),
    onSuccess(answer, { postId }, owner) {
      if (!owner.isCurrent()) return;
      const viewerKey = getCurrentUserId() ?? 'guest';
      if (answer) queryClient.setQueryData(socialQueryKeys.post(postId, viewerKey), answer);
    },
    onSettled(_answer, error, _change, owner) {
      if (!owner?.isCurrent() || (error && !isSocialAnswerLost(error))) return;
      refreshSocial(queryClient);
    },
    ...options,
  });
}

interface ReactionChange {
  postId: string;
  payload: { reaction: SocialReaction; op: 'add' | 'remove' };
}

export const useReactToSocialPost = () =>
  usePostMutation(
    (token, { postId, payload }: ReactionChange) => socialApi.reactToPost(token, postId, payload),
    repeatableMutation,
  );

/** Counts a share. Tried once: a second try could count it twice. */
export const useShareSocialPost = () =>
  usePostMutation(async (token, { postId }: { postId: string }) => {
    try {
      return await socialApi.recordPostShare(token, postId);
    } catch (error) {
      // The fresh post tells whether it was counted.
      if (isSocialAnswerLost(error)) return null;
      throw error;
    }
  });

export const useUpdateSocialPostVisibility = () =>
  usePostMutation(
    (token, { postId, visibility }: { postId: string; visibility: SocialVisibility }) =>
      socialApi.updatePostVisibility(token, postId, visibility),
    repeatableMutation,
  );

export const useUpdateSocialPostCommentary = () =>
  usePostMutation(
    (token, { postId, commentary }: { postId: string; commentary: string }) =>
      socialApi.updatePostCommentary(token, postId, commentary),
    repeatableMutation,
  );
