import { getSocialProfileName } from '@/core/social/names';
import type { SocialAuthor } from '@/core/social/records/postRecords';
import { Avatar } from '@/ui/display/Avatar';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { GradientAvatar } from '@/ui/people/GradientAvatar';

interface ProfileAvatarProps {
  profile: SocialAuthor;
  /** For a bar or a row. */
  compact?: boolean;
}

export function ProfileAvatar({ profile, compact = false }: ProfileAvatarProps) {
  const size = responsiveSize(compact ? 30 : 62);
  const name = getSocialProfileName(profile);
  return profile.avatarUrl ? (
    <Avatar source={{ uri: profile.avatarUrl }} initials={name.slice(0, 1)} size={size} />
  ) : (
    <GradientAvatar token={profile.id} initials={name} size={size} />
  );
}
