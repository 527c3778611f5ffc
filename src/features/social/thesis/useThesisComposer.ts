import { useEffect, useRef, useState } from 'react';
import {
  trackSocialThesisComposerViewed,
  trackSocialThesisDismissed,
  trackSocialThesisPublished,
  trackSocialThesisPublishRequested,
} from '@/core/analytics';
import { messageOf } from '@/core/errorMessage';
import { noteOwner } from '@/core/session/owner';
import { isSocialAnswerLost, useSocialToken } from '@/core/social/socialClient';
import { toasts } from '@/core/toasts';
import {
  clearSocialThesisComposerSession,
  getSocialThesisComposerSession,
} from '@/frame/routes/thesisSessions';
import { randomUUID } from '@/platform/crypto';
import { t } from '@/ui/language';
import {
  buildPublishRequest,
  EMPTY_THESIS_DRAFT,
  getComposerState,
  getThesisType,
  readThesisSubject,
  type ThesisDraft,
  type ThesisSubject,
} from './thesisModel';
import { useOnRemoved } from './useOnRemoved';
import { useSendThesis } from './useSendThesis';
import { useExecutionThesisContext, useMarketThesisContext } from './useThesisContexts';

/** One composer, from the first question about the trade or market to the published post. */
export function useThesisComposer(composerId: string) {
  // Publishing ends the session, and writing may take longer than it lives: the screen keeps what it was opened for.
  const [{ source, publicationKey }] = useState(() => ({
    source: getSocialThesisComposerSession(composerId)?.source,
    publicationKey: randomUUID(),
  }));
  const sourceKind = source?.kind ?? 'unknown';
  const { viewerKey } = useSocialToken();
  const [kept, setKept] = useState<ThesisSubject>();
  const [draft, setDraft] = useState(EMPTY_THESIS_DRAFT);
  const [isPublishing, setPublishing] = useState(false);
  const [published, setPublished] = useState<{ postId: string; isPrivate: boolean }>();
  /** An earlier thesis that says something else. */
  const [otherPostId, setOtherPostId] = useState<string>();

  const enabled = kept === undefined;
  const ofTrade = useExecutionThesisContext(source?.kind === 'executed_trade' ? source : {}, { enabled });
  const ofMarket = useMarketThesisContext(source?.kind === 'market' ? source : {}, { enabled });
  const context = source?.kind === 'executed_trade' ? ofTrade : ofMarket;
  // Once there is a form it stays: a later answer must not take away what is being written.
  const subject = kept ?? readThesisSubject(context.data);
  if (subject && !kept) setKept(subject);
  const state = subject ? 'ready' : getComposerState(source !== undefined && viewerKey !== 'guest', context);
  const thesisType = subject ? getThesisType(subject, draft) : undefined;
  const request = subject && buildPublishRequest(subject, draft, publicationKey);
  const send = useSendThesis(async () => (await context.refetch()).data?.postId);

  const reported = useRef<string>(undefined);
  useEffect(() => {
    const view = state === 'already_published' ? 'ready' : state;
    if (reported.current === view) return;
    reported.current = view;
    void trackSocialThesisComposerViewed({ sourceKind, state: view });
  }, [state, sourceKind]);

  useOnRemoved(() => {
    if (!published && !isPublishing) {
      void trackSocialThesisDismissed({
        sourceKind,
        hadCommentary: draft.commentary.trim() !== '',
        selectedThesisType: thesisType ?? null,
      });
    }
    clearSocialThesisComposerSession(composerId);
  });

  async function publish(): Promise<void> {
    if (!request || !thesisType || isPublishing) return;
    const { visibility, commentary, positionRef } = request;
    void trackSocialThesisPublishRequested({
      sourceKind,
      thesisType,
      visibility,
      positionAttached: positionRef !== undefined,
      hasCommentary: commentary !== null,
    });
    const owner = noteOwner();
    setPublishing(true);
    setOtherPostId(undefined);
    try {
      const { postId, created, isAsRequested } = await owner.settle(send(request));
      if (isAsRequested) {
        setPublished({ postId, isPrivate: visibility === 'private' });
        void trackSocialThesisPublished({ sourceKind, visibility, created });
        clearSocialThesisComposerSession(composerId);
      } else setOtherPostId(postId);
    } catch (error) {
      if (owner.isCurrent()) tellFailure(error);
    }
    setPublishing(false);
  }

  return {
    source,
    state,
    subject,
    draft,
    change: (changes: Partial<ThesisDraft>) => setDraft((before) => ({ ...before, ...changes })),
    canPublish: request !== undefined,
    isPublishing,
    publish,
    published,
    otherPostId,
    /** The thesis that there was before this composer was opened. */
    earlierPostId: context.data?.postId ?? undefined,
    retry: () => void context.refetch(),
  };
}

export type ThesisComposer = ReturnType<typeof useThesisComposer>;

function tellFailure(error: unknown): void {
  if (isSocialAnswerLost(error)) {
    toasts.error(t('social.thesis.unconfirmed', 'We couldn’t confirm your thesis'), {
      description: t('social.thesis.unconfirmedLine', 'Try again. It won’t be published twice.'),
    });
  } else {
    toasts.error(t('social.thesis.refused', 'Your thesis wasn’t published'), {
      description: messageOf(error),
    });
  }
}
