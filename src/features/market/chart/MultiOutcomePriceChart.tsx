import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { usePolymarketMultiPriceHistory } from '@/core/markets/priceHistory';
import { useMinute } from '@/core/markets/useMinute';
import type { PriceHistoryInterval } from '@/core/predictions/trading/marketData';
import { formatChanceWorklet } from '@/ui/charts/formatters';
import { LiveChartSeries } from '@/ui/charts/LiveChartSeries';
import { useTranslation } from '@/ui/language';
import { FilterPill } from '@/ui/sheets/FilterPill';
import { Text } from '@/ui/text/Text';
import { HistoryFailure } from './HistoryFailure';
import { OutcomeLegendEntry } from './OutcomeLegendEntry';
import {
  buildOutcomeSeries,
  type ChartOutcome,
  formatChartTime,
  getOutcomeChartPalette,
  pickChartedOutcomes,
  resolveOutcomeChartColor,
} from './outcomeSeries';

interface MultiOutcomePriceChartProps {
  /** Their order gives them their colours: keep it while prices move. */
  outcomes: readonly ChartOutcome[];
  maxChartedOutcomes?: number;
  /** By token id, or by the id of an outcome without one. */
  livePrices?: ReadonlyMap<string, number>;
  /** "contained" stands on a card of its own. */
  presentation?: 'open' | 'contained';
  showLegend?: boolean;
  /** "direct" writes each name at the end of its line. */
  seriesLabels?: 'direct' | 'legend';
  timeAxis?: 'relative' | 'absolute';
  /** The first is shown first. */
  intervalOptions?: readonly PriceHistoryInterval[];
  /** The least range of chances that the chart spans. */
  minSpan?: number;
  /** In place of the chart's own pills; `interval` then says what it has chosen. */
  intervalPicker?: ReactNode;
  interval?: PriceHistoryInterval;
  /** Hears of a pressed pill. Together with `interval` the choice is the caller's. */
  onIntervalChange?(interval: PriceHistoryInterval): void;
  testID?: string;
}

const ALL_INTERVALS: readonly PriceHistoryInterval[] = ['1d', '1w', '1m', 'max'];

/** How the chances of an event's outcomes came to where they are. */
export function MultiOutcomePriceChart({
  outcomes,
  maxChartedOutcomes = 4,
  livePrices,
  presentation = 'contained',
  showLegend = true,
  seriesLabels = 'legend',
  timeAxis = 'absolute',
  intervalOptions = ALL_INTERVALS,
  minSpan,
  intervalPicker,
  interval: givenInterval,
  onIntervalChange,
  testID = 'prediction.multiOutcomeChart',
}: MultiOutcomePriceChartProps) {
  const { t } = useTranslation();
  const palette = getOutcomeChartPalette(useUnistyles().theme.colors);
  const [chosenInterval, setChosenInterval] = useState(intervalOptions[0] ?? '1d');
  const interval = givenInterval ?? chosenInterval;
  const chooseInterval = (option: PriceHistoryInterval) => {
    setChosenInterval(option);
    onIntervalChange?.(option);
  };
  const [pressedId, setPressedId] = useState<string>();
  const focusedId = outcomes.find(({ id }) => id === pressedId)?.id;

  const charted = pickChartedOutcomes(outcomes, maxChartedOutcomes, focusedId);
  const history = usePolymarketMultiPriceHistory(charted, interval);
  const { outcomesWithHistory, isLoading } = history;
  const minute = useMinute();
  const now = Math.max(minute / 1000, ...outcomesWithHistory.map(({ history }) => history.at(-1)?.t ?? 0));
  const all = outcomes.map((outcome, index) => {
    const loaded = outcomesWithHistory.find((entry) => entry.outcome.id === outcome.id);
    const line = buildOutcomeSeries({
      outcome,
      history: loaded?.history ?? [],
      livePrice: livePrices?.get(outcome.tokenId || outcome.id),
      color: resolveOutcomeChartColor(outcome, index, palette),
      focusedId,
      now,
    });
    return { line, isCharted: loaded !== undefined };
  });
  const series = all.filter(({ isCharted }) => isCharted).map(({ line }) => line);
  const first = Math.min(now - 1, ...series.map(({ data }) => data[0]?.time ?? now));
  const last = Math.max(first + 1, ...series.map(({ data }) => data.at(-1)?.time ?? now));
  const isContained = presentation === 'contained';

  return (
    <View testID={testID} style={[styles.chart, isContained && styles.contained]}>
      {showLegend && (
        <View style={styles.legend}>
          {all.map(({ line: { id, label = id, value, color }, isCharted }, index) => (
            <OutcomeLegendEntry
              key={id}
              label={label}
              chance={value}
              color={color}
              isCharted={isCharted}
              isFocused={id === focusedId}
              isDimmed={focusedId !== undefined && id !== focusedId}
              onPress={() => setPressedId(id === focusedId ? undefined : id)}
              testID={`${testID}.outcome.${index}`}
            />
          ))}
        </View>
      )}
      {history.hasFailed ? (
        <HistoryFailure
          height={LINES.height}
          onRetry={() => void history.refetch()}
          testID={`${testID}.failed`}
        />
      ) : (
        <LiveChartSeries
          series={series}
          timeWindow={last - first}
          nowOverride={last}
          legend={false}
          nonNegative
          maxValue={1}
          minSpan={minSpan}
          formatValue={formatChanceWorklet}
          formatTime={formatChartTime}
          xAxis={{ relative: timeAxis === 'relative' }}
          dot={{ pulse: false, valueLabel: seriesLabels === 'direct', spreadLabels: true }}
          scrub={{ tooltip: { bucketSeconds: 0 } }}
          loading={isLoading}
          emptyText={t('prediction.multiOutcomeChart.empty', 'No price history yet')}
          accessibilityLabel={t('prediction.multiOutcomeChart.label', 'Chances over time: {{chances}}', {
            chances: series.map(({ label, valueLabel }) => `${label} ${valueLabel}`).join(', '),
          })}
          testID={`${testID}.lines`}
          style={LINES}
        />
      )}
      {isContained && focusedId !== undefined && (
        <Text variant="small" color="secondary" align="center">
          {t('prediction.multiOutcomeChart.tapAgain', 'Tap again to show all outcomes')}
        </Text>
      )}
      {intervalPicker ?? (
        <View role="radiogroup" style={styles.intervals}>
          {intervalOptions.map((option) => (
            <FilterPill
              key={option}
              label={option === 'max' ? t('prediction.multiOutcomeChart.all', 'All') : option.toUpperCase()}
              accessibilityRole="radio"
              accessibilityLabel={
                option === 'max'
                  ? t('prediction.multiOutcomeChart.allLabel', 'Maximum price history')
                  : option.toUpperCase()
              }
              selected={option === interval}
              onPress={() => chooseInterval(option)}
              testID={`${testID}.interval.${option}`}
            />
          ))}
        </View>
      )}
    </View>
  );
}

const LINES = { height: 220 };

const styles = StyleSheet.create((theme) => ({
  chart: { gap: theme.spacing.md },
  contained: {
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.group,
  },
  legend: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.xs },
  intervals: { flexDirection: 'row', justifyContent: 'center', gap: theme.spacing.sm },
}));
