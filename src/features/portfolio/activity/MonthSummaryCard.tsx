import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatSignedUsd } from '@/core/figures';
import { getSignedColor } from '@/features/positions/chips/scoreboardColors';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Card } from '@/ui/display/Card';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { formatMonthOfYear } from './activityDays';

interface MonthSummaryCardProps {
  monthStart: number;
  /** In dollars. */
  pnl: number;
  /** Of closed calls. */
  count: number;
  isBalanceHidden: boolean;
  /** Chooses another month. Not given while there is only one. */
  onPress?: () => void;
}

/** What the calls brought that closed in one month. */
export function MonthSummaryCard({
  monthStart,
  pnl,
  count,
  isBalanceHidden,
  onPress,
}: MonthSummaryCardProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const month = formatMonthOfYear(monthStart);
  return (
    <Card testID="portfolio.activity.month" style={styles.card}>
      <View style={styles.result}>
        <View style={styles.period}>
          <MotionPressable
            feedback="compact"
            accessibilityRole="button"
            accessibilityLabel={t('portfolio.month.change', '{{month}}, change month', { month })}
            disabled={!onPress}
            hitSlop={12}
            onPress={onPress}
            style={styles.month}
            testID="portfolio.activity.month.picker"
          >
            <Text variant="body" fontWeight="semiBold">
              {month}
            </Text>
            {onPress && <NativeIcon name="chevron-down" size={16} color={theme.colors.secondaryText} />}
          </MotionPressable>
          <Text variant="caption" color="secondary">
            {t('portfolio.month.closedCalls', {
              count,
              defaultValue_one: 'Realized P&L · {{count}} closed call',
              defaultValue_other: 'Realized P&L · {{count}} closed calls',
            })}
          </Text>
        </View>
        <Text
          variant="balanceSmall"
          numberOfLines={1}
          adjustsFontSizeToFit
          style={[styles.figure, { color: getSignedColor(theme, pnl) }]}
          testID="portfolio.activity.month.pnl"
        >
          {isBalanceHidden ? HIDDEN : formatSignedUsd(pnl)}
        </Text>
      </View>
      <Text variant="small" color="secondary">
        {t('portfolio.month.counted', 'Markets on Polymarket, without Combos')}
      </Text>
    </Card>
  );
}

const styles = StyleSheet.create(({ spacing }) => ({
  card: { gap: spacing.xs },
  result: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  period: { flex: 1, minWidth: 0, gap: 2 },
  month: { alignSelf: 'flex-start', flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  figure: { flexShrink: 0, maxWidth: '50%', textAlign: 'right', ...tabularFigures },
}));
