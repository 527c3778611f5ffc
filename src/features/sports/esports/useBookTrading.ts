import { useRef } from 'react';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { dismissSheet, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useTranslation } from '@/ui/language';
import { buildSportsBetSlipDisplayContext } from '../markets/betSlipDisplay';
import { openSportsBetSlipInputAction } from '../markets/openSportsBetSlip';
import { type SportsSide, toOutcomeIndex } from '../markets/outcomeTokens';
import { isEsportsMarketOpen } from './quotes';
import { selectedSportsBook } from './selectedBook';

/** Gives what opens an outcome's order book. A press on one of its prices starts an order at that price. */
export function useBookTrading(game: HubGame) {
  const isOpening = useRef(false);
  const { t } = useTranslation();
  const { guardAction } = useGuestGuard({
    actionContext: t('signIn.context.tradeEsports', 'Trade esports predictions'),
  });

  function trade(market: SportsMarket, side: SportsSide, initialLimitPrice: number): void {
    if (isOpening.current) return;
    isOpening.current = true;
    const display = buildSportsBetSlipDisplayContext({
      game,
      market,
      side,
      marketLabel: market.question,
      selectedOutcomeLabel: market.outcomes[toOutcomeIndex(side)],
    });
    const open = () =>
      openSportsBetSlipInputAction({ game, market, initialSide: side, initialLimitPrice, display });
    void dismissSheet(SHEET_IDS.SPORTS_MARKET_DEPTH)
      // Where the phone has kept the sheet open, it would cover the order.
      .then(open, () => undefined)
      .finally(() => {
        isOpening.current = false;
      });
  }

  return (market: SportsMarket, side: SportsSide): void => {
    const book = selectedSportsBook(game, market, side);
    if (!book) return;
    const onPriceSelect = guardAction((price: number) => trade(market, side, price));
    void presentSheet(SHEET_IDS.SPORTS_MARKET_DEPTH, {
      ...book,
      ...(isEsportsMarketOpen(market) && { onPriceSelect }),
    }).catch(() => undefined);
  };
}
