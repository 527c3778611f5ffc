import { openLinkedPredictionAccountRecovery } from '@/core/trading/linked/linkedAccountRecovery';
import { createInputActionStore } from '@/frame/inputActions/inputActionStore';
import { haptics } from '@/ui/haptics';

/** What a position hands over when somebody wants to sell it. */
export interface PredictionSellInputActionPayload {
  /** The market's question. */
  eventTitle: string;
  tokenId: string;
  outcomeLabel: string;
  /** The token's place in its market. Leave it out rather than guess: it is then looked up. */
  outcomeIndex?: number;
  /** For display only: what is sent follows the order book. */
  curPrice: number;
  /** Those that can be sold. */
  sharesOwned: number;
  avgPrice?: number;
  icon?: string;
  negRisk?: boolean;
  conditionId?: string;
  /** The venue: Polymarket unless said otherwise. */
  platform?: string;
  /** The account that holds the position, "mpc" for the managed one. Which one is selected plays no part. */
  predictionAccountId: string;
}

const sells = createInputActionStore<PredictionSellInputActionPayload>(
  'prediction-sell',
  '/input-action/prediction-sell/[modalId]',
);

export const usePredictionSellInputActionStore = sells.useStore;
export const presentPredictionSellInputActionPayload = sells.present;
export const clearPredictionSellInputActionPayload = sells.clearPayload;
export const usePredictionSellInputActionPayload = sells.usePayload;

/**
 * Opens the sell modal and returns its id; null when the account's key must be imported first. Somebody who has
 * turned trading off may still sell.
 */
export function openPredictionSellInputAction(
  payload: PredictionSellInputActionPayload,
  modalId?: string,
): string | null {
  haptics.sheet();
  const isPolymarket = (payload.platform ?? 'polymarket') === 'polymarket';
  if (isPolymarket && openLinkedPredictionAccountRecovery(payload.predictionAccountId)) return null;
  return sells.open(payload, modalId);
}
