import { type Href, router } from 'expo-router';
import type { SportsMarket } from '@/core/sports/hubGame';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { getPredictionSportsGameRoute } from '@/frame/routes/predictionRoutes';
import { buildGameTabs } from '../markets/gameTabs';
import { useGameTerminalStore } from '../terminal/terminalStore';

/** Opens the game of a bet on its players, with such bets on show; a bet on the season opens by itself. */
export function openLeagueMarket(market: SportsMarket, leagueId: string): void {
  const { gameId, slug, conditionId, sportsMarketType = 'prop' } = market;
  runGuarded(DOUBLE_TAP_MS, () => {
    if (!gameId) {
      const params = { slug: slug || conditionId, edgeConditionId: conditionId };
      router.push({ pathname: '/prediction/[slug]', params });
      return;
    }
    const [tab] = buildGameTabs({ [sportsMarketType]: [market] }, leagueId);
    if (tab) useGameTerminalStore.getState().setActiveMarketTab(tab.id);
    router.push(getPredictionSportsGameRoute(gameId) as Href);
  });
}
