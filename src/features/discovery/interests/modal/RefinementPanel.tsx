import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface RefinementPanelProps {
  /** The chosen categories that have subtopics. */
  categories: readonly MarketsExploreCategory[];
  refined: MarketsExploreCategory;
  subtopicSlugs: readonly string[];
  disabled: boolean;
  onRefine: (slug: string) => void;
  onSubtopicPress: (slug: string) => void;
}

/** Narrows a chosen category down to some of its subtopics. */
export function RefinementPanel({
  categories,
  refined,
  subtopicSlugs,
  disabled,
  onRefine,
  onSubtopicPress,
}: RefinementPanelProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.panel} testID="prediction-interests.refinement">
      <Text variant="bodySmall" fontWeight="semiBold" accessibilityRole="header" style={styles.title}>
        {t('prediction.forYou.interests.refine', 'Anything in particular in {{category}}?', {
          category: refined.label,
        })}
      </Text>
      {categories.length > 1 && (
        <Rail>
          {categories.map(({ slug, label }) => (
            <Chip
              key={slug}
              label={label}
              selected={slug === refined.slug}
              disabled={disabled}
              onPress={() => onRefine(slug)}
              testID={`prediction-interests.refine.${slug}`}
            />
          ))}
        </Rail>
      )}
      <Rail>
        {refined.subtopics.map(({ slug, label }) => (
          <Chip
            key={slug}
            hasMark
            label={label}
            accessibilityLabel={`${label}, ${refined.label}`}
            selected={subtopicSlugs.includes(slug)}
            disabled={disabled}
            onPress={() => onSubtopicPress(slug)}
            testID={`prediction-interests.subtopic.${slug}`}
          />
        ))}
      </Rail>
    </View>
  );
}

const Rail = ({ children }: { children: ReactNode }) => (
  <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.rail}>
    {children}
  </ScrollView>
);

interface ChipProps {
  label: string;
  accessibilityLabel?: string;
  selected: boolean;
  /** Shows a check when it is chosen. */
  hasMark?: boolean;
  disabled: boolean;
  onPress: () => void;
  testID: string;
}

function Chip({
  label,
  accessibilityLabel = label,
  selected,
  hasMark = false,
  disabled,
  onPress,
  testID,
}: ChipProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="compact"
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ selected }}
      disabled={disabled}
      onPress={onPress}
      testID={testID}
      style={[styles.chip, selected && styles.selected]}
    >
      <Text
        variant="bodySmall"
        fontWeight={selected ? 'semiBold' : 'medium'}
        color={selected ? 'primary' : 'secondary'}
      >
        {label}
      </Text>
      {hasMark && selected && (
        <NativeIcon name="checkmark" size={responsiveSize(13)} color={colors.primary} />
      )}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    gap: theme.spacing.sm,
    paddingTop: theme.spacing.md,
    borderTopWidth: theme.border.width,
    borderTopColor: theme.border.color,
  },
  title: { paddingHorizontal: theme.layout.pageGutter },
  rail: { gap: theme.spacing.sm, paddingHorizontal: theme.layout.pageGutter },
  chip: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.full,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
  },
  selected: {
    borderColor: theme.semanticColors.separator.strong,
    backgroundColor: theme.semanticColors.surface.selected,
  },
}));
