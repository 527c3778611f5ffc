import { SHARE_CARD_BACKGROUND_OPTIONS } from '../cards/backgrounds';
import type { ShareCardModel } from '../cards/shareCard';

export type CardLayout =
  'round' | 'stadium' | 'sports' | 'marketSignal' | 'record' | 'comboSlip' | 'eventPoster' | 'showcase';

/** The poster of a market has no room for a picture. Somebody who chooses one gets the showcase instead. */
export function chooseCardLayout(card: ShareCardModel, backgroundId?: string): CardLayout {
  if (card.upOrDown) return 'round';
  if (card.sports) return card.marketSignal ? 'stadium' : 'sports';
  if (card.marketSignal) return 'marketSignal';
  if (card.record) return 'record';
  if (card.legs) return 'comboSlip';
  const hasChosen = SHARE_CARD_BACKGROUND_OPTIONS.some(({ id }) => id === backgroundId);
  return card.event && !hasChosen ? 'eventPoster' : 'showcase';
}

const WITH_PICTURE: ReadonlySet<CardLayout> = new Set(['record', 'comboSlip', 'eventPoster', 'showcase']);

/** Whether its sender can choose what the card is drawn on. */
export const hasBackgroundChoice = (card: ShareCardModel): boolean =>
  WITH_PICTURE.has(chooseCardLayout(card));
