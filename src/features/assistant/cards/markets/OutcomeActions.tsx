import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type {
  AssistantMarketArtifact,
  AssistantOutcome,
} from '@/core/predictions/assistant/assistantRecords';
import { getMultiOutcomeAccent } from '@/features/cards/ambience';
import { sideOf } from '@/features/cards/outcomeItems';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { useArtifactClock } from '../artifactClock';
import type { CardTrading } from '../cardCallbacks';
import { formatArtifactPercent } from '../pieces/artifactFormats';
import { describeOutcomeTrade, getOutcomeTrade } from './outcomeTrade';

interface OutcomeActionsProps extends CardTrading {
  market: AssistantMarketArtifact;
  /** Names the market within its message. */
  sourceId: string;
  /** Two outcomes at most. */
  compact?: boolean;
}

/** A market's outcomes, each a button that buys it. */
export function OutcomeActions({ market, sourceId, compact = false, ...trading }: OutcomeActionsProps) {
  const hasLargeText = useHasLargeText();
  return (
    <View style={[styles.row, hasLargeText && styles.stack]}>
      {market.outcomes.slice(0, compact ? 2 : 4).map((outcome, place) => (
        <OutcomeAction
          key={`${outcome.outcomeIndex}:${outcome.label}`}
          {...{ market, sourceId, outcome, place, trading }}
        />
      ))}
    </View>
  );
}

interface OutcomeActionProps extends Pick<OutcomeActionsProps, 'market' | 'sourceId'> {
  outcome: AssistantOutcome;
  place: number;
  trading: CardTrading;
}

function OutcomeAction({ market, sourceId, outcome, place, trading }: OutcomeActionProps) {
  const { t } = useTranslation();
  const { text } = useUnistyles().theme.semanticColors;
  const { price, outcomeIndex } = outcome;
  const label = sayOutcome(outcome.label, t);
  const side = outcomeIndex === 1 ? 'NO' : 'YES';
  const trade = getOutcomeTrade(market, side, sourceId, trading, useArtifactClock());
  const { isPending, selection } = trade;
  const chance = formatArtifactPercent(price);
  const tone = sideOf(outcome);
  return (
    <MotionPressable
      accessibilityRole="button"
      {...describeOutcomeTrade(trade, { outcome: label, chance, market: market.title }, t)}
      disabled={!selection}
      onPress={() => selection && trading.onStartTrade(selection, trade.sourceId)}
      style={[styles.outcome, styles.tint(tone)]}
      testID={`assistant.outcome.${side}`}
    >
      <View style={styles.line}>
        {!tone && <View style={[styles.swatch, { backgroundColor: getMultiOutcomeAccent(place) }]} />}
        <Text variant="caption" color="secondary" numberOfLines={1} style={styles.label}>
          {isPending
            ? t('assistant.outcome.checkLabel', 'Check {{outcome}}', { outcome: label })
            : selection
              ? t('assistant.outcome.buyLabel', 'Buy {{outcome}}', { outcome: label })
              : label}
        </Text>
      </View>
      <View style={styles.line}>
        <Text variant="body" fontWeight="bold" style={styles.chance(tone)}>
          {chance}
        </Text>
        {selection && <NativeIcon sf="arrow.up.right" name="arrow-up" size={13} color={text.primary} />}
      </View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => {
  const inks = { positive: theme.colors.predictionYes, negative: theme.colors.predictionNo };
  const grounds = { positive: theme.colors.successSoft, negative: theme.colors.dangerSoft };
  type Tone = keyof typeof inks | undefined;
  return {
    row: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
    stack: { flexDirection: 'column', flexWrap: 'nowrap' },
    outcome: {
      flexGrow: 1,
      flexShrink: 1,
      // Two to a row.
      flexBasis: '40%',
      minWidth: 0,
      minHeight: theme.layout.controlMinHeight,
      justifyContent: 'center',
      paddingHorizontal: theme.spacing.md,
      paddingVertical: theme.spacing.sm,
      borderRadius: theme.radius.md,
      borderCurve: 'continuous',
    },
    tint: (tone: Tone) => ({
      backgroundColor: tone ? grounds[tone] : theme.colors.surface2,
    }),
    line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    swatch: { width: 3, height: 12, borderRadius: 1.5 },
    label: { flexShrink: 1 },
    chance: (tone: Tone) => ({ ...tabularFigures, color: tone ? inks[tone] : theme.colors.typography }),
  };
});
