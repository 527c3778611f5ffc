import type { PositionShareInput } from '@/features/share/cards/positionCard';
import type { PredictionSellInputActionPayload } from '@/features/trade/predictionSell';
import type { PredictionRailPosition } from './railPosition';

/** What the sell entry is told of a position. */
export function getRailSellInput(
  position: PredictionRailPosition,
  livePrice: number | null,
): PredictionSellInputActionPayload {
  const { tokenId, outcomeLabel, outcomeIndex, avgPrice, icon, conditionId, platform } = position;
  return {
    eventTitle: position.title,
    tokenId,
    outcomeLabel,
    outcomeIndex,
    curPrice: livePrice ?? position.curPrice ?? 0.5,
    sharesOwned: position.availableShares,
    avgPrice,
    icon,
    negRisk: position.negativeRisk,
    conditionId,
    platform,
    predictionAccountId: position.predictionAccountId,
  };
}

/** What a card shows of its position at this moment. */
interface RailFigures {
  value: number;
  pnl: number;
  pnlPercent: number;
}

export function createRailCard(position: PredictionRailPosition, figures: RailFigures): PositionShareInput {
  const { title, tokenId, sportsGameId, outcomeLabel, icon, size, stake, slug } = position;
  return {
    question: title,
    tokenId,
    sportsGameId,
    outcome: outcomeLabel,
    icon,
    shares: size,
    avgPrice: position.avgPrice ?? Number.NaN,
    invested: stake,
    ...figures,
    isResolved: false,
    slug,
  };
}
