import { View } from 'react-native';
import { Button } from '@/ui/controls/Button';
import { haptics } from '@/ui/haptics';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { WelcomeMarketView, WelcomeOutcomeView, WelcomeSelection } from '../welcomeViews';
import { Note, useIsLargeType, useOutcomeColor, WelcomeMarketImage } from './WelcomePieces';
import { welcomeStyles as styles } from './welcomeStyles';

interface MarketsStageProps {
  budget: string;
  hasCredit: boolean;
  markets: readonly WelcomeMarketView[];
  onSelect: (selection: WelcomeSelection) => void;
  onRules: (market: WelcomeMarketView) => void;
}

/** The questions to choose from. */
export function MarketsStage({ budget, hasCredit, markets, onSelect, onRules }: MarketsStageProps) {
  const isLargeType = useIsLargeType();
  return (
    <>
      <Text variant="bodySmall" color="secondary">
        {hasCredit
          ? `Choose Yes or No using your existing $${budget} Nuvra credit.`
          : `Choose Yes or No. Nuvra covers your first $${budget}, and you’ll review it before buying.`}
      </Text>
      {markets.map((market) => (
        <View key={market.id} style={styles.card}>
          <View style={[styles.heading, isLargeType && styles.stackedHeading]}>
            <WelcomeMarketImage market={market} />
            <View style={styles.headingText}>
              <Text variant="caption" fontWeight="medium">
                {market.category}
              </Text>
              <Text variant="caption" color="secondary">
                {market.closes}
              </Text>
            </View>
          </View>
          <Text variant="body" fontWeight="medium">
            {market.question}
          </Text>
          <View style={[styles.choices, isLargeType && styles.stackedChoices]}>
            {market.outcomes.map((outcome) => (
              <Choice
                key={outcome.id}
                market={market}
                outcome={outcome}
                isStacked={isLargeType}
                onPress={() => onSelect({ market, outcome })}
              />
            ))}
          </View>
          <Button
            variant="ghost"
            size="small"
            rightIcon={{ name: 'arrow-forward', size: 16 }}
            accessibilityLabel={`Read rules: ${market.question}`}
            onPress={() => onRules(market)}
            style={styles.rulesLink}
            testID={`welcome.rules.${market.id}`}
          >
            How this is decided
          </Button>
        </View>
      ))}
      <Note text="Prices are indicative. Closing time is when trading ends. The final result may be confirmed later." />
    </>
  );
}

function Choice({
  market,
  outcome,
  isStacked,
  onPress,
}: WelcomeSelection & { isStacked: boolean; onPress: () => void }) {
  const color = useOutcomeColor()(outcome.id);
  return (
    <MotionPressable
      feedback="control"
      accessibilityRole="button"
      accessibilityLabel={`${outcome.label}, ${outcome.priceLabel} per share. ${market.question}`}
      accessibilityHint="Opens your review. Nothing is bought yet."
      onPress={() => {
        haptics.select();
        onPress();
      }}
      style={[styles.choice, isStacked && styles.stackedChoice]}
      testID={`welcome.pick.${market.id}.${outcome.id}`}
    >
      <Text variant="body" fontWeight="semiBold" style={{ color }}>
        {outcome.label}
      </Text>
      <Price outcome={outcome} color={color} />
    </MotionPressable>
  );
}

const Price = ({ outcome, color }: { outcome: WelcomeOutcomeView; color: string }) => (
  <Text variant="caption" color="secondary">
    <Text variant="bodySmall" fontWeight="medium" style={[styles.figures, { color }]}>
      {outcome.priceLabel}
    </Text>
    {' per share'}
  </Text>
);
