import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useCandles } from '@/core/hyperliquid/marketData/queries';
import { useHyperliquidRealtime } from '@/core/hyperliquid/realtime/useHyperliquidRealtime';
import { holdFailure } from '@/core/query/readState';
import { HistoryFailure } from '@/features/market/chart/HistoryFailure';
import { LivelineRealtimeChart } from '@/features/rounds/chart/LivelineRealtimeChart';
import { PriceComparisonHeader } from '@/features/rounds/chart/PriceComparisonHeader';
import { MarketCountdown } from '@/frame/docks/countdown/MarketCountdown';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { Hip4ChoiceRail } from '../../prices/Hip4ChoiceRail';
import {
  formatHip4Expiry,
  getHip4SparklinePoints,
  type Hip4PriceMarket,
  hip4PriceKindLabel,
} from '../../prices/priceMarket';
import { useHip4ReferenceMark } from '../../prices/useHip4ReferenceMark';
import { Hip4AssetIcon } from '../../trade/Hip4AssetIcon';
import { Hip4CurrentAssetRail } from './Hip4CurrentAssetRail';
import {
  formatDistance,
  formatUnderlyingPrice,
  getUnderlyingName,
  HIP4_OVERVIEW_RANGES,
} from './overviewRanges';

interface Hip4UpDownOverviewProps {
  market: Hip4PriceMarket;
  /** The screen is the one on top: prices move. */
  isActive: boolean;
  rule: string;
  /** The order book. */
  depth: ReactNode;
  /** Says why nothing trades any more. What the price does now no longer counts then. */
  endNotice?: ReactNode;
  /** Measures what ends with the title. */
  onTitleLayout(event: LayoutChangeEvent): void;
}

const CHART_HEIGHT = responsiveSize(220);

/** A market on where a price will stand: the price now, the one to beat, and the time that is left. */
export function Hip4UpDownOverview({
  market,
  isActive,
  rule,
  depth,
  endNotice,
  onTitleLayout,
}: Hip4UpDownOverviewProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { event, underlying, kind, targets, endTime } = market;
  const [target = 0] = targets;
  const mark = useHip4ReferenceMark(underlying, isActive);
  const hasEnded = Boolean(endNotice);
  const color = hasEnded ? colors.blue : mark !== null && mark < target ? colors.down : colors.up;
  const date = formatHip4Expiry(endTime);
  return (
    <View style={styles.overview} testID="hip4.overview">
      <View onLayout={onTitleLayout} style={styles.head}>
        <Hip4CurrentAssetRail current={market} isActive={isActive} />
        <View style={styles.hero}>
          <Hip4AssetIcon symbol={underlying} size={44} />
          <View style={styles.copy}>
            <Text variant="h2" role="heading">
              {event.title}
            </Text>
            <Text variant="caption">{`${getUnderlyingName(underlying)} · ${hip4PriceKindLabel(kind)}`}</Text>
          </View>
        </View>
      </View>
      <PriceComparisonHeader
        compact
        targetLabel={t('hip4.hero.target', 'Target')}
        target={formatUnderlyingPrice(target)}
        currentLabel={t('hip4.overview.now', 'Now')}
        current={mark === null ? '--' : formatUnderlyingPrice(mark)}
        delta={mark === null || hasEnded ? undefined : formatDistance(mark, target)}
        color={color}
        balanced={hasEnded}
        timeLabel={
          hasEnded
            ? t('hip4.overview.ended', 'Ended {{date}}', { date })
            : t('hip4.overview.ends', 'Ends {{date}}', { date })
        }
        time={!hasEnded && <MarketCountdown endTime={endTime} active={isActive} style={styles.figures} />}
      />
      {endNotice}
      <UnderlyingHistory market={market} mark={mark} color={color} isActive={isActive} />
      <Text variant="caption" align="right" testID="hip4.overview.rule">
        {rule}
      </Text>
      {depth}
    </View>
  );
}

function UnderlyingHistory({
  market: { underlying, targets },
  mark,
  color,
  isActive,
}: Pick<Hip4UpDownOverviewProps, 'market' | 'isActive'> & { mark: number | null; color: string }) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState<string>('1h');
  const range = HIP4_OVERVIEW_RANGES.find(({ value }) => value === chosen) ?? HIP4_OVERVIEW_RANGES[1];
  const { interval, seconds, limit } = range;
  useHyperliquidRealtime({
    coin: underlying,
    interval,
    enabled: isActive,
    subscribeAssetContext: true,
    candleThrottleMs: 1000,
  });
  const history = useCandles(underlying, interval);
  const { isError } = holdFailure(history);
  const points = getHip4SparklinePoints(history.data, underlying, interval, limit);
  const [target] = targets;
  return (
    <View>
      {points.length > 1 ? (
        <LivelineRealtimeChart
          // Another range is another line, not a move of this one.
          key={range.value}
          points={points.map(({ price, timestampMs }) => ({ price, timestamp: timestampMs }))}
          value={mark ?? points.at(-1)?.price}
          fallbackValue={target}
          color={color}
          height={CHART_HEIGHT}
          windowSeconds={seconds}
          referenceLine={{ value: target, label: t('hip4.hero.target', 'Target') }}
          testID="hip4.overview.chart"
        />
      ) : isError ? (
        <HistoryFailure
          height={CHART_HEIGHT}
          onRetry={() => void history.refetch()}
          testID="hip4.overview.chartFailed"
        />
      ) : (
        <View style={styles.empty}>
          <Text variant="bodySmall" color="secondary" align="center">
            {history.isPending
              ? t('hip4.overview.loading', 'Loading price history')
              : t('hip4.overview.noHistory', 'No price history yet')}
          </Text>
        </View>
      )}
      <View style={styles.ranges}>
        <Hip4ChoiceRail
          options={HIP4_OVERVIEW_RANGES}
          value={range.value}
          onChange={setChosen}
          label={t('hip4.overview.range', 'Price history')}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  overview: { gap: theme.spacing.lg },
  head: { gap: theme.spacing.lg },
  hero: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  copy: { flex: 1, minWidth: 0 },
  figures: { ...tabularFigures },
  empty: { height: CHART_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  // The rail brings the page's gutter itself, to scroll under it.
  ranges: { marginHorizontal: -theme.layout.pageGutter, marginTop: theme.spacing.sm },
}));
