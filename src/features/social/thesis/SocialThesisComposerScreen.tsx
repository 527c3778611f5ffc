import { useSocialToken } from '@/core/social/socialClient';
import { goBack } from '@/frame/goBack';
import { usePageId } from '@/frame/routeParams';
import { openSocialPost } from '@/frame/routes/socialRoutes';
import { useTranslation } from '@/ui/language';
import { ComposerState } from './ComposerState';
import { ThesisForm } from './ThesisForm';
import { getStateTexts } from './thesisTexts';
import { useThesisComposer } from './useThesisComposer';

/** Where people write why they made a trade, or what they think of a market. */
export function SocialThesisComposerScreen() {
  const composerId = usePageId();
  const { viewerKey } = useSocialToken();
  // Nothing that one person has typed may outlast them.
  return <Composer key={`${composerId} ${viewerKey}`} composerId={composerId} />;
}

function Composer({ composerId }: { composerId: string }) {
  const { t } = useTranslation();
  const composer = useThesisComposer(composerId);
  const { state, source, subject, published, earlierPostId } = composer;
  const close = () => goBack();
  const openingOf = (postId: string) => ({
    label: t('social.thesis.view', 'View post'),
    // The post takes the composer's place: there is nothing to come back to.
    onPress() {
      close();
      openSocialPost(postId);
    },
    testID: 'social.thesis.view',
  });

  if (published) {
    return (
      <ComposerState
        title={t('social.thesis.published', 'Your thesis is published')}
        body={
          published.isPrivate
            ? t('social.thesis.publishedPrivate', 'Only you can see it.')
            : t('social.thesis.publishedPublic', 'It’s in the feed and on your profile.')
        }
        onClose={close}
        action={openingOf(published.postId)}
        testID="social.thesis.published"
      />
    );
  }
  if (state === 'ready') {
    return subject ? <ThesisForm {...{ composer, subject }} onClose={close} /> : null;
  }
  const canRetry = state === 'error' || (state === 'unavailable' && source?.kind === 'executed_trade');
  return (
    <ComposerState
      {...getStateTexts(state, source)}
      onClose={close}
      onRetry={canRetry ? composer.retry : undefined}
      action={state === 'already_published' && earlierPostId ? openingOf(earlierPostId) : undefined}
      loading={state === 'loading' || state === 'pending'}
      testID={`social.thesis.${state}`}
    />
  );
}
