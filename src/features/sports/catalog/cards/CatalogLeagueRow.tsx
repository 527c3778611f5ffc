import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { haptics } from '@/ui/haptics';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { type CompetitionCardProps, FavoriteButton } from './FavoriteButton';
import { LeagueAsset } from './LeagueAsset';

export function CatalogLeagueRow({ item, onPress, isFavorite, onToggleFavorite }: CompetitionCardProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <Surface style={styles.row}>
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityLabel={`Open ${item.title}`}
        onPress={() => {
          haptics.tap();
          onPress();
        }}
        testID={`sports.catalog.league.${item.id}`}
        style={styles.press}
      >
        <LeagueAsset item={item} size={42} />
        <View style={styles.texts}>
          <Text variant="body" fontWeight="semiBold" numberOfLines={1}>
            {item.title}
          </Text>
          <Text variant="caption" numberOfLines={1}>
            {item.subtitle}
          </Text>
        </View>
      </MotionPressable>
      <FavoriteButton {...{ item, isFavorite, onToggleFavorite }} small />
      <NativeIcon name="chevron-forward" size={sizes.iconSm} color={colors.secondaryText} />
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md, paddingRight: theme.spacing.lg },
  press: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
    paddingLeft: theme.spacing.lg,
  },
  texts: { flex: 1, minWidth: 0 },
}));
