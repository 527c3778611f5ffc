import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import type { GuildColor, GuildIcon } from '@/core/social/guilds/guildRecords';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { isDarkTheme } from '@/ui/theme/theme';

export const GUILD_SYMBOLS: Readonly<Record<GuildIcon, { name: string; sf: string }>> = {
  moon: { name: 'moon-outline', sf: 'moon' },
  bolt: { name: 'flash-outline', sf: 'bolt' },
  flame: { name: 'flame-outline', sf: 'flame' },
  compass: { name: 'compass-outline', sf: 'safari' },
  wolf: { name: 'paw-outline', sf: 'pawprint' },
  star: { name: 'star-outline', sf: 'star' },
};

/** Clan colours on a dark ground. */
export const GUILD_TINTS: Readonly<Record<GuildColor, string>> = {
  purple: '#B7A0ED',
  lime: '#B6E76F',
  blue: '#82B9DE',
  pink: '#E6A6C1',
  orange: '#E8BB7E',
};

const LIGHT_TINTS: Readonly<Record<GuildColor, string>> = {
  purple: '#7050B5',
  lime: '#557826',
  blue: '#356C98',
  pink: '#A54970',
  orange: '#97601E',
};

export function useGuildTint(color: GuildColor): string {
  const { theme } = useUnistyles();
  return (isDarkTheme(theme) ? GUILD_TINTS : LIGHT_TINTS)[color];
}

/** A clan's icon in its colour. It is decoration: the clan's name or label stands beside it. */
export function GuildEmblem({
  guild,
  size = 64,
}: {
  guild: { icon: GuildIcon; color: GuildColor };
  size?: number;
}) {
  const tint = useGuildTint(guild.color);
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={{
        width: size,
        height: size,
        flexShrink: 0,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: 0.28 * size,
        borderWidth: 1,
        borderColor: `${tint}32`,
        backgroundColor: `${tint}18`,
      }}
    >
      <NativeIcon {...GUILD_SYMBOLS[guild.icon]} size={0.51 * size} color={tint} />
    </View>
  );
}
