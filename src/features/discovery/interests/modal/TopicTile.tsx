import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { toPredictionDiscoveryCategory } from '@/core/markets/categories/exploreCategories';
import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { SelectionRow } from '@/ui/controls/SelectionRow';

interface TopicTileProps {
  category: MarketsExploreCategory;
  marketCountLabel?: string;
  disabled: boolean;
  selected: boolean;
  onPress: () => void;
}

/** One category to follow. */
export function TopicTile({ category, marketCountLabel, disabled, selected, onPress }: TopicTileProps) {
  const { colors } = useUnistyles().theme;
  const { icon } = toPredictionDiscoveryCategory(category);
  return (
    <SelectionRow
      selectionMode="multiple"
      title={category.label}
      subtitle={marketCountLabel}
      leftContent={<NativeIcon name={icon} size={24} color={colors.text} />}
      selected={selected}
      disabled={disabled}
      onPress={onPress}
      testID={`prediction-interests.topic.${category.slug}`}
      style={[styles.tile, selected && styles.selected]}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  tile: {
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.semanticColors.surface.group,
  },
  selected: { backgroundColor: theme.semanticColors.surface.selected },
}));
