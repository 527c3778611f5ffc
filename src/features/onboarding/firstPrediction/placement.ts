import { captureHandledError } from '@/core/analytics';
import { queryClient } from '@/core/query';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import type { FirstPredictionReview } from '@/core/sdk/predictions/firstPrediction';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { createPersonStore } from '@/core/stores/createStore';
import { getPredictionExecutionErrorCode } from '@/core/trading/notices/executionErrors';
import type { Buyer } from '@/core/trading/purchases/buyer';
import { confirmPurchase } from '@/core/trading/purchases/confirmPurchase';
import { type PurchaseWish, preparePurchase } from '@/core/trading/purchases/preparePurchase';
import { purchaseIsBlocking } from '@/core/trading/purchases/purchaseAttempt';
import { PURCHASE_BUSY_MESSAGE } from '@/core/trading/purchases/purchaseChecks';
import { isAccountBlocked, usePurchaseStore } from '@/core/trading/purchases/purchaseStore';
import type { WelcomeSelection } from './welcomeViews';

interface Placement {
  isPlacing: boolean;
  /** What is being placed, or was last. */
  selection: WelcomeSelection | null;
}

/** Kept outside the screen, which can be left and opened again while the purchase goes on. */
export const usePlacementStore = createPersonStore<Placement>(() => ({ isPlacing: false, selection: null }));

/**
 * How a placement ended: the backend has it, or may have it; the reviewed price no longer holds; the offer is gone; or
 * it was not accepted. Only the first can have bought anything.
 */
type PlacementEnd =
  { kind: 'sent' } | { kind: 'outdated' } | { kind: 'gone' } | { kind: 'failed'; error: unknown };

interface PlacementOrder {
  sdk: NuvraSDK;
  buyer: Buyer;
  review: FirstPredictionReview;
  selection: WelcomeSelection;
}

/** Buys what was reviewed. Never throws; nothing when somebody else is signed in by then. */
export async function placeFirstPrediction(order: PlacementOrder): Promise<PlacementEnd | undefined> {
  const owner = noteOwner();
  usePlacementStore.setState({ isPlacing: true, selection: order.selection });
  let end: PlacementEnd;
  try {
    end = await buy(order);
  } catch (error) {
    end = mayHaveBought(order.buyer) ? { kind: 'sent' } : explain(error);
  }
  if (!owner.isCurrent()) return undefined;
  usePlacementStore.setState({ isPlacing: false });
  // A purchase on its way is offered to nobody a second time.
  if (end.kind !== 'outdated') void queryClient.invalidateQueries({ queryKey: ['first-prediction-offer'] });
  return end;
}

/** It was sent, and nobody knows yet how it ended. Another purchase of theirs says nothing of this one. */
function mayHaveBought({ account }: Buyer): boolean {
  const attempt = usePurchaseStore.getState().attempts[account];
  return attempt?.terms.sponsorship !== undefined && purchaseIsBlocking(attempt);
}

async function buy({ sdk, buyer, review, selection }: PlacementOrder): Promise<PlacementEnd> {
  const { account, market, outcome, expiresAt } = review;
  if (isAccountBlocked(buyer.account)) return { kind: 'failed', error: new Error(PURCHASE_BUSY_MESSAGE) };
  if (Date.parse(expiresAt) <= serverNow()) return { kind: 'outdated' };
  const wish: PurchaseWish = {
    platform: 'polymarket',
    marketId: market.marketId,
    outcome: outcome.index === 0 ? 'YES' : 'NO',
    outcomeTokenId: outcome.tokenId,
    welcome: { accountId: account.accountId, outcomeIndex: outcome.index },
  };
  // It is a quote of its own, with its own price limit. The person pays nothing for it.
  const quote = await prepare(wish, sdk, buyer);
  const display = {
    marketTitle: selection.market.question,
    marketImageUrl: selection.market.imageUrl ?? undefined,
    outcomeLabel: selection.outcome.label,
    enabled: false,
    shareAfterFill: false,
  };
  await confirmPurchase({ ...buyer, quote, wish, display, isStillWished: () => true });
  return { kind: 'sent' };
}

/** The account of somebody new may still be on its way. Then it is set up first. */
async function prepare(wish: PurchaseWish, sdk: NuvraSDK, { owner }: Buyer) {
  const { settle } = noteOwner();
  const ask = () => settle(preparePurchase(wish, owner, new AbortController().signal));
  try {
    return await ask();
  } catch (error) {
    if (getPredictionExecutionErrorCode(error) !== 'PURCHASE_SIGNER_NOT_READY') throw error;
    const { setUpPlatform } = await settle(import('@/core/trading/setup/platformSetup'));
    await settle(setUpPlatform(wish.platform, sdk, owner, () => undefined));
    return ask();
  }
}

/** The price has moved away, or the quote was too old. */
const OUTDATED_CODES = [
  'PREDICTION_LIQUIDITY_UNAVAILABLE',
  'PREDICTION_ORDER_IMPACT_TOO_HIGH',
  'PREDICTION_PRICE_BOUND_INVALID',
  'PREDICTION_QUOTE_EXPIRED',
  'PURCHASE_PREPARATION_EXPIRED',
];

function explain(error: unknown): PlacementEnd {
  const code = getPredictionExecutionErrorCode(error) ?? '';
  if (OUTDATED_CODES.includes(code)) return { kind: 'outdated' };
  if (code === 'WELCOME_UNAVAILABLE') return { kind: 'gone' };
  captureHandledError(error, {
    location: 'firstPrediction.place',
    level: 'warning',
    tags: { feature: 'prediction', error_code: code },
  });
  return { kind: 'failed', error };
}
