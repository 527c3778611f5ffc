import { Avatar } from '@/ui/display/Avatar';
import { GradientAvatar } from '@/ui/people/GradientAvatar';

interface PersonAvatarProps {
  name: string;
  imageUrl?: string | null;
  size: number;
}

export const PersonAvatar = ({ name, imageUrl, size }: PersonAvatarProps) =>
  imageUrl ? (
    <Avatar source={{ uri: imageUrl }} initials={name.slice(0, 1)} size={size} />
  ) : (
    <GradientAvatar token={name} initials={name} size={size} />
  );
