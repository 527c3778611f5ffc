import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useShallow } from 'zustand/react/shallow';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { useLiveParsedOutcomes } from '@/core/realtime/liveOdds/useLiveOdds';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getMultiOutcomeAccent } from './ambience';
import { hasDistinctOutcomeImages } from './outcomeImages';
import { buildOutcomeItems, sideOf } from './outcomeItems';
import { MarketOutcomeRail } from './outcomes/MarketOutcomeRail';
import { MarketSplitBar } from './outcomes/MarketSplitBar';
import { withLiveMoves } from './outcomes/priceMoves';

interface CompactMarketCardOutcomesProps {
  /** The outcomes that are shown, in their order on the card. */
  outcomes: readonly ParsedOutcome[];
  markets: readonly UnifiedMarket[];
  /** One-day moves by outcome id, as of the prices in `outcomes`. */
  changes: ReadonlyMap<string, number | null>;
  onOutcomePress?: (outcome: ParsedOutcome) => void;
  onDetails?: () => void;
  live?: boolean;
}

const SPLIT = 'prediction.marketCard.split';
/** The live middles of two books need not sum to exactly 1. */
const MOST_FOR_ONE_BAR = 1.05;

/**
 * A card's chances, split bar and outcome buttons. The only part of a card that is drawn again when a price moves,
 * and only for its own prices.
 */
export function CompactMarketCardOutcomes({
  outcomes,
  markets,
  changes,
  onOutcomePress,
  onDetails,
  live = true,
}: CompactMarketCardOutcomesProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const current = useLiveParsedOutcomes(outcomes, 'mid', live);
  const decided = useLiveOddsStore(
    useShallow(({ resolutions }) =>
      outcomes.flatMap(({ tokenId }) => (tokenId && resolutions.has(tokenId) ? [tokenId] : [])),
    ),
  );
  if (outcomes.length === 0) {
    return (
      <Text variant="caption" style={styles.unpriced}>
        {t('prediction.card.unpriced', 'No prices yet')}
      </Text>
    );
  }
  const sideColors = { positive: colors.predictionYes, negative: colors.predictionNo };
  const sum = current.reduce((total, { probability }) => total + probability, 0);
  // "Above $114,000" and "Above $117,000" can both come true: each then has a bar of its own.
  const isIndependent = sum > MOST_FOR_ONE_BAR;
  const colorOf = (outcome: ParsedOutcome, index: number) => {
    const side = sideOf(outcome);
    return side ? sideColors[side] : getMultiOutcomeAccent(index, outcome.color);
  };
  const showImages = hasDistinctOutcomeImages(outcomes);
  const items = buildOutcomeItems({
    outcomes: current,
    markets,
    changes: withLiveMoves(changes, outcomes, current),
    decided: new Set(decided),
    onOutcomePress,
    onDetails,
    colorOf,
    t,
  });
  const segments = current.map((outcome, index) => ({
    key: placeOf(index),
    weight: outcome.probability,
    color: colorOf(outcome, index),
  }));
  /** What a bar leaves to everything that is not shown. */
  const restOf = (shown: number) => ({
    key: 'rest',
    weight: shown < 0.98 ? 1 - shown : 0,
    color: colors.surface3,
  });
  return (
    <>
      <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.split}>
        <View style={styles.legend}>
          {items.map(({ tone, color, probability }, index) => (
            // Accents are made for surfaces; as text they would be too pale on white.
            <Text
              key={placeOf(index)}
              variant="caption"
              color="primary"
              fontWeight="bold"
              style={[styles.chance, isIndependent && styles.column, tone && { color }]}
            >
              {probability}
            </Text>
          ))}
        </View>
        <View style={styles.bars}>
          {isIndependent ? (
            segments.map((segment) => (
              <View key={segment.key} style={styles.column}>
                <MarketSplitBar testID={SPLIT} segments={[segment, restOf(segment.weight)]} />
              </View>
            ))
          ) : (
            <View style={styles.column}>
              <MarketSplitBar testID={SPLIT} segments={[...segments, restOf(sum)]} />
            </View>
          )}
        </View>
      </View>
      <MarketOutcomeRail
        compact
        change="stacked"
        items={items.map((item, index) => ({
          ...item,
          key: placeOf(index),
          // The tint already says which side a Yes or a No is.
          color: item.tone ? undefined : item.color,
          imageUrl: showImages ? outcomes[index]?.imageUrl : undefined,
        }))}
      />
    </>
  );
}

const PLACES = ['first', 'second', 'third'];
/** Outcomes are known by their place: a recycled card then fills its buttons anew instead of making others. */
const placeOf = (index: number): string => PLACES[index] ?? String(index);

const styles = StyleSheet.create((theme) => ({
  split: { gap: theme.spacing.xs },
  legend: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: theme.spacing.sm,
    minHeight: 18,
  },
  bars: { flexDirection: 'row', gap: theme.spacing.sm },
  column: { flex: 1 },
  chance: { ...tabularFigures },
  unpriced: { minHeight: 44 },
}));
