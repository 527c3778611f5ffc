import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getAllTimePnl } from '../card/emergingWinner';
import { getWalletPerformanceCardViewModel, truncateCardAddress } from '../card/walletCard';
import type { WalletPerformance } from '../performance/walletPerformance';
import { formatPercentFromDecimal, formatTraderCount, formatTraderUsd } from '../traderFormat';
import { openWalletRecord } from './openWalletRecord';

/** What a lookup has found, at a glance. */
export function FoundWallet({ wallet }: { wallet: WalletPerformance }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { winRate, normalizedRoi, tradesValue } = getWalletPerformanceCardViewModel(wallet);
  const made = getAllTimePnl(wallet);
  const { activePositionsCount, activePositionsValue } = wallet.intelligence?.summary ?? {};
  const address = truncateCardAddress(wallet.walletAddress);
  const toneOf = (value: number | null | undefined) =>
    value ? (value > 0 ? colors.up : colors.down) : undefined;
  return (
    <Surface style={styles.card} testID="trader.lookup.result">
      <View style={styles.head}>
        <View style={styles.names}>
          <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={1}>
            {wallet.polymarketUsername || address}
          </Text>
          {wallet.polymarketUsername ? (
            <Text variant="small" color="secondary">
              {address}
            </Text>
          ) : null}
        </View>
        <MotionPressable
          feedback="compact"
          role="button"
          hitSlop={12}
          onPress={() => {
            haptics.press();
            openWalletRecord(wallet);
          }}
          style={styles.view}
          testID="trader.lookup.view"
        >
          <Text variant="caption" fontWeight="semiBold" style={{ color: colors.primary }}>
            {t('trader.lookup.viewProfile', 'View profile')}
          </Text>
          <NativeIcon name="chevron-forward" size={14} color={colors.primary} />
        </MotionPressable>
      </View>
      <View style={styles.stats}>
        <StatItem
          label={t('trader.metric.allTimePnl', 'All-Time P&L')}
          value={formatTraderUsd(made)}
          valueColor={toneOf(made)}
        />
        <StatItem label={t('trader.metric.winRate', 'Win Rate')} value={formatPercentFromDecimal(winRate)} />
        <StatItem
          label={t('trader.metric.roi', 'ROI')}
          value={formatPercentFromDecimal(normalizedRoi)}
          valueColor={toneOf(normalizedRoi)}
        />
        <StatItem label={t('trader.metric.trades', 'Trades')} value={tradesValue} />
      </View>
      {activePositionsCount !== undefined && (
        <View style={styles.positions}>
          <NativeIcon name="layers-outline" size={14} color={colors.secondaryText} />
          <Text variant="small" color="secondary" style={tabularFigures}>
            {t('trader.lookup.positions', 'Open positions: {{number}} ({{value}})', {
              number: formatTraderCount(activePositionsCount),
              value: formatTraderUsd(activePositionsValue),
            })}
          </Text>
        </View>
      )}
    </Surface>
  );
}

/** One figure of a wallet that was found. */
export function StatItem({
  label,
  value,
  valueColor,
}: {
  label: string;
  value: string;
  valueColor?: string;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.stat}>
      <Text variant="small" color="secondary">
        {label}
      </Text>
      <Text
        variant="caption"
        fontWeight="bold"
        style={[tabularFigures, { color: valueColor ?? colors.typography }]}
      >
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { padding: theme.layout.cardPadding, gap: theme.layout.cardGap },
  head: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  names: { flex: 1, minWidth: 0 },
  view: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  stats: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    gap: theme.spacing.sm,
    paddingTop: theme.layout.cardGap,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.border,
  },
  stat: { alignItems: 'flex-start' },
  positions: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
}));
