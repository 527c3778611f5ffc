import { useAuthStore } from '@/core/auth/authStore';
import {
  openPredictionSellInputAction,
  type PredictionSellInputActionPayload,
} from '@/features/trade/predictionSell';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { getLaterActions, type PositionShareCard } from '../actions/laterActions';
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

/** A card draws the buttons of the actions that are here. */
export function useRailActions(): RailActions {
  const { shareCards } = getLaterActions();
  return {
    sell: (input) => runGuarded(DOUBLE_TAP_MS, () => openPredictionSellInputAction(input)),
    share:
      shareCards &&
      ((position, figures) => {
        const { userName: username, avatar: avatarUrl } = useAuthStore.getState().user ?? {};
        shareCards.sharePosition(createRailCard(position, figures), { username, avatarUrl });
      }),
  };
}

export function createRailCard(position: PredictionRailPosition, figures: RailFigures): PositionShareCard {
  const { title, tokenId, sportsGameId, outcomeLabel, icon, size, avgPrice = 0, stake, slug } = position;
  return {
    question: title,
    tokenId,
    sportsGameId,
    outcome: outcomeLabel,
    icon,
    shares: size,
    avgPrice,
    invested: stake,
    ...figures,
    isResolved: false,
    slug,
  };
}
