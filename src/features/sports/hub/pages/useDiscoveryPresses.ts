import type { Href } from 'expo-router';
import { trackCta } from '@/core/analytics';
import type { SportsHotEvent } from '@/core/sports/data/sportsViews';
import { usePrefetchSportsGame } from '@/core/sports/data/useGame';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { DOUBLE_TAP_MS, runGuarded, useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { getPredictionDetailRoute, getPredictionSportsGameRoute } from '@/frame/routes/predictionRoutes';
import { useTranslation } from '@/ui/language';
import { openSportsBetSlipInputAction } from '../../markets/openSportsBetSlip';
import { getQuickBetMoneylineSelection, type MoneylineSide } from '../../markets/quickBet';

const location = 'sports_discovery';

/** What presses on the cards of the sports tab do. */
export function useDiscoveryPresses() {
  const { t } = useTranslation();
  const { push } = useSimpleNavigationGuard();
  const prefetchGame = usePrefetchSportsGame();

  const openGame = (gameId: string) => push(getPredictionSportsGameRoute(gameId) as Href);
  const openMarket = (identifier: string) => push(getPredictionDetailRoute(identifier) as Href);

  function onGamePress({ gameId }: HubGame) {
    prefetchGame(gameId);
    openGame(gameId);
  }
  function onQuickBet(game: HubGame, side: MoneylineSide) {
    const { gameId, league } = game;
    void trackCta('sports', 'quick_bet_clicked', { game_id: gameId, league, team_side: side, location });
    const selection = getQuickBetMoneylineSelection(game, side, t('sports.common.draw', 'Draw'));
    if (!selection) return onGamePress(game);
    // The card stays under the finger for a moment: a double tap buys once.
    runGuarded(DOUBLE_TAP_MS, () => openSportsBetSlipInputAction({ ...selection, game }));
  }
  function onMarketPress({ id, slug, gameId, conditionId }: SportsMarket) {
    const properties = { game_id: gameId, market_id: id || conditionId, location };
    void trackCta('sports', 'market_card_clicked', properties);
    if (gameId) openGame(gameId);
    else openMarket(slug || conditionId);
  }
  function onHotEventPress({ id, slug, gameId }: SportsHotEvent) {
    void trackCta('sports', 'hot_event_opened', { event_id: id, game_id: gameId, location });
    if (gameId) openGame(gameId);
    else openMarket(slug || id);
  }
  return { onGamePress, onQuickBet, onMarketPress, onHotEventPress, openMarket };
}
