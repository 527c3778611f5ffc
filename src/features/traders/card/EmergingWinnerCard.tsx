import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openInfoDetailSheet } from '@/frame/sheets/presentSheet';
import { Badge } from '@/ui/badge/Badge';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { useTraderPnlCurve } from '../insights/traderQueries';
import type { EmergingWinnerTrader } from '../insights/traderRecords';
import type { WalletPerformance } from '../performance/walletPerformance';
import { SvgSparkline } from '../sparkline/SvgSparkline';
import { SPARKLINE } from '../sparkline/svgSparkline';
import { resolveTraderIdentity } from '../traderFormat';
import { CardAddress } from './CardAddress';
import { CardSkeleton } from './CardSkeleton';
import { ConfidenceRing } from './ConfidenceRing';
import { cardStyles } from './cardStyles';
import { EmergingWinnerCardFooter } from './EmergingWinnerCardFooter';
import { getConfidenceInfo } from './edgeInfo';
import {
  type FigureOverride,
  getEdge,
  getMetrics,
  getTradeCount,
  type MetricsOverride,
} from './emergingWinner';
import { LuxuryMoodAvatar } from './LuxuryMoodAvatar';
import { InfoButton, keepFromCard, MetricItem } from './MetricItem';
import { PositionsMark } from './WalletCardHeader';
import { Ground } from './WalletPerformanceCard';
import { truncateCardAddress } from './walletCard';

export interface EmergingWinnerCardProps {
  trader: EmergingWinnerTrader;
  /** All that is known of the wallet. Where it speaks, it goes before what `trader` says. */
  walletSummary?: WalletPerformance;
  activePositionsCount: number;
  /** False where the trader's confidence is only a guess. */
  showConfidence?: boolean;
  heroPrimaryOverride?: FigureOverride;
  metricsOverride?: MetricsOverride;
  showFooterActions: boolean;
  /** The card opens nothing by itself. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** One trader in a list: how good they are, how sure that is, and what they made. */
export function EmergingWinnerCard({
  trader,
  walletSummary,
  activePositionsCount,
  showConfidence = true,
  heroPrimaryOverride,
  metricsOverride,
  showFooterActions,
  onPress,
  style,
  testID,
}: EmergingWinnerCardProps) {
  const open =
    onPress &&
    (() => {
      haptics.press();
      onPress();
    });
  const metrics = getMetrics(trader, walletSummary, metricsOverride);
  const { evTrade, allTimePnl, trades } = metrics;
  const confidence = showConfidence ? trader.confidence?.pointEstimate : undefined;
  return (
    <Ground onPress={open} style={style} testID={testID}>
      <Header
        trader={trader}
        walletSummary={walletSummary}
        activePositionsCount={activePositionsCount}
        confidence={confidence}
        onPress={open}
      />
      <Hero trader={trader} walletSummary={walletSummary} override={heroPrimaryOverride} />
      <View style={cardStyles.metrics}>
        <MetricItem {...metrics.winRate} />
        <MetricItem
          label={evTrade.label}
          value={evTrade.value}
          valueStyle={cardStyles[evTrade.tone]}
          onInfoPress={evTrade.info && explain(evTrade.info)}
        />
        <MetricItem
          label={allTimePnl.label}
          value={allTimePnl.value}
          valueStyle={allTimePnl.tone && cardStyles[allTimePnl.tone]}
        />
        <MetricItem
          label={trades.label}
          value={trades.value}
          valueStyle={trades.tone && cardStyles[trades.tone]}
        />
      </View>
      {showFooterActions && (
        <EmergingWinnerCardFooter
          walletAddress={trader.walletAddress}
          walletLabel={walletSummary?.label}
          traderSkillLevel={trader.skillLevel}
          traderConfidence={confidence}
          activePositionsCount={activePositionsCount}
          lastTradeAt={walletSummary?.lastTradeAt}
          traderTradeCount={getTradeCount(trader, walletSummary)}
          traderEvPerTrade={trader.evPerTrade}
          onViewDetails={onPress}
          onPreventCardPress={keepFromCard}
        />
      )}
    </Ground>
  );
}

export const EmergingWinnerCardSkeleton = () => (
  <CardSkeleton hasFooter testID="trader.winner-card.skeleton" />
);

const explain = (getInfo: () => Parameters<typeof openInfoDetailSheet>[0]) => () =>
  void openInfoDetailSheet(getInfo());

interface HeaderProps
  extends Pick<EmergingWinnerCardProps, 'trader' | 'walletSummary' | 'activePositionsCount' | 'onPress'> {
  confidence?: number;
}

function Header({ trader, walletSummary, activePositionsCount, confidence, onPress }: HeaderProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { label, badge } = resolveTraderIdentity({
    walletLabel: walletSummary?.label,
    skillLevel: walletSummary ? walletSummary.bayesian?.skillLevel : trader.skillLevel,
  });
  return (
    <View style={cardStyles.row}>
      <View>
        <LuxuryMoodAvatar label={label} />
        {activePositionsCount > 0 && <PositionsMark count={activePositionsCount} />}
      </View>
      <View style={styles.identity}>
        <CardAddress address={truncateCardAddress(trader.walletAddress)} onPress={onPress} />
        <Badge {...badge} size="sm" withBorder={false} style={styles.badge} />
      </View>
      {confidence !== undefined && (
        <MotionPressable
          feedback="compact"
          role="button"
          aria-label={t('trader.card.confidence', 'Confidence {{percent}}%', {
            percent: Math.round(confidence * 100),
          })}
          hitSlop={4}
          onPressIn={keepFromCard}
          onPress={(press) => {
            keepFromCard(press);
            explain(getConfidenceInfo)();
          }}
          testID="trader.card.confidence"
        >
          <ConfidenceRing value={confidence} color={colors.primary} textColor={colors.typography} />
        </MotionPressable>
      )}
    </View>
  );
}

interface HeroProps extends Pick<EmergingWinnerCardProps, 'trader' | 'walletSummary'> {
  override?: FigureOverride;
}

function Hero({ trader, walletSummary, override }: HeroProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const hasLargeText = useHasLargeText();
  const edge = getEdge(trader, walletSummary);
  const { label, value, tone } = override ?? edge;
  const { walletAddress: address } = trader;
  const series = useTraderPnlCurve(address).data?.points.map(({ p }) => p) ?? [];
  return (
    <View style={cardStyles.heroRow}>
      <View style={[cardStyles.hero, hasLargeText && cardStyles.wholeRow]}>
        <View style={styles.label}>
          <Text variant="small" color="secondary" style={styles.name}>
            {label}
          </Text>
          {!override && <InfoButton name={label} onPress={explain(edge.info)} />}
        </View>
        <Text
          variant="balance"
          fontWeight="bold"
          numberOfLines={1}
          adjustsFontSizeToFit
          style={cardStyles[tone]}
          testID="trader.card.hero"
        >
          {value}
        </Text>
      </View>
      {/* Its place is kept, so that nothing moves when the line comes. */}
      <View style={styles.chart}>
        <SvgSparkline
          series={series}
          padding={ROOM_FOR_DOT}
          color={(series.at(-1) ?? 0) < 0 ? colors.down : colors.up}
          fillOpacity={0.24}
          strokeWidth={2.5}
          showDot
          accessibilityLabel={t('trader.card.pnlSparkline', '{{address}} P&L sparkline', { address })}
        />
      </View>
    </View>
  );
}

const ROOM_FOR_DOT = { top: 6, right: 6, bottom: 6, left: 0 };

const styles = StyleSheet.create((theme) => ({
  identity: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
  badge: { alignSelf: 'flex-start' },
  label: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  name: { flexShrink: 1 },
  chart: { width: SPARKLINE.width, height: SPARKLINE.height },
}));
