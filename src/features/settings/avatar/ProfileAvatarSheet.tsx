import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import { getInitials } from '@/ui/display/Avatar';
import { ChangeAvatarSheet, type ChangeAvatarSheetProps } from './ChangeAvatarSheet';

type ProfileAvatarSheetProps = Pick<ChangeAvatarSheetProps, 'onClose' | 'showHeader' | 'scrollRef'>;

/** Changes the picture of whoever is signed in. */
export function ProfileAvatarSheet(props: ProfileAvatarSheetProps) {
  const { user, updateUser } = useAuth();
  const { email } = useSession();
  return (
    <ChangeAvatarSheet
      {...props}
      currentAvatar={user?.avatar}
      initials={getInitials(user?.userName?.trim() || email || '')}
      onSelectAvatar={(avatar) => updateUser({ avatar })}
    />
  );
}
