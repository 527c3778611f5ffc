import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { orderMatchesPosition } from '@/features/positions/scoreboard/linkedOrders';
import type { PredictionPosition } from '@/features/positions/snapshot/predictionPosition';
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

const UNITS_PER_SHARE = 1_000_000;
const toUnits = (shares: number) => Math.round(shares * UNITS_PER_SHARE);

/** The shares that no resting order offers already. `orders` are those of the account that holds them. */
export function getUnofferedShares(
  position: Parameters<typeof orderMatchesPosition>[1] & Pick<PredictionPosition, 'size'>,
  orders: readonly PredictionOrder[],
): number {
  const offered = orders
    .filter(
      (order) => order.side === 'sell' && order.status === 'open' && orderMatchesPosition(order, position),
    )
    .reduce((sum, { size, filledSize }) => sum + toUnits(size) - toUnits(filledSize), 0);
  return Math.max(0, toUnits(position.size ?? 0) - offered) / UNITS_PER_SHARE;
}
