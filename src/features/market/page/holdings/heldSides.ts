import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { OutcomePosition } from '../../model/useEventPositions';
import type { PredictionDetail } from '../../model/usePredictionDetail';
import { sortOutcomesByChance } from '../trading/priceTaps';

export interface HeldSide {
  outcome: Pick<ParsedOutcome, 'id' | 'label' | 'tokenId' | 'marketId'>;
  position: OutcomePosition;
}

/**
 * What the person holds in the event: Yes before No, or the likeliest outcome first. After them comes what has no
 * row on the page, as the No of one answer among several.
 */
export function findHeldSides({
  outcomes,
  yesOutcome,
  noOutcome,
  marketTokens,
  getOutcomePositions,
}: Pick<
  PredictionDetail,
  'outcomes' | 'yesOutcome' | 'noOutcome' | 'marketTokens' | 'getOutcomePositions'
>): HeldSide[] {
  const rows = yesOutcome && noOutcome ? [yesOutcome, noOutcome] : sortOutcomesByChance(outcomes);
  const others = marketTokens
    .filter(({ id }) => !rows.some(({ tokenId }) => tokenId === id))
    .map(({ id, label, marketId }) => ({ id, label, marketId, tokenId: id }));
  return [...rows, ...others].flatMap((outcome) =>
    getOutcomePositions(outcome).map((position) => ({ outcome, position })),
  );
}
