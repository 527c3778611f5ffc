import { type ComponentRef, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { FilterPill } from '@/ui/sheets/FilterPill';
import type { PredictionExplorePin } from '../../interests/explorePinsStore';
import { ROUND_SLOP, railStyles as styles } from './railStyles';

interface SubtopicsRailProps {
  category: MarketsExploreCategory;
  /** None for the whole category. */
  activeSubtopicSlug: string | null;
  pins: readonly PredictionExplorePin[];
  /** Back to the whole category. */
  onAllTopics: () => void;
  onSubtopicChange: (slug: string) => void;
  onPinToggle: (categorySlug: string, subtopicSlug: string | null) => void;
}

/** The subtopics of one category, and the pin that keeps what is shown at the front of the markets tab. */
export function SubtopicsRail({
  category,
  activeSubtopicSlug,
  pins,
  onAllTopics,
  onSubtopicChange,
  onPinToggle,
}: SubtopicsRailProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const rail = useRef<ComponentRef<typeof ScrollView>>(null);
  const active = category.subtopics.find(({ slug }) => slug === activeSubtopicSlug);
  const subtopicSlug = active?.slug ?? null;
  const isPinned = pins.some(
    (pin) => pin.categorySlug === category.slug && pin.subtopicSlug === subtopicSlug,
  );
  const named = { topic: active?.label ?? category.label };
  const choose = (change: () => void) => () => {
    haptics.select();
    change();
  };
  return (
    <View style={styles.section}>
      <ScrollView
        ref={rail}
        horizontal
        role="tablist"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.chips}
        style={styles.rail}
        testID="prediction.explore.subtopics"
      >
        <FilterPill
          label={t('prediction.filters.all', 'All')}
          selected={!active}
          accessibilityRole="tab"
          onPress={choose(onAllTopics)}
          testID="prediction.explore.subtopic.all"
        />
        {category.subtopics.map(({ slug, label }) => (
          <View
            key={slug}
            onLayout={({ nativeEvent }) => {
              // One that an address names may stand beyond the edge.
              const x = Math.max(0, nativeEvent.layout.x - 72);
              if (slug === subtopicSlug) rail.current?.scrollTo({ x, animated: false });
            }}
          >
            <FilterPill
              label={label}
              selected={slug === subtopicSlug}
              accessibilityRole="tab"
              onPress={choose(() => onSubtopicChange(slug))}
              testID={`prediction.explore.subtopic.${slug}`}
            />
          </View>
        ))}
      </ScrollView>
      <GlassIconButton
        icon={isPinned ? 'pin' : 'pin-outline'}
        sf={isPinned ? 'pin.fill' : 'pin'}
        iconColor={isPinned ? colors.primary : colors.typography}
        active={isPinned}
        accessibilityLabel={
          isPinned
            ? t('prediction.explore.unpin', 'Unpin {{topic}}', named)
            : t('prediction.explore.pin', 'Pin {{topic}} to the front of Markets', named)
        }
        hitSlop={ROUND_SLOP}
        onPress={() => {
          haptics.toggle();
          onPinToggle(category.slug, subtopicSlug);
        }}
        testID="prediction.explore.pin"
      />
    </View>
  );
}
