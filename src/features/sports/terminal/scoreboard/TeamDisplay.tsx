import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SportsTeam } from '@/core/sports/hubGame';
import { getTeamAccentColor } from '@/core/sports/teamColors';
import { SportsCrest } from '@/features/cards/teams/SportsCrest';
import { isLightColor } from '@/ui/keyboard/contrast';
import { Text } from '@/ui/text/Text';
import { getCompactTeamName } from '../../markets/quickBet';

/** A side of the scoreboard: crest, name, and how its season went. */
export function TeamDisplay({ team }: { team: SportsTeam }) {
  const record = team.record?.trim();
  return (
    <View style={styles.column} testID="sports.scoreboard.team">
      <SportsCrest team={team} size={CREST} mark={<Mark team={team} />} />
      <Text
        variant="small"
        fontWeight="semiBold"
        align="center"
        numberOfLines={2}
        accessibilityLabel={team.name}
        style={styles.name}
      >
        {getCompactTeamName(team.name)}
      </Text>
      {record ? (
        <Text variant="small" color="secondary" numberOfLines={1}>
          {record}
        </Text>
      ) : null}
    </View>
  );
}

const CREST = 56;
/** More letters need smaller type. */
const LARGE_MARK = 3;

function Mark({ team }: { team: SportsTeam }) {
  const { colors } = useUnistyles().theme;
  const text = team.abbreviation?.trim().toUpperCase() || team.name;
  const accent = getTeamAccentColor(team, colors.typography);
  const isReadable = isLightColor(accent) !== isLightColor(colors.background);
  return (
    <Text
      variant="heading"
      fontWeight="bold"
      numberOfLines={1}
      allowFontScaling={false}
      style={[{ color: isReadable ? accent : colors.typography }, text.length > LARGE_MARK && SMALL_MARK]}
    >
      {text}
    </Text>
  );
}

const SMALL_MARK = { fontSize: 15, lineHeight: 20 };

const styles = StyleSheet.create((theme) => ({
  column: { flex: 1, minWidth: 0, alignItems: 'center', gap: theme.spacing.xs },
  name: { marginTop: theme.spacing.xs },
}));
