import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatChance } from '@/core/figures';
import { isComboEligible } from '@/core/markets/outcomes/comboEligibility';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { SportsMarket } from '@/core/sports/hubGame';
import { ComboBadge } from '@/features/cards/outcomes/ComboMarks';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface FuturesCardProps {
  market: SportsMarket;
  isExpanded: boolean;
  onToggle(): void;
  /** Opens the market. */
  onPress(market: SportsMarket): void;
}

/** The market's own page has the rest. */
const OUTCOMES_SHOWN = 3;

/** A question that no single game decides, such as who wins the season. Folds open to its chances. */
export function FuturesCard({ market, isExpanded, onToggle, onPress }: FuturesCardProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { question, outcomes, outcomePrices } = market;
  return (
    <Surface style={styles.card} testID={`sports.futures.${market.id}`}>
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityLabel={question}
        accessibilityState={{ expanded: isExpanded }}
        onPress={() => {
          haptics.select();
          onToggle();
        }}
        testID="sports.futures.toggle"
        style={styles.header}
      >
        <View style={styles.badge}>
          <NativeIcon name="trophy-outline" size={18} color={colors.secondaryText} />
        </View>
        <View style={styles.title}>
          <Text variant="body" fontWeight="semiBold" numberOfLines={3}>
            {question}
          </Text>
          {isComboEligible(market) && <ComboBadge compact />}
        </View>
        <NativeIcon
          name={isExpanded ? 'chevron-up' : 'chevron-down'}
          size={18}
          color={colors.secondaryText}
        />
      </MotionPressable>
      {isExpanded && (
        <View style={styles.details}>
          {outcomes.slice(0, OUTCOMES_SHOWN).map((outcome, index) => (
            <View key={outcome} style={styles.outcome}>
              <Text variant="bodySmall" color="secondary" numberOfLines={1} style={styles.name}>
                {sayOutcome(outcome, t)}
              </Text>
              <Text variant="bodySmall" fontWeight="semiBold" style={tabularFigures}>
                {formatChance(outcomePrices[index])}
              </Text>
            </View>
          ))}
          <Button
            variant="secondary"
            size="small"
            onPress={() => onPress(market)}
            testID="sports.futures.open"
          >
            {t('sports.futures.open', 'Open market')}
          </Button>
        </View>
      )}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { overflow: 'hidden' },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
  },
  badge: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  title: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
  details: {
    gap: theme.spacing.md,
    paddingHorizontal: theme.layout.cardPadding,
    paddingBottom: theme.layout.cardPadding,
  },
  outcome: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  name: { flex: 1 },
}));
