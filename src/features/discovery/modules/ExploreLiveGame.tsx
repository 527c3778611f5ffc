import type { Href } from 'expo-router';
import { usePrefetchSportsGame } from '@/core/sports/data/useGame';
import type { HubGame } from '@/core/sports/hubGame';
import { useSportsMarketPricesWS } from '@/core/sports/live/useSportsMarketPricesWS';
import { useSportsScoresWS } from '@/core/sports/live/useSportsScoresWS';
import { LiveGameCard } from '@/features/sports/hub/LiveGameCell';
import { openSportsBetSlipInputAction } from '@/features/sports/markets/openSportsBetSlip';
import { collectMoneylineTokenIds } from '@/features/sports/markets/outcomeTokens';
import { getQuickBetMoneylineSelection, type MoneylineSide } from '@/features/sports/markets/quickBet';
import { useSportsBookmarks } from '@/features/sports/useSportsBookmarks';
import { DOUBLE_TAP_MS, runGuarded, useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { getPredictionSportsGameRoute } from '@/frame/routes/predictionRoutes';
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
