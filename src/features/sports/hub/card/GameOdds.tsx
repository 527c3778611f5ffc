import { useMinute } from '@/core/markets/useMinute';
import type { HubGame } from '@/core/sports/hubGame';
import { useMoneylineOddsLive } from '@/core/sports/live/useMoneylineOddsLive';
import { useSportsTeamColors } from '@/features/cards/teams/useSportsTeamColors';
import { useTranslation } from '@/ui/language';
import type { MoneylineSide } from '../../markets/quickBet';
import { SportsOutcomeRail } from '../../teams/SportsOutcomeRail';
import { formatSportsBuyPrice } from '../../terminal/sections';
import { getGameOutcomes } from './gameOutcomes';

interface GameOddsProps {
  game: HubGame;
  onQuickBet(game: HubGame, side: MoneylineSide): void;
}

/** A game's results to bet on, at live prices. The only part of its card that is drawn again when a price moves. */
export function GameOdds({ game, onQuickBet }: GameOddsProps) {
  const { t } = useTranslation();
  const colors = useSportsTeamColors(game);
  const odds = useMoneylineOddsLive(game);
  const now = useMinute();
  const { homeTeam, awayTeam } = game;
  const sides = {
    home: { team: homeTeam, onPress: () => onQuickBet(game, 'home') },
    draw: { teamLogos: [homeTeam, awayTeam], onPress: () => onQuickBet(game, 'draw') },
    away: { team: awayTeam, onPress: () => onQuickBet(game, 'away') },
  };
  const speak = (label: string, value: string, isComboEligible: boolean) =>
    isComboEligible
      ? t('sports.terminal.spokenComboPrice', '{{label}}, {{value}}, Combo eligible', { label, value })
      : `${label}, ${value}`;
  return (
    <SportsOutcomeRail
      compact
      items={getGameOutcomes(game, odds, t('sports.common.draw', 'Draw'), now).map(
        ({ side, label, name, isTold, price, change, isOpen, isComboEligible }) => ({
          ...sides[side],
          ...(!isTold && { team: undefined }),
          key: side,
          label,
          price: formatSportsBuyPrice(price),
          share: price ?? 0,
          change,
          color: colors[side],
          disabled: !isOpen,
          comboEligible: isComboEligible,
          accessibilityLabel: speak(name, formatSportsBuyPrice(price), isComboEligible),
          testID: `sports.gameCard.${side}`,
        }),
      )}
    />
  );
}
