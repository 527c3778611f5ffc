import { View } from 'react-native';
import { Text } from '@/ui/text/Text';
import type { WelcomeMarketView } from '../welcomeViews';
import { Fact, MarketHeading, Note, Separator } from './WelcomePieces';
import { welcomeStyles as styles } from './welcomeStyles';

/** How a market is decided. */
export function RulesStage({ market }: { market: WelcomeMarketView }) {
  return (
    <>
      <MarketHeading market={market} />
      <View style={styles.card}>
        <Text variant="body" fontWeight="semiBold" accessibilityRole="header">
          What counts as Yes?
        </Text>
        <Text variant="bodySmall">{market.rules}</Text>
        <Separator />
        <Fact label="Resolution source" value={market.source} />
        <Fact label="Trading closes" value={market.closes} />
      </View>
      <Note text="The official result decides the outcome. Closing time and resolution time can be different." />
    </>
  );
}
