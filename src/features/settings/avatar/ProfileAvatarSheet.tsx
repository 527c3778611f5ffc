import { useAuth } from '@/core/auth/AuthProvider';
import { ChangeAvatarSheet, type ChangeAvatarSheetProps } from './ChangeAvatarSheet';

type ProfileAvatarSheetProps = Pick<ChangeAvatarSheetProps, 'onClose' | 'showHeader' | 'scrollRef'>;

/** Changes the picture of whoever is signed in. */
export function ProfileAvatarSheet(props: ProfileAvatarSheetProps) {
  const { user, updateUser } = useAuth();
  return (
    <ChangeAvatarSheet
      {...props}
      currentAvatar={user?.avatar}
      onSelectAvatar={(avatar) => updateUser({ avatar })}
    />
  );
}
