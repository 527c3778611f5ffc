import { Avatar } from '@/ui/display/Avatar';
import type { ChatColors } from '../chatColors';

interface ChatAvatarProps {
  name: string;
  url?: string;
  size: number;
  colors: ChatColors;
}

/** Somebody's picture in a chat, or the first letter of their name. */
export function ChatAvatar({ name, url, size, colors }: ChatAvatarProps) {
  const [initial = ''] = name;
  return (
    <Avatar
      source={url ? { uri: url } : null}
      initials={initial.toUpperCase()}
      size={size}
      backgroundColor={colors.surface2}
      textColor={colors.textDim}
    />
  );
}
