import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface ScoreboardGroupHeaderProps {
  label: string;
  count: number;
  /** How the group is sorted. Shown only together with `onSortPress`. */
  sortLabel?: string;
  onSortPress?: () => void;
  /** Stands where the sort control would. */
  detail?: string;
}

/** Stands over a part of the portfolio's list. */
export function ScoreboardGroupHeader({
  label,
  count,
  sortLabel,
  onSortPress,
  detail,
}: ScoreboardGroupHeaderProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.header}>
      <Text variant="caption" color="secondary" fontWeight="semiBold" accessibilityRole="header">
        {`${label} · ${count}`}
      </Text>
      {sortLabel && onSortPress ? (
        <MotionPressable
          feedback="compact"
          accessibilityRole="button"
          accessibilityLabel={t('portfolio.sort.label', 'Sorted by {{sort}}. Change sort', {
            sort: sortLabel,
          })}
          hitSlop={{ top: 8, bottom: 8, left: 12, right: 12 }}
          onPress={() => {
            haptics.select();
            onSortPress();
          }}
          style={styles.sort}
          testID="portfolio.positions.sort"
        >
          <Text variant="caption" color="secondary" fontWeight="semiBold">
            {sortLabel}
          </Text>
          <NativeIcon name="chevron-down" size={12} color={colors.secondaryText} />
        </MotionPressable>
      ) : detail ? (
        <Text variant="caption" color="secondary">
          {detail}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create(({ spacing }) => ({
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: spacing.md,
    paddingTop: spacing.xl,
    paddingBottom: spacing.sm,
  },
  sort: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
}));
