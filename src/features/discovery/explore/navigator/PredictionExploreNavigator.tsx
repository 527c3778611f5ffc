import { type ComponentRef, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { toPredictionDiscoveryCategory } from '@/core/markets/categories/exploreCategories';
import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { type Translate, useTranslation } from '@/ui/language';
import { Shimmer } from '@/ui/motion/Shimmer';
import { FilterPill } from '@/ui/sheets/FilterPill';
import type { PredictionExplorePin } from '../../interests/explorePinsStore';
import { getNavigationItems, type PredictionExploreNavigationItem } from './navigationItems';
import { ROUND_SLOP, railStyles as styles } from './railStyles';

export interface PredictionExploreNavigatorProps {
  categories: readonly MarketsExploreCategory[];
  isLoading: boolean;
  /** The first cards are still to come: only what fits the screen is drawn before them. */
  isBrief?: boolean;
  /** "trending" when none is chosen. */
  activeCategorySlug: string;
  pins: readonly PredictionExplorePin[];
  onCategoryChange: (slug: string) => void;
  /** A pinned subtopic was pressed. */
  onShortcutChange: (categorySlug: string, subtopicSlug: string) => void;
  onPinToggle: (categorySlug: string, subtopicSlug: string | null) => void;
  /** Given for the feed that follows the person's interests. */
  onTune?: () => void;
}

/** All topics, those that somebody has pinned first. A long press pins one, and lets it go again. */
export function PredictionExploreNavigator({
  categories,
  isLoading,
  isBrief = false,
  activeCategorySlug,
  pins,
  onCategoryChange,
  onShortcutChange,
  onPinToggle,
  onTune,
}: PredictionExploreNavigatorProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const rail = useRef<ComponentRef<typeof ScrollView>>(null);
  const items = getNavigationItems(categories, pins);
  const open = ({ categorySlug, subtopicSlug }: PredictionExploreNavigationItem) => {
    haptics.select();
    if (subtopicSlug === null) onCategoryChange(categorySlug);
    else onShortcutChange(categorySlug, subtopicSlug);
  };
  const togglePin = ({ categorySlug, subtopicSlug, pinned }: PredictionExploreNavigationItem) => {
    haptics.toggle();
    onPinToggle(categorySlug, subtopicSlug);
    // It goes to the front, which may be out of sight.
    if (!pinned) rail.current?.scrollTo({ x: 0, animated: true });
  };
  const iconOf = ({ categorySlug, pinned }: PredictionExploreNavigationItem) => {
    const category = categories.find(({ slug }) => slug === categorySlug);
    if (pinned || !category) return <NativeIcon name="pin" size={14} color={colors.primary} />;
    const { icon, color } = toPredictionDiscoveryCategory(category);
    return <NativeIcon name={icon} size={16} color={color} />;
  };
  return (
    <View style={styles.section}>
      <ScrollView
        ref={rail}
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.chips}
        style={[styles.rail, !onTune && styles.toEdge]}
        testID="prediction.explore.topics"
      >
        {isLoading && PLACEHOLDERS}
        {items.slice(0, isBrief ? FITTING : items.length).map((item) => (
          <FilterPill
            key={item.key}
            label={item.label}
            selected={item.subtopicSlug === null && item.categorySlug === activeCategorySlug}
            accessibilityLabel={describe(item, t)}
            leadingAccessory={iconOf(item)}
            onPress={() => open(item)}
            onLongPress={() => togglePin(item)}
            testID={`prediction.explore.topic.${item.key}`}
          />
        ))}
      </ScrollView>
      {onTune && (
        <GlassIconButton
          icon="options-outline"
          sf="slider.horizontal.3"
          iconColor={colors.typography}
          accessibilityLabel={t('prediction.explore.tune', 'Choose your interests')}
          hitSlop={ROUND_SLOP}
          onPress={onTune}
          testID="prediction.explore.tune"
        />
      )}
    </View>
  );
}

function describe({ label, eventCount, pinned }: PredictionExploreNavigationItem, t: Translate): string {
  const count =
    eventCount !== null &&
    t('prediction.explore.eventCount', {
      count: eventCount,
      defaultValue_one: '{{count}} market',
      defaultValue_other: '{{count}} markets',
    });
  return [label, count, pinned && t('prediction.explore.pinned', 'pinned')].filter(Boolean).join(', ');
}

const FITTING = 4;

/** As high as the chips, so that nothing moves when they come. */
const PLACEHOLDERS = [92, 84, 104, 88].map((width) => (
  <Shimmer key={width} width={width} height={40} borderRadius={20} />
));
