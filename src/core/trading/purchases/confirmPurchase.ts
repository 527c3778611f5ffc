import { analyticsErrorCategory, track } from '@/core/analytics';
import { useAuthStore } from '@/core/auth/authStore';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { PredictionPurchaseStatus } from '@/core/predictions/purchases/purchaseRecords';
import { noteOwner } from '@/core/session/owner';
import { getAppState } from '@/platform/appState';
import { useLinkedPredictionAccountStore } from '../linked/linkedAccountStore';
import { isPredictionSelfExcluded } from '../selfExclusion';
import { type Buyer, isSignedInAs } from './buyer';
import { executePurchase } from './executePurchase';
import { assertAsWished, type PurchaseQuote, type PurchaseWish } from './preparePurchase';
import type { PurchaseDisplay } from './purchaseAttempt';
import { getPurchaseSigners } from './purchaseSigners';
import { isAccountBlocked, purchaseFlow, usePurchaseStore } from './purchaseStore';
import { learnFromRefusal } from './recovery/followPurchases';

interface Confirmation extends Buyer {
  quote: PurchaseQuote;
  wish: PurchaseWish;
  display?: PurchaseDisplay;
  /** Whether the screen still shows this outcome and amount. */
  isStillWished(): boolean;
}

/** Purchases on Polymarket open a position of the managed account, and of no other. */
function mayBuyOnPolymarket(): boolean {
  return (
    !isPredictionSelfExcluded(useAuthStore.getState().user) &&
    !useLinkedPredictionAccountStore.getState().tradingAccount
  );
}

/** Buys a quote for the signed-in person, with their wallet, and keeps the purchase store up to date. */
export async function confirmPurchase(confirmation: Confirmation): Promise<PredictionPurchaseStatus> {
  const { account, owner, quote, wish, display, isStillWished } = confirmation;
  const flow = purchaseFlow(quote);
  const store = usePurchaseStore.getState();
  const person = noteOwner();
  const client = getPredictionsClient();
  void track('flow_started', { ...flow, step: 'confirmation' });
  try {
    assertAsWished(quote, wish, owner);
    const signers = await getPurchaseSigners(quote, wish, owner);
    return await executePurchase({
      selection: wish,
      account,
      preparation: quote,
      owner,
      client,
      context: display && { display, shareAfterFill: display.shareAfterFill },
      isActive: () =>
        isStillWished() &&
        person.isCurrent() &&
        isSignedInAs(account) &&
        (wish.platform !== 'polymarket' || mayBuyOnPolymarket()) &&
        getAppState() !== 'background' &&
        getPredictionsClient() === client,
      onPhase(phase) {
        store.setPhase(account, phase);
        if (phase) void track('flow_step_completed', { ...flow, step: phase });
      },
      ...signers,
      persist: (attempt) => store.start(account, attempt),
      observe: (status) => store.observe(account, status),
      reject: (purchaseId) => store.clear(account, purchaseId),
    });
  } catch (error) {
    const isUnknown = isAccountBlocked(account);
    void track(isUnknown ? 'flow_pending' : 'flow_failed', {
      ...flow,
      step: 'execution',
      outcome: isUnknown ? 'unknown' : 'not_accepted',
      error_category: analyticsErrorCategory(error),
    });
    void learnFromRefusal(account, error);
    throw error;
  }
}
