import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HistoryFailure } from '@/features/market/chart/HistoryFailure';
import type { ChartSeries } from '@/ui/charts/chartData';
import { formatChanceWorklet } from '@/ui/charts/formatters';
import { LiveChartSeries } from '@/ui/charts/LiveChartSeries';
import { Card } from '@/ui/display/Card';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { FilterPill } from '@/ui/sheets/FilterPill';
import { Text } from '@/ui/text/Text';

interface Hip4PriceTouchMarketOddsProps<Key extends string = string> {
  state: { selectedTimeframe: Key; setSelectedTimeframe(key: Key): void };
  series: readonly ChartSeries[];
  hasHistory: boolean;
  /** The history is on its way. */
  isLoading?: boolean;
  /** Given when some of the history could not be read. */
  onRetry?: () => void;
  /** Seconds. */
  timeWindow: number;
  /** The time at the right edge, in seconds. */
  nowOverride: number;
  timeframes: readonly { key: Key; label: string }[];
  /** False once nothing trades any more. */
  isLive?: boolean;
  /** What the lines are, when they are not Yes and No. */
  caption?: string;
}

/** How the chances came to where they are. */
export function Hip4PriceTouchMarketOdds<Key extends string>({
  state,
  series,
  hasHistory,
  isLoading = false,
  onRetry,
  timeWindow,
  nowOverride,
  timeframes,
  isLive = true,
  caption,
}: Hip4PriceTouchMarketOddsProps<Key>) {
  const { t } = useTranslation();
  const { up } = useUnistyles().theme.colors;
  const { selectedTimeframe, setSelectedTimeframe } = state;
  return (
    <Card testID="hip4.marketOdds">
      <View style={styles.header}>
        <View style={styles.titles}>
          <Text variant="h3" role="heading">
            {t('hip4.odds.title', 'Market odds')}
          </Text>
          <Text variant="caption">{caption ?? t('hip4.odds.yesAndNo', 'Yes and No price history')}</Text>
        </View>
        {isLive && (
          <View style={styles.live}>
            <View style={styles.dot} />
            <Text variant="caption" fontWeight="semiBold">
              {t('hip4.odds.live', 'Live')}
            </Text>
          </View>
        )}
      </View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        testID="hip4.marketOdds.timeframes"
        contentContainerStyle={styles.timeframes}
      >
        {timeframes.map(({ key, label }) => (
          <FilterPill
            key={key}
            label={label}
            accessibilityRole="button"
            accessibilityLabel={t('hip4.odds.timeframe', '{{label}} history', { label })}
            selected={key === selectedTimeframe}
            onPress={() => setSelectedTimeframe(key)}
            testID={`hip4.marketOdds.timeframe.${key}`}
          />
        ))}
      </ScrollView>
      {hasHistory || (isLoading && !onRetry) ? (
        <LiveChartSeries
          series={series}
          timeWindow={timeWindow}
          nowOverride={nowOverride}
          windowBuffer={0}
          accentColor={up}
          formatValue={formatChanceWorklet}
          yAxis={false}
          xAxis={false}
          legend={false}
          dot={DOT}
          scrub
          leftEdgeFade={false}
          line={LINE}
          gridStyle={NO_GRID}
          insets={INSETS}
          nonNegative
          maxValue={1}
          loading={!hasHistory}
          accessibilityLabel={t('hip4.odds.label', 'Chances over time: {{chances}}', {
            chances: series.map(({ label, valueLabel }) => `${label} ${valueLabel}`).join(', '),
          })}
          testID="hip4.marketOdds.chart"
        />
      ) : (
        !onRetry && (
          <Text variant="bodySmall" color="secondary" align="center" style={styles.empty}>
            {t('hip4.odds.empty', 'Price history will appear after more trades.')}
          </Text>
        )
      )}
      {onRetry && <HistoryFailure onRetry={onRetry} testID="hip4.marketOdds.failed" />}
    </Card>
  );
}

const DOT = { radius: 3.5, pulse: false, valueLine: false, valueLabel: true, spreadLabels: true };
const LINE = { width: 2.4, curve: 'monotone', cap: 'round', join: 'round' } as const;
const NO_GRID = { opacity: 0 };
const INSETS = {
  top: responsiveSize(14),
  right: responsiveSize(76),
  bottom: responsiveSize(8),
  left: responsiveSize(4),
};

const styles = StyleSheet.create((theme) => ({
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.sm },
  titles: { flex: 1, minWidth: 0 },
  live: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: theme.colors.up },
  timeframes: { gap: theme.spacing.sm },
  empty: { paddingVertical: theme.spacing.xxl },
}));
