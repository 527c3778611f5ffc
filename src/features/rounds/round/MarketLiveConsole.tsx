import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { UpOrDownLiveBet } from '../live/liveBet';
import { SIDES } from '../orders/sides';
import { getSideMark, tradeCents, tradeUsd } from './bar/tradeTexts';

const MOST_SHOWN = 8;

/** The bets that other people are placing on the round. */
export function MarketLiveConsole({ bets }: { bets: readonly UpOrDownLiveBet[] }) {
  const { t } = useTranslation();
  return (
    <View style={styles.console} testID="upOrDown.liveBets">
      <Text variant="bodySmall" fontWeight="semiBold" accessibilityRole="header">
        {t('upOrDown.live.title', 'Live bets')}
      </Text>
      {bets.length === 0 && (
        <Text variant="caption" color="secondary">
          {t('upOrDown.live.none', 'Bets on this round show here as they are placed.')}
        </Text>
      )}
      {bets.slice(0, MOST_SHOWN).map((bet) => (
        <LiveBet key={bet.id} bet={bet} />
      ))}
    </View>
  );
}

function LiveBet({ bet: { side, amount, price, user } }: { bet: UpOrDownLiveBet }) {
  const { colors } = useUnistyles().theme;
  const known = SIDES.find((one) => one === side.toUpperCase());
  const color = known === 'UP' ? colors.up : colors.down;
  return (
    <View style={styles.bet}>
      <Text variant="caption" numberOfLines={1} style={styles.name}>
        {user.displayName}
      </Text>
      <Text variant="caption" fontWeight="semiBold" style={[tabularFigures, { color }]}>
        {[
          known ? getSideMark(known) : side,
          amount !== undefined && tradeUsd(amount),
          price !== undefined && tradeCents(price),
        ]
          .filter(Boolean)
          .join(' · ')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  console: { gap: theme.spacing.sm, paddingHorizontal: theme.layout.pageGutter },
  bet: { flexDirection: 'row', justifyContent: 'space-between', gap: theme.spacing.md },
  name: { flex: 1 },
}));
