import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { formatTimeAgo } from '@/core/markets/texts/timeTexts';
import { useMinute } from '@/core/markets/useMinute';
import { OutcomePicture } from '@/features/posts/card/OutcomePicture';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { type Translate, useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { TraderPublicTrade } from '../performance/walletPerformance';
import { formatTraderUsd } from '../traderFormat';
import { getMarketOpener } from './openMarket';
import { TraderNothing } from './TraderNothing';

/** What a wallet bought and sold lately. */
export function TraderTrades({ trades = [] }: { trades?: readonly TraderPublicTrade[] }) {
  const { t } = useTranslation();
  if (trades.length > 0) {
    return trades.map((trade, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: Trades of one transaction have nothing else to tell them apart.
      <TradeRow key={`${trade.transactionHash ?? trade.timestamp}-${index}`} trade={trade} />
    ));
  }
  return (
    <TraderNothing
      icon="swap-horizontal"
      title={t('trader.trades.empty', 'No public trades yet')}
      subtitle={t('trader.trades.emptyLine', 'Recent public trades from this wallet will appear here.')}
      testID="prediction.trader.trades.empty"
    />
  );
}

export function TradeRow({ trade }: { trade: TraderPublicTrade }) {
  const { t } = useTranslation();
  const now = useMinute();
  const { colors } = useUnistyles().theme;
  const { icon, valueUsd, timestamp } = trade;
  const title = trade.title || t('prediction.positions.unknownMarket', 'Unknown market');
  const what = describeTrade(trade, t);
  const open = getMarketOpener(trade.eventSlug ?? trade.slug ?? trade.conditionId);
  const spoken = t('trader.trades.spoken', '{{what}} in {{title}}', { what, title });
  const content = (
    <>
      <View style={styles.picture}>
        {icon ? (
          <OutcomePicture source={icon} size={PICTURE_SIZE} />
        ) : (
          <NativeIcon name="swap-horizontal" size={18} color={colors.secondaryText} />
        )}
      </View>
      <View style={styles.texts}>
        <Text variant="bodySmall" fontWeight="bold" numberOfLines={2}>
          {title}
        </Text>
        <Text variant="small" color="secondary" numberOfLines={1}>
          {what}
        </Text>
      </View>
      <View style={styles.value}>
        <Text variant="bodySmall" fontWeight="bold" style={tabularFigures}>
          {formatTraderUsd(valueUsd)}
        </Text>
        <Text variant="small" color="secondary">
          {formatTimeAgo(timestamp, now)}
        </Text>
      </View>
    </>
  );
  if (!open) {
    return (
      <View accessible accessibilityLabel={spoken} style={styles.row} testID="prediction.trader.trade">
        {content}
      </View>
    );
  }
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={spoken}
      onPress={open}
      style={styles.row}
      testID="prediction.trader.trade"
    >
      {content}
    </MotionPressable>
  );
}

/** "Bought Yes". Languages differ in the order of the two. */
function describeTrade({ side, outcome: name }: TraderPublicTrade, t: Translate): string {
  const outcome = name && sayOutcome(name, t);
  if (side?.toUpperCase() === 'SELL') {
    return outcome
      ? t('social.market.soldSpoken', 'Sold {{outcome}}', { outcome })
      : t('trader.trades.sold', 'Sold');
  }
  return outcome
    ? t('social.market.boughtSpoken', 'Bought {{outcome}}', { outcome })
    : t('trader.trades.bought', 'Bought');
}

const PICTURE_SIZE = 40;

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.border,
  },
  picture: {
    width: PICTURE_SIZE,
    height: PICTURE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: PICTURE_SIZE / 4,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  value: { alignItems: 'flex-end', gap: 2 },
}));
