import { Image, type ImageSource } from 'expo-image';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { withAlpha } from '@/ui/theme/withAlpha';
import type { CompetitionItem } from '../competitions';
import { getSportGlyph } from './sportGlyph';

interface LeagueAssetProps {
  item: Pick<CompetitionItem, 'sportId' | 'color' | 'imageUrl'>;
  /** Diameter in points. */
  size?: number;
  /** Wins over the item's own picture. */
  imageSource?: ImageSource | number;
}

/** A league's round mark in its own colour; its sport's icon stands in for a missing logo. */
export function LeagueAsset({ item, size = 40, imageSource }: LeagueAssetProps) {
  const { colors } = useUnistyles().theme;
  const { sportId, color, imageUrl } = item;
  const picture = imageSource ?? (imageUrl || undefined);
  const circle = { width: size, height: size, borderRadius: size / 2 };
  const tint = color && {
    backgroundColor: withAlpha(color, 0x18 / 255),
    borderColor: withAlpha(color, 0x28 / 255),
  };
  return (
    <View aria-hidden style={[styles.circle, circle, tint]}>
      {picture === undefined ? (
        <NativeIcon
          family="MaterialCommunityIcons"
          name={getSportGlyph(sportId)}
          size={Math.max(18, size * 0.48)}
          color={color || colors.primary}
        />
      ) : (
        <Image
          source={picture}
          contentFit="contain"
          cachePolicy="memory-disk"
          style={{ width: 0.7 * size, height: 0.7 * size }}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  circle: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: 'transparent',
  },
});
