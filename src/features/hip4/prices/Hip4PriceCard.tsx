import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hip4EventToUnifiedEvent } from '@/core/hyperliquid/catalog/hip4UnifiedEvent';
import { useCandles } from '@/core/hyperliquid/marketData/queries';
import { onOutcomePress } from '@/features/cards/buyPayload';
import { CompactMarketCard } from '@/features/cards/CompactMarketCard';
import { formatPrice } from '@/features/rounds/chart/priceTexts';
import { openEvent } from '@/frame/routes/openMarket';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { MarketSparkline } from './MarketSparkline';
import {
  formatHip4Level,
  getHip4SparklinePoints,
  type Hip4PriceMarket,
  hip4PriceKindLabel,
  hip4UnderlyingLabel,
} from './priceMarket';
import { useHip4ReferenceMark } from './useHip4ReferenceMark';

interface Hip4PriceCardProps {
  item: Hip4PriceMarket;
  /** The card is in view: its price moves. */
  isActive: boolean;
}

/** A market card that also shows what its underlying costs now. */
export function Hip4PriceCard({ item, isActive }: Hip4PriceCardProps) {
  return (
    <CompactMarketCard
      event={hip4EventToUnifiedEvent(item.event)}
      index={0}
      liveEnabled={isActive}
      onPress={openEvent}
      onOutcomePress={onOutcomePress}
    >
      <PriceStrip market={item} isActive={isActive} />
    </CompactMarketCard>
  );
}

/** The last hour, minute by minute. */
const INTERVAL = '1m';

function PriceStrip({ market, isActive }: { market: Hip4PriceMarket; isActive: boolean }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { underlying, kind, targets } = market;
  const mark = useHip4ReferenceMark(underlying, isActive);
  // What was drawn stays while another screen covers the card.
  const { data: candles } = useCandles(isActive ? underlying : null, INTERVAL, { keepPreviousData: true });
  const points = getHip4SparklinePoints(candles, underlying, INTERVAL);
  const hasFallen = (points.at(-1)?.price ?? 0) < (points[0]?.price ?? 0);
  const symbol = hip4UnderlyingLabel(underlying);
  return (
    <View style={styles.strip}>
      <Figure
        label={t('hip4.prices.now', '{{symbol}} now', { symbol })}
        value={
          mark === null ? '--' : mark >= LARGE ? formatHip4Level(Math.round(mark)) : `$${formatPrice(mark)}`
        }
      />
      <Figure label={hip4PriceKindLabel(kind)} value={describeTargets(targets)} />
      <View style={styles.sparkline}>
        <MarketSparkline
          points={points}
          color={hasFallen ? colors.down : colors.up}
          label={t('hip4.prices.lastHour', '{{symbol}} in the last hour', { symbol })}
        />
      </View>
    </View>
  );
}

/** Cents say nothing about a price of this size. */
const LARGE = 10_000;

/** "$119,000"; or the outer edges of ranges: "$3,800–$4,000", "$117.5K–$120K". */
export function describeTargets(targets: readonly number[]): string {
  const [lowest = 0] = targets;
  const highest = targets.at(-1) ?? lowest;
  if (highest === lowest) return formatHip4Level(lowest);
  const isShort = [lowest, highest].every((edge) => edge >= LARGE && edge % 10 === 0);
  return [lowest, highest]
    .map((edge) => (isShort ? `${formatHip4Level(edge / 1000)}K` : formatHip4Level(edge)))
    .join('–');
}

function Figure({ label, value }: { label: string; value: string }) {
  return (
    <View>
      <Text variant="small" color="secondary">
        {label}
      </Text>
      <Text variant="bodySmall" fontWeight="semiBold" style={styles.figure}>
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  strip: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.spacing.md },
  figure: tabularFigures,
  sparkline: { marginLeft: 'auto' },
}));
