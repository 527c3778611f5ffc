import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { serverNow } from '@/core/serverClock';
import { TabMessage } from '@/features/market/activity/sheet/TabPlaceholder';
import { useMarketTrades } from '@/features/market/activity/useMarketTrades';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Shimmer } from '@/ui/motion/Shimmer';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import {
  formatTradeAge,
  formatTradePrice,
  formatTradeValue,
  isWhale,
  keyTrades,
  type PanelTrade,
} from './tradeLabels';
import { TradeOutcomeBlock, TradeSideBadge, TradeValueGroup, useTradeTone } from './tradeParts';
import { tradesPanelStyles as styles } from './tradesPanelStyles';
import { TradeMutedText, TradeSideDot } from './tradeTexts';

type Density = 'compact' | 'comfortable';

interface TradesPanelProps {
  conditionId?: string;
  /** "comfortable" gives the rows more room. */
  density?: Density;
}

/** The latest trades of a market, and how many of them bought and sold. */
export function TradesPanel({ conditionId, density = 'compact' }: TradesPanelProps) {
  const { t } = useTranslation();
  const { trades, isPending, hasAnswered, isUnavailable, refetch } = useMarketTrades({ conditionId });
  return (
    <View style={styles.panel} testID="sports.trades">
      <View style={styles.header}>
        <View style={styles.heading}>
          <Text variant="body" fontWeight="semiBold" accessibilityRole="header">
            {t('sports.depth.trades', 'Trades')}
          </Text>
          <TradeMutedText>
            {t('sports.depth.tradeOrder', 'Outcome first, price second, size third.')}
          </TradeMutedText>
        </View>
        {hasAnswered && (
          <View style={styles.counts}>
            <SideCount side="BUY" trades={trades} />
            <View style={styles.countDivider} />
            <SideCount side="SELL" trades={trades} />
          </View>
        )}
      </View>
      {isUnavailable ? (
        <TabMessage
          text={t('social.profile.activity.failed', 'Trades could not be loaded.')}
          onRetry={() => void refetch()}
          testID="sports.trades.error"
        />
      ) : isPending ? (
        <TradesLoadingState density={density} />
      ) : trades.length === 0 ? (
        <TradesEmptyState />
      ) : (
        <TradesList trades={trades} density={density} />
      )}
    </View>
  );
}

function SideCount({ side, trades }: { side: 'BUY' | 'SELL'; trades: readonly PanelTrade[] }) {
  const { color, label } = useTradeTone(side);
  return (
    <View style={styles.count} testID={`sports.trades.count.${side}`}>
      <TradeSideDot color={color} />
      <Text variant="small" fontWeight="semiBold" style={styles.figures}>
        {trades.filter((trade) => trade.side === side).length}
      </Text>
      <TradeMutedText>{label}</TradeMutedText>
    </View>
  );
}

const SKELETONS = Array.from({ length: 6 }, (_, index) => `trade-skeleton-${index}`);

function TradesLoadingState({ density }: { density: Density }) {
  const { t } = useTranslation();
  return (
    <View
      accessible
      role="progressbar"
      aria-label={t('sports.depth.loadingTrades', 'Loading trades')}
      style={styles.list}
      testID="sports.trades.loading"
    >
      {SKELETONS.map((key) => (
        <View key={key} style={[styles.card, density === 'comfortable' && styles.comfortable]}>
          <View style={styles.leading}>
            <Shimmer width={56} height={24} borderRadius={12} />
            <View style={[styles.outcome, styles.skeletonLines]}>
              <Shimmer width="80%" />
              <Shimmer width="40%" height={10} />
            </View>
          </View>
          <View style={[styles.value, styles.skeletonLines]}>
            <Shimmer width={52} height={18} />
            <Shimmer width={32} height={10} />
          </View>
        </View>
      ))}
    </View>
  );
}

function TradesEmptyState() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.empty} testID="sports.trades.empty">
      <View style={styles.emptyIcon}>
        <NativeIcon name="pulse-outline" size={24} color={colors.secondaryText} />
      </View>
      <Text variant="body" fontWeight="semiBold" align="center">
        {t('sports.depth.noRecentTrades', 'No trades to show')}
      </Text>
      <TradeMutedText>
        {t('sports.depth.tradesWillAppear', 'Trades will appear here as market activity comes in.')}
      </TradeMutedText>
    </View>
  );
}

function TradesList({ trades, density }: { trades: readonly PanelTrade[]; density: Density }) {
  // The ages are read from the clock at every poll, also when it brought no new trade.
  'use no memo';
  const keys = keyTrades(trades);
  const now = serverNow();
  return (
    <View style={styles.list}>
      {trades.map((trade, index) => (
        <TradeListItem key={keys[index]} {...{ trade, density, now }} isHighlighted={index === 0} />
      ))}
    </View>
  );
}

interface TradeListItemProps {
  trade: PanelTrade;
  density: Density;
  isHighlighted: boolean;
  now: number;
}

function TradeListItem({ trade, density, isHighlighted, now }: TradeListItemProps) {
  const { t } = useTranslation();
  const tone = useTradeTone(trade.side);
  return (
    <View
      testID="sports.trades.row"
      style={[
        styles.card,
        density === 'comfortable' && styles.comfortable,
        isHighlighted && [styles.highlighted, { borderColor: withAlpha(tone.color, 0.3) }],
      ]}
    >
      <View style={styles.leading}>
        <TradeSideBadge tone={tone} />
        <TradeOutcomeBlock
          outcome={trade.outcome || trade.side || '—'}
          timestampLabel={formatTradeAge(trade, t, now)}
          isWhale={isWhale(trade)}
        />
      </View>
      <TradeValueGroup
        priceLabel={formatTradePrice(trade)}
        sizeLabel={formatTradeValue(trade)}
        color={tone.color}
      />
    </View>
  );
}
