import { noteOwner } from '@/core/session/owner';
import type {
  SocialThesisPublishRequest,
  SocialThesisPublishResult,
} from '@/core/social/records/thesisRecords';
import { getSocialAccessToken, isSocialAnswerLost, socialApi } from '@/core/social/socialClient';
import { isPostAsRequested } from './thesisModel';
import { usePublishSocialThesis } from './usePublishSocialThesis';

interface SentThesis extends SocialThesisPublishResult {
  /** False when an earlier thesis stands, which says something else. */
  isAsRequested: boolean;
}

/**
 * Publishes a thesis, and looks up what became of it where the answer leaves that open. `findPost` asks whether there is
 * a post by now.
 */
export function useSendThesis(findPost: () => Promise<string | null | undefined>) {
  const publication = usePublishSocialThesis();

  return async (request: SocialThesisPublishRequest): Promise<SentThesis> => {
    const owner = noteOwner();
    try {
      const result = await publication.mutateAsync(request);
      // The post of a trade has been brought in line with the request; one on a market is left as it was.
      const isSettled = result.created || request.source.kind === 'executed_trade';
      return { ...result, isAsRequested: isSettled || (await says(result.postId, request)) };
    } catch (error) {
      if (!isSocialAnswerLost(error) || !owner.isCurrent()) throw error;
      const postId = await findPost();
      if (!postId) throw error;
      const isAsRequested = await says(postId, request);
      return { postId, created: isAsRequested, isAsRequested };
    }
  };
}

async function says(postId: string, request: SocialThesisPublishRequest): Promise<boolean> {
  try {
    const { post } = await socialApi.getPost(await getSocialAccessToken(), postId);
    return isPostAsRequested(post, request);
  } catch {
    // Unseen, it can't be called published.
    return false;
  }
}
