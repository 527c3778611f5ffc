import { router } from 'expo-router';
import { useAuthStore } from '@/core/auth/authStore';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { getSessionState } from '@/core/session';
import { openLinkedPredictionAccountRecovery } from '@/core/trading/linked/linkedAccountRecovery';
import { isPredictionSelfExcluded } from '@/core/trading/selfExclusion';
import { createInputActionStore } from '@/frame/inputActions/inputActionStore';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { showInfoToast } from '@/ui/feedback/showToast';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';

/** What a card, a search result or a market page hands over when somebody presses an outcome. */
export interface PredictionBuyInputActionPayload {
  eventTitle: string;
  /** The outcome that was pressed. Its `outcomeIndex` is its place in the market's own order. */
  outcome: ParsedOutcome;
  /** The side of the outcome that the entry starts on. */
  side: 'YES' | 'NO';
  /** The token that is bought; empty when whoever opens the modal has none. */
  tokenId: string;
  negRisk?: boolean;
  eventImageUrl?: string;
  /** The venue: Polymarket unless said otherwise. */
  platform?: string;
  conditionId?: string;
  marketId?: number;
  initialAmount?: string;
  /** After a purchase that failed: the amount is the person's own. */
  isOpenedAgain?: boolean;
  initialLimitPrice?: number;
  shareRoute?: { type: 'prediction'; slug: string };
  shareProductLabel?: string;
  socialAttribution?: { sourcePostId: string; sourceProfileId: string; action: string };
  socialSource?: { authorName: string; authorHandle: string; entryPrice: number };
  /** Where the purchase began, and the item there. */
  comboSourceSurface?: string;
  comboSourceId?: string;
  /** For a combo's ticket, where `eventTitle` joins the two. */
  comboTitles?: { event: string; market: string };
  onClose?: () => void;
}

const buys = createInputActionStore<PredictionBuyInputActionPayload>(
  'prediction-buy',
  '/input-action/prediction-buy/[modalId]',
);

export const usePredictionBuyInputActionStore = buys.useStore;
export const presentPredictionBuyInputActionPayload = buys.present;
export const clearPredictionBuyInputActionPayload = buys.clearPayload;
export const usePredictionBuyInputActionPayload = buys.usePayload;

/**
 * Opens the buy modal and returns its id. Null when something stands in the way, of which the person is told: they
 * aren't signed in, have turned trading off, or trade from a linked account whose key is not on this device.
 */
export function openPredictionBuyInputAction(
  payload: PredictionBuyInputActionPayload,
  modalId?: string,
): string | null {
  return mayOpenPredictionBuy(payload) ? buys.open(payload, modalId) : null;
}

/** Trading needs an account: whoever is not signed in is asked to, and nothing else happens. */
export function asksToSignIn(): boolean {
  if (getSessionState().status === 'signed_in') return false;
  // The sheet gives the feedback itself.
  const prompt = { actionContext: t('trade.signInToBuy', 'Trade predictions') };
  void presentSheet(SHEET_IDS.AUTH_PROMPT, prompt).catch(() => undefined);
  return true;
}

/** The same rules, for a screen that gives way to the modal and so opens it in its own manner. */
export function mayOpenPredictionBuy({
  platform = 'polymarket',
}: Pick<PredictionBuyInputActionPayload, 'platform'>): boolean {
  // A HIP-4 outcome is sized, signed and paid in another way.
  if (platform === 'hyperliquid') {
    showInfoToast(t('trade.buy.hip4Elsewhere', 'Open this market to trade its outcomes.'));
    return false;
  }
  if (asksToSignIn()) return false;
  haptics.sheet();
  if (platform !== 'polymarket') return true;
  if (isPredictionSelfExcluded(useAuthStore.getState().user)) {
    router.push('/settings/stop-trading');
    return false;
  }
  return !openLinkedPredictionAccountRecovery();
}
