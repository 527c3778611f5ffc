import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';

/** One pick of a combo as a position of its own, so that its market can be opened. None without a name for it. */
export function getLegPosition(
  combo: PredictionPosition,
  leg: ComboPositionLeg,
): PredictionPosition | undefined {
  const { eventSlug, marketSlug, conditionId, sportsGameId, eventId, isSportsMarket } = leg;
  const target = eventSlug || marketSlug || conditionId || sportsGameId || eventId;
  if (!target) return undefined;
  return {
    ...combo,
    id: conditionId || target,
    marketId: conditionId || target,
    question: leg.marketTitle ?? leg.title ?? combo.question,
    outcomeLabel: leg.side ?? leg.outcome ?? combo.outcomeLabel,
    conditionId,
    eventId,
    eventSlug,
    sportsGameId,
    slug: marketSlug,
    isSportsMarket,
    isCombo: false,
  };
}
