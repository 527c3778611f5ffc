import type { Href } from 'expo-router';
import { getPredictionSportsGameRoute } from '@/features/market/routes/predictionRoutes';
import { usePrefetchSportsGame } from '@/features/sports/data/useGame';
import { LiveGameCard } from '@/features/sports/hub/LiveGameCell';
import type { HubGame } from '@/features/sports/hubGame';
import { useSportsMarketPricesWS } from '@/features/sports/live/useSportsMarketPricesWS';
import { useSportsScoresWS } from '@/features/sports/live/useSportsScoresWS';
import { openSportsBetSlipInputAction } from '@/features/sports/markets/openSportsBetSlip';
import { collectMoneylineTokenIds } from '@/features/sports/markets/outcomeTokens';
import { getQuickBetMoneylineSelection, type MoneylineSide } from '@/features/sports/markets/quickBet';
import { useSportsBookmarks } from '@/features/sports/useSportsBookmarks';
import { DOUBLE_TAP_MS, runGuarded, useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';

/** A game's card on a category page. While it is on screen it keeps its own score and prices live. */
export function ExploreLiveGame({ game, isActive }: { game: HubGame; isActive: boolean }) {
  const { t } = useTranslation();
  const { push } = useSimpleNavigationGuard();
  const prefetchGame = usePrefetchSportsGame();
  const { isSportsGameBookmarked, toggleSportsGameBookmark } = useSportsBookmarks();
  useSportsScoresWS({ gameIds: [game.gameId], enabled: isActive });
  useSportsMarketPricesWS({ tokenIds: collectMoneylineTokenIds([game]), enabled: isActive });

  function open() {
    prefetchGame(game.gameId);
    push(getPredictionSportsGameRoute(game.gameId) as Href);
  }
  function bet(_: HubGame, side: MoneylineSide) {
    const selection = getQuickBetMoneylineSelection(game, side, t('sports.common.draw', 'Draw'));
    // The card stays under the finger for a moment: a double tap buys once.
    if (selection) runGuarded(DOUBLE_TAP_MS, () => openSportsBetSlipInputAction({ ...selection, game }));
    else open();
  }
  return (
    <LiveGameCard
      isShort
      game={game}
      onPress={open}
      onQuickBet={bet}
      isBookmarked={isSportsGameBookmarked(game.gameId)}
      onToggleBookmark={toggleSportsGameBookmark}
    />
  );
}
