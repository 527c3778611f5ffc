import type { ShareCardModel } from '../cards/shareCard';
import { useShareCardUpOrDownRound } from '../draw/round/useShareCardUpOrDownRound';
import { useShareCardSports } from '../draw/sports/useShareCardSports';
import { useShareCardEventHistory, useShareCardMarketHistory } from '../history/useShareCardHistory';
import { useLimitedWait } from './useLimitedWait';

/** A copy of the card with the prices, the round and the game that it is drawn with, as far as they are there. */
export function useFilledCard(card: ShareCardModel): { card: ShareCardModel; isLoading: boolean } {
  const { event, marketSignal, upOrDown } = card;
  // A round is drawn with the asset's price, not with that of the pick.
  const ofEvent = useShareCardEventHistory(card, !upOrDown);
  const ofMarket = useShareCardMarketHistory(card, true);
  const ofRound = useShareCardUpOrDownRound(card, true);
  const ofGame = useShareCardSports(card);
  return {
    card: {
      ...card,
      event: event && { ...event, history: ofEvent.history },
      marketSignal: marketSignal && { ...marketSignal, history: ofMarket.history },
      upOrDown: upOrDown && { ...upOrDown, round: ofRound.round },
      sports: ofGame.sports,
    },
    isLoading: useLimitedWait([ofEvent, ofMarket, ofRound, ofGame].some(({ isLoading }) => isLoading)),
  };
}
