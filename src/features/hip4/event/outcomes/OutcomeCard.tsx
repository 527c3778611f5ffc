import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatUsd } from '@/core/figures';
import { ChanceTrack } from '@/features/cards/outcomes/OutcomeFigures';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Card } from '@/ui/display/Card';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { formatProbability } from '../eventTexts';
import { PriceFlash } from '../hero/PriceFlash';

export interface OutcomeCardOutcome {
  id: string;
  label: string;
  probability: number;
  /** What a dollar pays if it comes true; 0 when unknown. */
  price: number;
  color?: string;
}

interface OutcomeCardProps {
  outcome: OutcomeCardOutcome;
  /** The likeliest of all. */
  isWinning: boolean;
  isSelected: boolean;
  /** How it was decided; it can't be bought any more. */
  result?: string;
  onSelect(): void;
  onOrderBookPress(): void;
}

const STAKE = 10;

/** One of an event's outcomes: a press chooses it for the buttons below. */
export function OutcomeCard({
  outcome,
  isWinning,
  isSelected,
  result,
  onSelect,
  onOrderBookPress,
}: OutcomeCardProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { id, label, probability, price, color } = outcome;
  const chance = formatProbability(probability);
  const payout =
    price > 0 &&
    t('hip4.outcome.pays', '{{stake}} pays {{payout}}', {
      stake: `$${STAKE}`,
      payout: formatUsd(STAKE * price),
    });
  const notes = [isWinning && t('hip4.outcome.leading', 'Most likely'), payout].filter(Boolean);
  return (
    <Card testID={`hip4.outcome.${id}.card`} style={[styles.card, isSelected && styles.selected]}>
      <MotionPressable
        feedback="row"
        role="button"
        aria-label={t('hip4.outcome.label', '{{label}}, {{chance}} chance', { label, chance })}
        accessibilityState={{ selected: isSelected }}
        onPress={onSelect}
        testID={`hip4.outcome.${id}`}
        style={styles.outcome}
      >
        <View style={styles.heading}>
          <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={2} style={styles.label}>
            {label}
          </Text>
          <PriceFlash value={probability} enabled={result === undefined} style={styles.chance}>
            <Text variant="body" fontWeight="bold" style={styles.figures}>
              {chance}
            </Text>
          </PriceFlash>
        </View>
        <ChanceTrack share={probability} color={color} />
        <Text variant="caption" numberOfLines={2} style={styles.figures}>
          {result ?? notes.join(' · ')}
        </Text>
      </MotionPressable>
      <MotionPressable
        role="button"
        aria-label={t('hip4.outcome.book', 'Order book of {{label}}', { label })}
        onPress={onOrderBookPress}
        testID={`hip4.outcome.${id}.book`}
        style={styles.book}
      >
        <NativeIcon name="layers-outline" size={18} color={colors.secondaryText} />
      </MotionPressable>
    </Card>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.lg,
    paddingVertical: theme.spacing.md,
    borderWidth: 1.5,
    borderColor: 'transparent',
  },
  selected: { borderColor: theme.colors.primary },
  outcome: { flex: 1, minWidth: 0, minHeight: 44, justifyContent: 'center', gap: theme.spacing.sm },
  heading: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  label: { flex: 1, minWidth: 0 },
  chance: { paddingHorizontal: theme.spacing.xs },
  figures: { ...tabularFigures },
  book: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
