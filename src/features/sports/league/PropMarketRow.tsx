import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MISSING } from '@/core/figures';
import { getEligibleComboPositionId, isComboEligible } from '@/core/markets/outcomes/comboEligibility';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { isFiniteNumber } from '@/core/records';
import type { SportsMarket } from '@/core/sports/hubGame';
import { ComboBadge, ComboSelectionGlyph } from '@/features/cards/outcomes/ComboMarks';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface PropMarketRowProps {
  market: SportsMarket;
  onPress(market: SportsMarket): void;
}

const formatWholePercent = (price: number | undefined): string =>
  isFiniteNumber(price) ? `${Math.round(price * 100)}%` : MISSING;

/** One bet on a player, with what each side is thought to be worth. */
export function PropMarketRow({ market, onPress }: PropMarketRowProps) {
  const { t } = useTranslation();
  const { down, primary } = useUnistyles().theme.colors;
  const { id, question, outcomes, outcomePrices, comboEligibility } = market;
  return (
    <MotionPressable
      feedback="row"
      // Screen readers and keyboards use the button instead: a control cannot hold others.
      accessible={false}
      tabIndex={-1}
      onPress={() => onPress(market)}
      testID={`sports.props.market.${id}`}
      style={styles.row}
    >
      <View style={styles.column}>
        <Text variant="caption" numberOfLines={2} style={styles.question}>
          {question}
        </Text>
        {isComboEligible(comboEligibility) && <ComboBadge compact />}
        <View style={styles.chips}>
          {outcomes.slice(0, 2).map((outcome, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: an outcome is its place; two may share a name.
            <View key={`${id}-${index}`} style={styles.chip} testID="sports.props.outcome">
              <View style={[styles.dot, { backgroundColor: index === 0 ? primary : down }]} />
              <Text
                variant="small"
                fontWeight="semiBold"
                color="secondary"
                numberOfLines={1}
                style={styles.name}
              >
                {sayOutcome(outcome, t)}
              </Text>
              <Text variant="small" fontWeight="semiBold" style={tabularFigures}>
                {formatWholePercent(outcomePrices[index])}
              </Text>
              {getEligibleComboPositionId(comboEligibility, index) && <ComboSelectionGlyph />}
            </View>
          ))}
        </View>
      </View>
      <Button
        variant="softPrimary"
        size="extrasmall"
        accessibilityLabel={t('trader.position.open', 'Open {{title}}', { title: question })}
        onPress={(press) => {
          press.stopPropagation();
          onPress(market);
        }}
        testID="sports.props.open"
      >
        {t('sports.props.open', 'Open')}
      </Button>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
  },
  column: { flex: 1, minWidth: 0, gap: theme.spacing.sm },
  question: { color: theme.colors.typography },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: '100%',
    minHeight: 28,
    gap: 6,
    paddingHorizontal: theme.spacing.sm,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
  name: { flexShrink: 1 },
}));
