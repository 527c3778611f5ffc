import {
  openPredictionSellInputAction,
  type PredictionSellInputActionPayload,
} from '@/features/trade/predictionSell';
import { runGuarded } from '@/frame/navigationGuard';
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
export interface RailFigures {
  value: number;
  pnl: number;
  pnlPercent: number;
}

export interface RailActions {
  sell?: (input: PredictionSellInputActionPayload) => void;
  share?: (position: PredictionRailPosition, figures: RailFigures) => void;
}

const DOUBLE_TAP_MS = 500;

/** A card draws the buttons of the actions that are here. Share cards don't exist yet. */
export function useRailActions(): RailActions {
  return { sell: (input) => runGuarded(DOUBLE_TAP_MS, () => openPredictionSellInputAction(input)) };
}
