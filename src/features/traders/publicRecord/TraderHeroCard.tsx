import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { PublicRecordTimeframe } from '@/core/social/records/publicRecord';
import { openInfoDetailSheet } from '@/frame/sheets/presentSheet';
import { Badge } from '@/ui/badge/Badge';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { EaseView } from '@/ui/motion/EaseView';
import type { EaseTransition } from '@/ui/motion/easePresets';
import { MOTION_DURATION } from '@/ui/motion/motionTokens';
import { Shimmer } from '@/ui/motion/Shimmer';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { WalletPerformance } from '../performance/walletPerformance';
import { SvgSparkline } from '../sparkline/SvgSparkline';
import type { TraderChartPoint } from '../traderFormat';
import { getGrowthType } from './growthTypes';
import { TimeframeControls } from './TimeframeControls';

interface TraderHeroCardProps {
  heroPrimaryLabel: string;
  heroPrimaryValue: string;
  /** The headline is what was made in all, and has the colour of a gain or a loss. */
  hasPerformanceEvidence: boolean;
  heroPnlPositive: boolean;
  capitalProfile?: WalletPerformance['capitalProfile'];
  /** "$1.20M public volume". */
  tradesLabel?: string;
  /** The headline is on its way. */
  isFetching: boolean;
  equityCurveData: readonly TraderChartPoint[];
  selectedTimeframe: PublicRecordTimeframe;
  onTimeframeChange: (timeframe: PublicRecordTimeframe) => void;
  isLoadingCurve: boolean;
  /** Given when the line could not be read. */
  onRetryCurve?: () => void;
}

/** What a trader made, in one figure and one line. */
export function TraderHeroCard({
  heroPrimaryLabel,
  heroPrimaryValue,
  hasPerformanceEvidence,
  heroPnlPositive,
  capitalProfile,
  tradesLabel,
  isFetching,
  equityCurveData,
  selectedTimeframe,
  onTimeframeChange,
  isLoadingCurve,
  onRetryCurve,
}: TraderHeroCardProps) {
  const { colors } = useUnistyles().theme;
  const tone = heroPnlPositive ? colors.up : colors.down;
  return (
    <Surface padding="standard" style={styles.card} testID="prediction.trader.hero">
      <View style={styles.head}>
        <Text variant="bodySmall" color="secondary" style={styles.label}>
          {heroPrimaryLabel}
        </Text>
        <GrowthBadge type={capitalProfile?.growthType} />
      </View>
      {isFetching ? (
        <Shimmer width="55%" height={40} />
      ) : (
        <EaseView key={selectedTimeframe} {...ENTRY}>
          <Text
            variant="balanceBig"
            style={[tabularFigures, hasPerformanceEvidence && { color: tone }]}
            testID="prediction.trader.hero.value"
          >
            {heroPrimaryValue}
          </Text>
          {tradesLabel && (
            <Text variant="small" color="secondary" style={tabularFigures}>
              {tradesLabel}
            </Text>
          )}
        </EaseView>
      )}
      <Curve
        points={equityCurveData}
        isLoading={isLoadingCurve}
        onRetry={onRetryCurve}
        color={hasPerformanceEvidence ? tone : colors.secondaryText}
      />
      <TimeframeControls value={selectedTimeframe} onChange={onTimeframeChange} />
    </Surface>
  );
}

const CHART = { width: 320, height: 84 };

function Curve({
  points,
  isLoading,
  onRetry,
  color,
}: {
  points: readonly TraderChartPoint[];
  isLoading: boolean;
  onRetry?: () => void;
  color: string;
}) {
  const { t } = useTranslation();
  if (points.length > 0) {
    return (
      <SvgSparkline
        {...CHART}
        series={points.map(({ close }) => close)}
        color={color}
        accessibilityLabel={t('trader.hero.chart', 'Profit and loss over time')}
        style={styles.chart}
      />
    );
  }
  return (
    <View style={[styles.chart, styles.noChart]}>
      {isLoading ? (
        <Shimmer height={CHART.height} />
      ) : onRetry ? (
        <RetryNotice
          message={t('trader.hero.chartFailed', 'The profit and loss history could not be loaded.')}
          onRetry={onRetry}
          testID="prediction.trader.hero.chart.error"
        />
      ) : (
        <Text variant="small" color="secondary">
          {t('trader.hero.noChart', 'No profit and loss history for this time.')}
        </Text>
      )}
    </View>
  );
}

/** A press explains it. */
function GrowthBadge({ type }: { type?: string }) {
  const { t } = useTranslation();
  const growth = getGrowthType(type);
  if (!growth) return null;
  const { name, explanation } = growth;
  return (
    <Badge
      text={name}
      size="md"
      accessibilityLabel={t('trader.hero.explainGrowth', 'What {{name}} means', { name })}
      onPress={() => void openInfoDetailSheet({ title: name, description: explanation })}
      testID="prediction.trader.growth"
    />
  );
}

const STATE_SHIFT = responsiveSize(2);
const ENTRY = {
  initialAnimate: { opacity: 0.92, translateY: STATE_SHIFT },
  animate: { opacity: 1, translateY: 0 },
  transition: {
    type: 'timing',
    duration: MOTION_DURATION.deliberate,
    easing: [0.23, 1, 0.32, 1],
  } satisfies EaseTransition as EaseTransition,
};

const styles = StyleSheet.create((theme) => ({
  card: { gap: theme.spacing.sm },
  head: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm, minHeight: 28 },
  label: { flex: 1 },
  chart: { width: '100%', height: CHART.height, marginVertical: theme.spacing.sm },
  noChart: { justifyContent: 'center' },
}));
