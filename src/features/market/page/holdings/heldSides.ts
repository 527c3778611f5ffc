import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import type { PredictionSellInputActionPayload } from '@/features/trade/predictionSell';
import { findOutcomeMarket } from '../../model/eventReading';
import type { OutcomePosition } from '../../model/useEventPositions';
import type { PredictionDetail } from '../../model/usePredictionDetail';
import { sortOutcomesByChance } from '../trading/priceTaps';

export interface HeldSide {
  outcome: ParsedOutcome;
  position: OutcomePosition;
}

/** What the person holds in the event: Yes before No, or the likeliest outcome first. */
export function findHeldSides({
  outcomes,
  yesOutcome,
  noOutcome,
  getOutcomePosition,
}: Pick<PredictionDetail, 'outcomes' | 'yesOutcome' | 'noOutcome' | 'getOutcomePosition'>): HeldSide[] {
  const walked = yesOutcome && noOutcome ? [yesOutcome, noOutcome] : sortOutcomesByChance(outcomes);
  return walked.flatMap((outcome) => {
    const position = getOutcomePosition(outcome);
    return position && position.shares > 0 ? { outcome, position } : [];
  });
}

const UNITS_PER_SHARE = 1_000_000;
const toUnits = (shares: number) => Math.round(shares * UNITS_PER_SHARE);

/** The sale of the shares that no resting order offers already. `orders` are those of the account that holds them. */
export function buildSellPayload(
  event: UnifiedEvent,
  { outcome, position }: HeldSide,
  orders: readonly PredictionOrder[],
): PredictionSellInputActionPayload {
  const market = findOutcomeMarket(event, outcome);
  const { conditionId, outcomeIndex } = outcome;
  // An order names the market's own outcome ("Yes"), not the row.
  const name = market?.outcomes.find(({ tokenId }) => tokenId === position.tokenId)?.name;
  const locked = orders
    .filter(({ side, status, marketId }) => {
      return side === 'sell' && status === 'open' && marketId === `polymarket:${conditionId}`;
    })
    .filter((order) =>
      order.outcomeIndex === undefined ? order.outcome === name : order.outcomeIndex === outcomeIndex,
    )
    .reduce((sum, { size, filledSize }) => sum + toUnits(size) - toUnits(filledSize), 0);
  return {
    eventTitle: market?.question || event.title,
    tokenId: position.tokenId,
    outcomeLabel: name || outcome.label,
    outcomeIndex,
    curPrice: outcome.probability,
    sharesOwned: Math.max(0, toUnits(position.shares) - locked) / UNITS_PER_SHARE,
    avgPrice: position.avgPrice,
    icon: outcome.imageUrl || event.imageUrl || undefined,
    negRisk: market?.isNegRisk,
    conditionId,
    platform: 'polymarket',
    predictionAccountId: position.predictionAccountId,
  };
}
