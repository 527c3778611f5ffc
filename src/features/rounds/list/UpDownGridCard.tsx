import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useShallow } from 'zustand/react/shallow';
import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import { useUpOrDownStore } from '@/core/rounds/roundStore';
import { SaveButton } from '@/features/cards/SaveButton';
import { PressableCard } from '@/ui/display/PressableCard';
import { TokenImage } from '@/ui/display/TokenImage';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { formatPrice } from '../chart/priceTexts';
import { useRoundSeconds } from '../chart/useRoundSeconds';
import { getFreshestRound } from '../orders/freshestRound';
import { hasMarketStarted } from '../orders/roundOrder';
import { getRoundPresentation } from '../rail/roundPresentation';
import { formatTimer } from '../rail/roundTexts';
import { RoundQuotes } from './RoundQuotes';
import { RoundSparkline } from './RoundSparkline';
import { getShownRound, type RoundSeries } from './roundSeries';
import { getTimeframeLabel } from './useUpOrDownBookmarks';

interface UpDownGridCardProps {
  series: RoundSeries;
  /** The list is on screen: time and prices move. */
  isActive: boolean;
  isSaved: boolean;
  onToggleSaved: (round: UpOrDownMarket) => void;
  onPress: (round: UpOrDownMarket) => void;
  /** A bet on one side, in one press. */
  onBet: (round: UpOrDownMarket, side: UpOrDownSide) => void;
}

/** The round of a series that runs now: pressed as a whole it opens, pressed on a side it bets. */
export function UpDownGridCard({
  series,
  isActive,
  isSaved,
  onToggleSaved,
  onPress,
  onBet,
}: UpDownGridCardProps) {
  const { t } = useTranslation();
  const { asset, assetName, icon, timeframe } = series;
  const now = useRoundSeconds(series.rounds.at(-1)?.candleEndTime, isActive);
  const round = useShownRound(series, now);
  if (!round) return null;

  const { label, countdown } = getRoundPresentation(round, now);
  const name = assetName || asset;
  const open = () => {
    haptics.press();
    onPress(round);
  };
  return (
    <PressableCard onPress={open} testID={`upOrDown.card.${series.id}`} style={styles.card}>
      <View style={styles.header}>
        <TokenImage symbol={asset} logoURI={icon} size={36} verified={false} />
        <MotionPressable
          feedback="none"
          role="link"
          aria-label={t('upOrDown.card.open', '{{name}} up or down, {{timeframe}}', {
            name,
            timeframe: getTimeframeLabel(timeframe),
          })}
          onPress={open}
          style={styles.name}
        >
          <Text variant="body" fontWeight="semiBold">
            {name}
          </Text>
          <Text variant="caption" color="secondary">
            {getTimeframeLabel(timeframe)}
          </Text>
        </MotionPressable>
        <View style={styles.end}>
          <View style={styles.time}>
            {countdown !== null && (
              <Text variant="body" fontWeight="semiBold" style={tabularFigures}>
                {formatTimer(countdown)}
              </Text>
            )}
            <Text variant="caption" color="secondary">
              {label}
            </Text>
          </View>
          <SaveButton
            isSaved={isSaved}
            onPress={() => onToggleSaved(round)}
            hitSlop={8}
            testID="upOrDown.card.save"
            style={styles.save}
          />
        </View>
      </View>
      <RoundFigures round={round} now={now} isActive={isActive} />
      <RoundQuotes round={round} name={name} onBet={(side) => onBet(round, side)} />
    </PressableCard>
  );
}

function useShownRound({ rounds }: RoundSeries, now: number): UpOrDownMarket | undefined {
  return useUpOrDownStore(
    useShallow((state) =>
      getShownRound(
        rounds.map((round) => getFreshestRound(round, state)),
        now,
      ),
    ),
  );
}

/** Where the price stands, and where it has to be. */
function RoundFigures({ round, now, isActive }: { round: UpOrDownMarket; now: number; isActive: boolean }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const price = useCoinPrice(round);
  const target = round.targetPrice ?? round.openPrice;
  const isCompared = price !== undefined && target !== undefined;
  const isAbove = isCompared && price >= target;
  const color = isAbove ? colors.up : colors.down;
  return (
    <View style={styles.figures}>
      <View>
        <Text variant="body" fontWeight="bold" style={[tabularFigures, isCompared && { color }]}>
          {`${isCompared ? (isAbove ? '↑ ' : '↓ ') : ''}${price === undefined ? '—' : `$${formatPrice(price)}`}`}
        </Text>
        <Text variant="caption" color="secondary" style={tabularFigures}>
          {target === undefined && !hasMarketStarted(round, now)
            ? t('upOrDown.card.targetLater', 'Price to beat: set at the start')
            : t('upOrDown.card.target', 'To beat: {{price}}', {
                price: target === undefined ? '—' : `$${formatPrice(target)}`,
              })}
        </Text>
      </View>
      <RoundSparkline round={round} target={target} color={color} isActive={isActive} />
    </View>
  );
}

/** The price that will decide the round; where the channel does not tell it, the coin's own. */
function useCoinPrice({ slug, binancePair = '', currentPrice }: UpOrDownMarket): number | undefined {
  const markPrice = useUpOrDownStore(({ isWebSocketConnected, markets, markPrices }) =>
    isWebSocketConnected && markets[slug]?.currentPrice === undefined
      ? markPrices[binancePair]?.price
      : undefined,
  );
  return markPrice ?? currentPrice;
}

const styles = StyleSheet.create((theme) => ({
  card: { padding: theme.layout.cardPadding, gap: theme.layout.cardGap },
  // Large text takes a second line. On a phone it would not, if the name could grow.
  header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: theme.spacing.md },
  name: { flexShrink: 1 },
  end: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md, marginLeft: 'auto' },
  save: { width: 28, height: 40, alignItems: 'center', justifyContent: 'center', marginRight: -4 },
  time: { alignItems: 'flex-end' },
  figures: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: theme.spacing.sm,
  },
}));
