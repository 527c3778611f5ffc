import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface ChartHeadingProps {
  subtitle: string;
  /** The chart below is shown. */
  isShown: boolean;
  /** The button is its icon alone. */
  isFlat: boolean;
  onToggle(): void;
}

/** What a chart shows, and the button that folds it away. */
export function ChartHeading({ subtitle, isShown, isFlat, onToggle }: ChartHeadingProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text variant="small" fontWeight="bold" letterSpacing={1.2}>
          {t('sports.chart.title', 'Odds').toUpperCase()}
        </Text>
        <Text variant="caption" color="secondary" numberOfLines={2}>
          {subtitle}
        </Text>
      </View>
      <MotionPressable
        feedback="compact"
        role="button"
        aria-label={isShown ? t('sports.chart.hide', 'Hide chart') : t('sports.chart.show', 'Show chart')}
        accessibilityState={{ expanded: isShown }}
        onPress={onToggle}
        testID="sports.chart.toggle"
        style={[styles.toggle, isFlat ? styles.flat : styles.pill]}
      >
        <NativeIcon
          name={isShown ? 'chevron-up' : 'stats-chart-outline'}
          size={16}
          color={colors.typography}
        />
        {!isFlat && (
          <Text variant="caption" fontWeight="semiBold">
            {t('sports.chart.chart', 'Chart')}
          </Text>
        )}
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  toggle: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  flat: { width: 44, height: 44 },
  pill: {
    minWidth: 76,
    minHeight: 40,
    paddingHorizontal: theme.spacing.md,
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: theme.colors.border,
  },
}));
