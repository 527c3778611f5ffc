import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatCompactCurrency } from '@/core/figures';
import { useMinute } from '@/core/markets/useMinute';
import { getGameStatusText, getSportsGameState } from '@/core/sports/gameState';
import { formatTeamScore } from '@/core/sports/gameTexts';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { SaveButton } from '@/features/cards/SaveButton';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { PressableCard } from '@/ui/display/PressableCard';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { formatKickoffTime } from '../gameDates';
import { getGameVolume } from '../hub/list/fixtures';
import type { SportsSide } from '../markets/outcomeTokens';
import { esportsGameLabel, esportsSideIndex, seriesWinner } from './scopes';
import { TeamRow } from './TeamRow';

interface EsportsMatchCardProps {
  game: HubGame;
  onPress(game: HubGame): void;
  /** Somebody backs a team to win the series. */
  onSelect(game: HubGame, market: SportsMarket, side: SportsSide): void;
  isSaved: boolean;
  onToggleSaved(game: HubGame): void;
}

/** One esports match: pressed as a whole it opens, pressed on a team's price it bets. */
export function EsportsMatchCard({ game, onPress, onSelect, isSaved, onToggleSaved }: EsportsMatchCardProps) {
  const { t } = useTranslation();
  const { gameTitle, tournament, bestOf } = game.esports ?? {};
  const winner = seriesWinner(game);
  const facts = [
    esportsGameLabel(gameTitle),
    bestOf && t('sports.esports.bestOf', 'Best of {{count}}', { count: bestOf }),
    tournament,
  ];
  const open = () => {
    haptics.press();
    onPress(game);
  };
  return (
    <PressableCard onPress={open} testID={`sports.esports.match.${game.gameId}`} style={styles.card}>
      <View style={styles.header}>
        <View style={styles.texts}>
          <Status game={game} />
          <Text variant="caption" numberOfLines={1}>
            {facts.filter(Boolean).join(' · ')}
          </Text>
        </View>
        <SaveButton
          isSaved={isSaved}
          onPress={() => onToggleSaved(game)}
          testID="sports.esports.save"
          style={styles.save}
        />
      </View>
      {(['home', 'away'] as const).map((side) => (
        <TeamRow
          key={side}
          team={game[`${side}Team`]}
          market={winner}
          outcomeIndex={esportsSideIndex(winner, side, game)}
          score={game.score ? formatTeamScore(game.score, side) : undefined}
          onSelect={(market, pick) => onSelect(game, market, pick)}
        />
      ))}
      <MarketsLink game={game} onPress={open} />
    </PressableCard>
  );
}

function Status({ game }: { game: HubGame }) {
  const { t } = useTranslation();
  const now = useMinute();
  const status = getGameStatusText(game, t);
  if (getSportsGameState(game) === 'live') return <LiveIndicator label={status} />;
  return (
    <Text variant="caption" fontWeight="semiBold" numberOfLines={1} style={styles.time}>
      {status || formatKickoffTime(game.gameTime, new Date(now))}
    </Text>
  );
}

/** Marks what is being played now. */
export function LiveIndicator({ label: status }: { label?: string }) {
  const { t } = useTranslation();
  const live = t('sports.common.live', 'Live');
  const label = status ?? live;
  return (
    <View
      accessible
      accessibilityRole="text"
      aria-label={label.startsWith(live) ? label : `${live} · ${label}`}
      style={styles.live}
      testID="sports.esports.live"
    >
      <View style={styles.dot} />
      <Text variant="caption" fontWeight="semiBold" numberOfLines={1} style={styles.liveText}>
        {label}
      </Text>
    </View>
  );
}

function MarketsLink({ game, onPress }: { game: HubGame; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const label = t('sports.esports.allMarkets', 'All markets');
  const volume = getGameVolume(game);
  return (
    <MotionPressable
      feedback="none"
      role="link"
      aria-label={`${game.homeTeam.name} vs ${game.awayTeam.name}, ${label}`}
      onPress={(press) => {
        press.stopPropagation();
        onPress();
      }}
      testID="sports.esports.markets"
      style={styles.link}
    >
      <Text variant="caption" fontWeight="semiBold" color="primary" style={styles.linkText}>
        {label}
      </Text>
      {volume > 0 && (
        <Text variant="caption" style={tabularFigures}>
          {t('prediction.card.volume', '{{amount}} vol', { amount: formatCompactCurrency(volume) })}
        </Text>
      )}
      <NativeIcon name="chevron-forward" size={16} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { padding: theme.layout.cardPadding, paddingBottom: 0, gap: theme.spacing.sm },
  header: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  texts: { flex: 1, minWidth: 0 },
  time: { color: theme.colors.typography, ...tabularFigures },
  live: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: theme.semanticColors.status.live },
  liveText: { color: theme.semanticColors.status.live, ...tabularFigures },
  save: {
    width: 44,
    height: 44,
    marginTop: -theme.spacing.sm,
    marginRight: -theme.spacing.md,
    alignItems: 'center',
    justifyContent: 'center',
  },
  link: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    borderTopWidth: 1,
    borderTopColor: theme.semanticColors.separator.subtle,
  },
  linkText: { flex: 1 },
}));
