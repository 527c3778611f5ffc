import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import type { WelcomeReceipt, WelcomeSelection } from '../welcomeViews';
import { Fact, MarketHeading, Note, Separator, useOutcomeColor } from './WelcomePieces';
import { welcomeStyles as styles } from './welcomeStyles';

interface ResultStageProps {
  selection: WelcomeSelection;
  receipt: WelcomeReceipt;
  /** The news of it, rather than a look at what is held. */
  isNews: boolean;
}

/** What was bought. */
export function ResultStage({ selection: { market, outcome }, receipt, isNews }: ResultStageProps) {
  const { colors, sizes } = useUnistyles().theme;
  const color = useOutcomeColor()(outcome.id);
  return (
    <>
      {isNews && (
        <>
          <View style={styles.seal}>
            <NativeIcon name="checkmark" size={sizes.iconLg} color={colors.success} />
          </View>
          <View aria-live="polite">
            <Text variant="title" accessibilityRole="header">
              Prediction confirmed
            </Text>
          </View>
        </>
      )}
      <MarketHeading market={market} />
      <View style={styles.card} testID="welcome.receipt">
        <Fact strong label="Shares" value={`${receipt.shares} ${outcome.label}`} valueColor={color} />
        <Fact strong label={`Payout if ${outcome.label} wins`} value={receipt.payoutIfCorrect} />
        <Separator />
        <Fact label="Order value" value={receipt.spent} />
        <Fact label="Average price" value={receipt.averagePrice} />
      </View>
      <Note text="Payout includes your stake. A losing pick pays $0." />
    </>
  );
}
