import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import type { CompetitionItem } from '../competitions';

/** What a competition is drawn with, wherever it stands in the catalog. */
export interface CompetitionCardProps {
  item: CompetitionItem;
  onPress: () => void;
  /** One of the leagues that the person follows. */
  isFavorite: boolean;
  onToggleFavorite?: () => void;
}

interface FavoriteButtonProps extends Omit<CompetitionCardProps, 'onPress'> {
  /** The smaller one stands on cards and rows. */
  small?: boolean;
}

/** Follows a competition. One without a league has nothing to follow, and no button. */
export function FavoriteButton({ item, isFavorite, onToggleFavorite, small = false }: FavoriteButtonProps) {
  const { colors } = useUnistyles().theme;
  if (!item.leagueId || !onToggleFavorite) return null;
  const smallColor = isFavorite ? colors.primary : colors.secondaryText;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={
        isFavorite ? `Remove ${item.title} from watchlist` : `Save ${item.title} to watchlist`
      }
      accessibilityState={{ selected: isFavorite }}
      hitSlop={small ? 8 : undefined}
      // The card under it must not answer as well.
      onPressIn={small ? (event) => event.stopPropagation() : undefined}
      onPress={() => {
        if (small) haptics.press();
        onToggleFavorite();
      }}
      testID={`sports.catalog.save.${item.leagueId}`}
      style={[styles.button, small && styles.small, isFavorite && styles.active]}
    >
      <NativeIcon
        name={isFavorite ? 'bookmark' : 'bookmark-outline'}
        size={small ? 14 : 20}
        color={small ? smallColor : colors.typography}
      />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  button: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  small: { width: 32, height: 32 },
  active: { backgroundColor: theme.semanticColors.surface.selected },
}));
