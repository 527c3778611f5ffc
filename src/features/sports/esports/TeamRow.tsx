import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SportsMarket, SportsTeam } from '@/core/sports/hubGame';
import { SportsCrest } from '@/features/cards/teams/SportsCrest';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { NUVRA_TYPE_SIZE } from '@/ui/theme/tokens';
import type { SportsSide } from '../markets/outcomeTokens';
import { type EsportsPriceFormat, esportsPriceLabel, formatReturn, spokenQuote } from './quotes';
import { esportsTeamOutcomeIndex } from './scopes';
import { useOutcomeAsk } from './tokenQuotes';

interface TeamRowProps {
  team: SportsTeam;
  /** Its outcomes are the teams. */
  market?: SportsMarket;
  /** Which of them is this team. By its whole name unless somebody knows better. */
  outcomeIndex?: number;
  score?: string;
  priceFormat?: EsportsPriceFormat;
  onSelect(market: SportsMarket, side: SportsSide): void;
}

/** A team of a match, and what it costs to back it. */
export function TeamRow({
  team,
  market,
  outcomeIndex: index = esportsTeamOutcomeIndex(market, team.name),
  score,
  priceFormat = 'cents',
  onSelect,
}: TeamRowProps) {
  const { teamMarkSize } = useUnistyles().theme.layout;
  const { name, abbreviation } = team;
  const ask = useOutcomeAsk(market, index);
  const price = ask === null ? '—' : priceFormat === 'return' ? formatReturn(ask) : esportsPriceLabel(ask);
  return (
    <View style={styles.row}>
      <SportsCrest team={{ ...team, abbreviation: abbreviation || name.slice(0, 2) }} size={teamMarkSize} />
      <Text variant="bodySmall" fontSize={NUVRA_TYPE_SIZE.marketTeam} numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      {score !== undefined && (
        <Text variant="bodyLarge" align="center" style={styles.score}>
          {score}
        </Text>
      )}
      <Button
        variant="quote"
        size="small"
        disabled={ask === null || index > 1}
        accessibilityLabel={spokenQuote(name, ask)}
        onPress={(press) => {
          // The card under it would open the match.
          press.stopPropagation();
          if (market) onSelect(market, index === 1 ? 'NO' : 'YES');
        }}
        hapticFeedback
        testID="sports.esports.quote"
      >
        {price}
      </Button>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  name: { flex: 1, minWidth: 0 },
  score: { width: 28, ...tabularFigures },
}));
