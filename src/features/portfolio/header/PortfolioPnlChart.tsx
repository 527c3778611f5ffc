import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Shimmer } from '@/ui/motion/Shimmer';
import { FilterPill } from '@/ui/sheets/FilterPill';
import { Text } from '@/ui/text/Text';
import { getPnlPeriodText, getPnlRangeLabel, PNL_HISTORY_RANGES } from '../data/pnlHistory';
import type { PnlChartModel, PnlHistoryRange } from './headerRecords';
import { PNL_CHART_HEIGHT, PnlSparkline } from './PnlSparkline';

interface PortfolioPnlChartProps {
  chart: PnlChartModel;
  isBalanceHidden: boolean;
}

/** How the profit moved, and the periods to choose from. It keeps its height in every state: nothing below it jumps. */
export function PortfolioPnlChart({ chart, isBalanceHidden }: PortfolioPnlChartProps) {
  const { t } = useTranslation();
  const { points, range, isLoading, onRangeChange } = chart;
  const hasLargeText = useHasLargeText();
  const isCovered = isBalanceHidden || (isLoading && points.length < 2);

  function choose(next: PnlHistoryRange): void {
    if (next === range) return;
    haptics.select();
    onRangeChange(next);
  }

  return (
    <View style={styles.chart} testID="portfolio.value-hero.chart">
      <View style={[styles.box, !isCovered && styles.floor]}>
        {isBalanceHidden ? <HiddenCurve /> : <Curve chart={chart} />}
      </View>
      <View
        accessibilityRole="tablist"
        accessibilityLabel={t('portfolio.chart.range', 'Time shown')}
        style={[styles.pills, hasLargeText && styles.wrapping]}
      >
        {PNL_HISTORY_RANGES.map((key) => (
          <View key={key} style={[styles.pill, hasLargeText && styles.widePill]}>
            <FilterPill
              label={getPnlRangeLabel(key, t)}
              selected={key === range}
              accessibilityRole="tab"
              isTight={!hasLargeText}
              onPress={() => choose(key)}
              testID={`portfolio.value-hero.range.${key}`}
            />
          </View>
        ))}
      </View>
    </View>
  );
}

function Curve({ chart: { points, range, isLoading, onRetry } }: Pick<PortfolioPnlChartProps, 'chart'>) {
  const { t } = useTranslation();
  const { colors, radius } = useUnistyles().theme;
  const last = points.at(-1);
  if (last && points.length > 1) {
    return (
      <PnlSparkline
        points={points}
        color={last.value < 0 ? colors.down : colors.up}
        accessibilityLabel={t('portfolio.chart.spoken', 'Profit {{period}}', {
          period: getPnlPeriodText(range, t),
        })}
      />
    );
  }
  if (isLoading) return <Shimmer height={PNL_CHART_HEIGHT} borderRadius={radius.md} />;
  return (
    onRetry && (
      <RetryNotice
        message={t('creator.referrals.notLoaded', 'This couldn’t be loaded.')}
        onRetry={onRetry}
        testID="portfolio.value-hero.chart-error"
      />
    )
  );
}

function HiddenCurve() {
  const { t } = useTranslation();
  return (
    <View
      accessible
      accessibilityLabel={t('portfolio.chart.hidden', 'Profit chart hidden')}
      style={styles.hidden}
      testID="portfolio.value-hero.chart-hidden"
    >
      <Text variant="h3" color="tertiary" allowFontScaling={false}>
        {HIDDEN}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create(({ spacing, radius, border, semanticColors }) => ({
  chart: { gap: spacing.md },
  /** Only large text that says why there is no curve makes it higher. */
  box: { minHeight: PNL_CHART_HEIGHT },
  // Where there is no curve yet, it shows that this is the place for one.
  floor: { borderBottomWidth: border.width, borderColor: border.color },
  hidden: {
    height: PNL_CHART_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    backgroundColor: semanticColors.surface.interactive,
  },
  pills: { flexDirection: 'row', gap: spacing.xs },
  wrapping: { flexWrap: 'wrap' },
  pill: { flexGrow: 1, flexBasis: 0 },
  widePill: { flexGrow: 0, flexBasis: 'auto' },
}));
