import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { UpOrDownMarket } from '@/core/rounds/round';
import { useUpOrDownPriceHistory } from '@/core/rounds/useUpOrDownPriceHistory';
import { useServerLead } from '@/core/serverClock';
import { HistoryFailure } from '@/features/market/chart/HistoryFailure';
import { formatNumber } from '@/platform/formats';
import { useTranslation } from '@/ui/language';
import { LivelineRealtimeChart } from '../chart/LivelineRealtimeChart';
import { PriceChartFrame } from '../chart/PriceChartFrame';
import { PriceComparisonHeader } from '../chart/PriceComparisonHeader';
import { formatPrice } from '../chart/priceTexts';
import { useRoundSeconds } from '../chart/useRoundSeconds';
import { joinPrices } from '../priceBuffer/joinPrices';
import type { TimedPrice } from '../priceBuffer/priceBuffer';
import { useRealtimePriceBuffer } from '../priceBuffer/useRealtimePriceBuffer';
import { getRoundPresentation } from '../rail/roundPresentation';
import { formatTimer } from '../rail/roundTexts';

const LONGEST_WINDOW = 3600;

const getTarget = ({ resolution, targetPrice, openPrice }: UpOrDownMarket) =>
  resolution?.targetPrice ?? targetPrice ?? openPrice;

/** The coin's price during the round, live. */
export function RoundPrices({ market, isActive }: { market: UpOrDownMarket; isActive: boolean }) {
  const { slug, asset = '', candleStartTime, resolution } = market;
  const { data: history, isError, refetch } = useUpOrDownPriceHistory({ slug, enabled: isActive });
  const { points } = useRealtimePriceBuffer({
    pair: market.binancePair ?? `${asset}USDT`,
    roundKey: slug,
    resolverWindowSeconds: market.resolverWindowSeconds,
    initialOpenPrice: getTarget(market),
    initialCandleStartTime: candleStartTime && candleStartTime * 1000,
    enabled: isActive && !resolution,
    trackPoints: 'only',
  });
  return (
    <>
      <RoundPriceLine
        market={{ ...market, targetPrice: getTarget(market) ?? history?.targetPrice }}
        line={joinPrices(history?.points, points)}
        isActive={isActive}
      />
      {isError && !history && (
        <View style={styles.header}>
          <HistoryFailure onRetry={() => void refetch()} testID="upOrDown.historyFailed" />
        </View>
      )}
    </>
  );
}

interface RoundPriceLineProps {
  market: UpOrDownMarket;
  /** Oldest first. */
  line: readonly TimedPrice[];
  isActive: boolean;
}

/** The price to beat, the price now, and the line between them. */
export function RoundPriceLine({ market, line, isActive }: RoundPriceLineProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { candleStartTime, candleEndTime, resolution } = market;
  const target = getTarget(market);
  // The chart's edge is the phone's now.
  const lead = useServerLead();
  const drawn = line.map(({ price, timestamp }) => ({ price, timestamp: timestamp - lead }));
  const current = resolution?.finalPrice ?? line.at(-1)?.price ?? market.currentPrice;
  const isAbove = target === undefined || current === undefined || current >= target;
  const color = isAbove ? colors.up : colors.down;
  const length = (candleEndTime ?? 0) - (candleStartTime ?? 0);
  return (
    <View style={styles.prices}>
      <View style={styles.header}>
        <RoundClock market={market} isActive={isActive}>
          {(timeLabel, time) => (
            <PriceComparisonHeader
              compact
              targetLabel={t('upOrDown.price.target', 'Price to beat')}
              target={target === undefined ? '—' : `$${formatPrice(target)}`}
              currentLabel={
                resolution
                  ? t('upOrDown.price.final', 'Final price')
                  : t('upOrDown.price.current', 'Price now')
              }
              current={current === undefined ? '—' : `$${formatPrice(current)}`}
              delta={formatDistance(current, target)}
              color={color}
              timeLabel={timeLabel}
              time={time}
            />
          )}
        </RoundClock>
      </View>
      <PriceChartFrame>
        <LivelineRealtimeChart
          observedOnly
          points={drawn}
          value={current}
          fallbackValue={target}
          endedAt={resolution && candleEndTime && candleEndTime - lead / 1000}
          color={color}
          height={CHART_HEIGHT}
          windowSeconds={length > 0 ? Math.min(length, LONGEST_WINDOW) : undefined}
          referenceLine={
            target === undefined
              ? undefined
              : { value: target, label: t('upOrDown.price.targetMark', 'Target') }
          }
        />
      </PriceChartFrame>
    </View>
  );
}

const CHART_HEIGHT = 264;

/** Redraws only what shows the time. */
function RoundClock({
  market,
  isActive,
  children,
}: {
  market: UpOrDownMarket;
  isActive: boolean;
  children: (label: string, countdown: string) => ReactNode;
}) {
  const now = useRoundSeconds(market.candleEndTime, isActive);
  const { label, countdown } = getRoundPresentation(market, now);
  return children(label, countdown === null ? '' : formatTimer(countdown));
}

/** With as many decimals as the price itself has: what the two prices on screen are apart. */
function formatDistance(current: number | undefined, target: number | undefined): string | undefined {
  if (current === undefined || target === undefined) return undefined;
  const decimals = formatPrice(target).split('.')[1]?.length ?? 0;
  const shown = (price: number) => Number(price.toFixed(decimals));
  const distance = formatNumber(Math.abs(shown(current) - shown(target)), {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  });
  return `${current >= target ? '+' : '−'}$${distance}`;
}

const styles = StyleSheet.create((theme) => ({
  prices: { gap: theme.spacing.sm },
  header: { paddingHorizontal: theme.layout.pageGutter },
}));
