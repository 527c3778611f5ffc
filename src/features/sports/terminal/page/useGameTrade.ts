import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { getSportsTokenPrice, isVerdict } from '@/core/sports/live/sportsPrices';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { showInfoToast } from '@/ui/feedback/showToast';
import { useTranslation } from '@/ui/language';
import type { SportsBetSlipDisplayContext } from '../../markets/betSlipDisplay';
import { buildSportsPredictionBuy, openSportsBetSlipInputAction } from '../../markets/openSportsBetSlip';
import type { SportsSide } from '../../markets/outcomeTokens';
import { useGameTerminalStore } from '../terminalStore';

/** Gives what every price on the page calls: it picks that side of the market, and opens its bet slip. */
export function useGameTrade(game: HubGame) {
  const { t } = useTranslation();
  const { guardAction } = useGuestGuard({ actionContext: t('trade.signInToBuy', 'Trade predictions') });

  const buy = guardAction((request: Parameters<typeof openSportsBetSlipInputAction>[0]) => {
    runGuarded(DOUBLE_TAP_MS, () => openSportsBetSlipInputAction(request));
  });

  return (market: SportsMarket, side: SportsSide, display?: SportsBetSlipDisplayContext): void => {
    const { selectMarket, setSelectedSide } = useGameTerminalStore.getState();
    selectMarket(market);
    setSelectedSide(side);
    const request = { game, market, initialSide: side, display };
    // The feed tells the verdict before the game's record does.
    const isDecided = market.clobTokenIds.some((tokenId) => isVerdict(getSportsTokenPrice(tokenId)));
    // Nobody signs in for a market that is closed.
    if (!isDecided && buildSportsPredictionBuy(request)) {
      buy(request);
      return;
    }
    showInfoToast(
      isDecided || market.closed || market.archived
        ? t('sports.terminal.marketClosed', 'This market is closed.')
        : t('sports.terminal.marketPaused', 'This market takes no orders right now.'),
    );
  };
}
