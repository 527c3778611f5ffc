import type { SocialProfile } from '@/core/social/records/postRecords';
import { useTranslation } from '@/ui/language';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import { getProfileActions } from './profileActions';

/** The same as a menu: a browser's alert has no buttons to choose from. */
export function ProfileMenu({ profile }: { profile: SocialProfile }) {
  const { t } = useTranslation();
  const actions = getProfileActions(profile, t);
  return (
    <NativeMenu
      iconOnly
      variant="ghost"
      label={t('social.profile.actionsTitle', 'Profile options')}
      actions={actions.map(({ id, title, isDestructive }) => ({
        id,
        title,
        attributes: { destructive: isDestructive },
      }))}
      onSelect={(id) => actions.find((action) => action.id === id)?.run()}
      triggerTestID="social.profile.actions"
    />
  );
}
