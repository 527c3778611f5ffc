import { MarketOutcomeRail } from '@/features/discovery/outcomes/MarketOutcomeRail';
import { MarketSplitBar } from '@/features/discovery/outcomes/MarketSplitBar';
import { useTranslation } from '@/ui/language';
import type { HubGame } from '../../hubGame';
import { useMoneylineOddsLive } from '../../live/useMoneylineOddsLive';
import type { MoneylineSide } from '../../markets/quickBet';
import { useSportsTeamColors } from '../../teams/useSportsTeamColors';
import { formatSportsBuyPrice } from '../../terminal/sections';
import { getGameOutcomes } from './gameOutcomes';

export interface GameOddsProps {
  game: HubGame;
  onQuickBet(game: HubGame, side: MoneylineSide): void;
}

/** A game's results to bet on, at live prices. The only part of its card that is drawn again when a price moves. */
export function GameOdds({ game, onQuickBet }: GameOddsProps) {
  const { t } = useTranslation();
  const colors = useSportsTeamColors(game);
  const odds = useMoneylineOddsLive(game);
  const press = {
    home: () => onQuickBet(game, 'home'),
    draw: () => onQuickBet(game, 'draw'),
    away: () => onQuickBet(game, 'away'),
  };
  const outcomes = getGameOutcomes(game, odds, t('sports.common.draw', 'Draw'));
  if (outcomes.length === 0) return null;
  return (
    <>
      <MarketSplitBar
        height={6}
        segments={outcomes.map(({ side, price }) => ({ key: side, weight: price ?? 0, color: colors[side] }))}
        testID="sports.gameCard.split"
      />
      <MarketOutcomeRail
        compact
        items={outcomes.map(({ side, label, name, price, change, isOpen }) => ({
          key: side,
          label,
          price: formatSportsBuyPrice(price),
          change,
          color: colors[side],
          disabled: !isOpen,
          accessibilityLabel: `${name}, ${formatSportsBuyPrice(price)}`,
          testID: `sports.gameCard.${side}`,
          onPress: press[side],
        }))}
      />
    </>
  );
}
