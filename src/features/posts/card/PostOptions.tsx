import { noteOwner } from '@/core/session/owner';
import type { SocialPost } from '@/core/social/records/postRecords';
import { toasts } from '@/core/toasts';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { confirmAction, confirmRemoval } from '@/platform/alerts';
import { useTranslation } from '@/ui/language';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import { useUpdateSocialPostVisibility } from '../usePostMutations';
import { getNote } from './postTexts';

/** What authors can change on their own post: its note, and who sees it. */
export function PostOptions({ post }: { post: SocialPost }) {
  const { t } = useTranslation();
  const changeVisibility = useUpdateSocialPostVisibility();
  const isPublic = post.visibility === 'public';

  async function askForVisibility(): Promise<void> {
    const owner = noteOwner();
    const cancel = t('social.common.cancel', 'Cancel');
    const isSure = isPublic
      ? await confirmRemoval({
          title: t('social.feed.visibility.makePrivateTitle', 'Make this post private?'),
          message: t(
            'social.feed.visibility.makePrivateMessage',
            'Only you will see it. Its link stops working for everybody else.',
          ),
          confirm: t('social.feed.visibility.makePrivateAction', 'Make private'),
          cancel,
        })
      : await confirmAction({
          title: t('social.feed.visibility.makePublicTitle', 'Make this post public?'),
          message: t(
            'social.feed.visibility.makePublicMessage',
            'Everybody will see it and can tail the trade.',
          ),
          confirm: t('social.feed.visibility.makePublicAction', 'Make public'),
          cancel,
        });
    if (!isSure || !owner.isCurrent()) return;
    changeVisibility.mutate(
      { postId: post.id, visibility: isPublic ? 'private' : 'public' },
      {
        onError: () =>
          toasts.error(
            t('social.post.visibilityFailed', 'We couldn’t confirm the change. Check who sees the post.'),
          ),
      },
    );
  }

  const editNote = () =>
    presentSheet(SHEET_IDS.POST_NOTE, {
      post,
      title: getNote(post)
        ? t('social.post.editNote', 'Edit note')
        : t('social.post.addContext', 'Add context'),
    });

  return (
    <NativeMenu
      iconOnly
      variant="ghost"
      label={t('social.post.options', 'Post options')}
      actions={[
        {
          id: 'note',
          title: getNote(post)
            ? t('social.post.editNote', 'Edit note')
            : t('social.post.addNote', 'Add note'),
        },
        {
          id: 'visibility',
          title: isPublic
            ? t('social.post.makePrivate', 'Make post private')
            : t('social.post.makePublic', 'Make post public'),
          attributes: { disabled: changeVisibility.isPending },
        },
      ]}
      onSelect={(id) => void (id === 'note' ? editNote() : askForVisibility())}
      triggerTestID="social.feed.post.options"
    />
  );
}
