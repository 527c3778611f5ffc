import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { PressableCard } from '@/ui/display/PressableCard';
import { Surface } from '@/ui/display/Surface';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import type { WalletPerformance } from '../performance/walletPerformance';
import { formatPercentFromDecimal, formatTraderUsd } from '../traderFormat';
import { CardSkeleton } from './CardSkeleton';
import { cardStyles, toneOf } from './cardStyles';
import { MetricItemWithInfo } from './MetricItem';
import { WalletCardHeader } from './WalletCardHeader';
import { WalletCardHero } from './WalletCardHero';
import {
  defaultFormatTimeAgo,
  formatEvPerTrade,
  formatSharpe,
  getMetricNames,
  getWalletPerformanceCardViewModel,
} from './walletCard';

interface WalletPerformanceCardProps {
  wallet: WalletPerformance;
  /** The card opens nothing by itself. */
  onPress?: () => void;
  /** Takes milliseconds. */
  formatTimeAgo?: (timestamp: number, now: number) => string;
  style?: StyleProp<ViewStyle>;
}

/** One public wallet in a list, with what it made and how often it was right. */
export function WalletPerformanceCard({
  wallet,
  onPress,
  formatTimeAgo = defaultFormatTimeAgo,
  style,
}: WalletPerformanceCardProps) {
  const { t } = useTranslation();
  const names = getMetricNames();
  const card = getWalletPerformanceCardViewModel(wallet);
  const { truncatedAddress, hasAllTimePnl, allTimePnl, normalizedRoi } = card;
  const { sharpeRatio, evPerTrade } = wallet.bayesian ?? {};
  const open =
    onPress &&
    (() => {
      haptics.press();
      onPress();
    });
  return (
    <Ground onPress={open} style={style} testID={`trader.wallet-card.${wallet.walletAddress.toLowerCase()}`}>
      <WalletCardHeader
        wallet={wallet}
        truncatedAddress={truncatedAddress}
        activePositionsCount={card.activePositionsCount}
        latestTradeTimestamp={card.latestTradeTimestamp}
        formatTimeAgo={formatTimeAgo}
        onPress={open}
      />
      <WalletCardHero
        heroLabel={card.heroLabel}
        heroValue={card.heroValue}
        heroPnlPositive={hasAllTimePnl ? allTimePnl > 0 : undefined}
        heroSecondaryLabel={card.heroSecondaryLabel}
        heroSecondaryValue={card.heroSecondaryValue}
        heroSecondaryValueStyle={cardStyles[card.isHeroSecondaryRoi ? toneOf(normalizedRoi) : 'neutral']}
        chartValues={card.chartValues}
        accessibilityLabel={t('trader.card.sparkline', '{{address}} performance sparkline', {
          address: truncatedAddress,
        })}
      />
      <View style={cardStyles.metrics}>
        {hasAllTimePnl ? (
          <MetricItemWithInfo
            label={t('trader.metric.netProfit', 'Net Profit')}
            value={formatTraderUsd(wallet.netProfitUsd)}
          />
        ) : (
          <MetricItemWithInfo
            label={t('trader.metric.momentum', 'Momentum')}
            value={formatPercentFromDecimal(card.recencyScore)}
          />
        )}
        <MetricItemWithInfo label={names.winRate} value={formatPercentFromDecimal(card.winRate)} />
        {sharpeRatio === undefined ? (
          <MetricItemWithInfo label={names.roi} value={formatPercentFromDecimal(normalizedRoi)} />
        ) : (
          <MetricItemWithInfo label={t('trader.metric.sharpe', 'Sharpe')} value={formatSharpe(sharpeRatio)} />
        )}
        {evPerTrade === undefined ? (
          <MetricItemWithInfo label={t('trader.metric.trades', 'Trades')} value={card.tradesValue} />
        ) : (
          <MetricItemWithInfo
            label={t('trader.metric.evPerTrade', 'EV/Trade')}
            value={formatEvPerTrade(evPerTrade)}
          />
        )}
      </View>
    </Ground>
  );
}

export const WalletPerformanceCardSkeleton = () => <CardSkeleton testID="trader.wallet-card.skeleton" />;

interface GroundProps {
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
}

/** A card that can be pressed where there is something to open. */
export function Ground({ onPress, style, ...card }: GroundProps) {
  const look = [cardStyles.card, style];
  return onPress ? (
    <PressableCard {...card} onPress={onPress} style={look} />
  ) : (
    <Surface {...card} style={look} />
  );
}
