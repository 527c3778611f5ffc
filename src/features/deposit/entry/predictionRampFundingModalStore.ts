import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { createInputActionStore } from '@/frame/inputActions/inputActionStore';
import { haptics } from '@/ui/haptics';

/** What the checkout that pays into Cash is opened with. */
export interface PredictRampFundingModalPayload {
  /** Verified: the checkout pays into its address. */
  fundingIntent: DepositIntent;
}

const checkouts = createInputActionStore<PredictRampFundingModalPayload>(
  'predict-cash',
  '/funding/predict-cash/[modalId]',
);

export const usePredictionRampFundingModalStore = checkouts.useStore;
export const presentPredictionRampFundingModalPayload = checkouts.present;
export const clearPredictionRampFundingModalPayload = checkouts.clearPayload;
export const usePredictionRampFundingModalPayload = checkouts.usePayload;

/** Opens the checkout and returns the id of its payload. */
export function openPredictionRampFundingModal(
  payload: PredictRampFundingModalPayload,
  modalId?: string,
): string {
  haptics.sheet();
  return checkouts.open(payload, modalId);
}
