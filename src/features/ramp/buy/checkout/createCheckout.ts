import type { RampService } from '@/core/sdk/funding/RampService';
import { noteOwner } from '@/core/session/owner';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { RampProviderId } from '../../catalog/rampTypes';
import { rememberPurchase } from '../../lastRampChoice';
import { isCheckoutOpen } from '../../payments/openCheckouts';
import type { TrackBuyStep } from '../buyAnalytics';
import type { BuyFlowOptions, BuyFlowReview, RampTransactionDetails } from '../buyFlowTypes';
import { getPaymentMethodOptionId } from '../choices/paymentMethodOptions';
import { createPartnerOrderId, type Purchase } from '../purchase';
import { dismissSheetBestEffort } from './dismissSheetBestEffort';

/** One checkout. It outlives the screen that started it, and relies on nothing but this record. */
export interface Checkout {
  ramp: RampService;
  purchase: Purchase;
  /** The offer that the person has agreed to. MoonPay's checkout inside the app makes its own. */
  review?: BuyFlowReview;
  details: RampTransactionDetails;
  getUserAccessToken(provider: RampProviderId): Promise<string>;
  /** Whether the person still wants this very purchase. */
  isWanted(): boolean;
  /** Waits for the work. Throws when the purchase is no longer wanted by then. */
  settle<Result>(work: Promise<Result>): Promise<Result>;
  /** Makes room for the checkout's sheet. */
  leaveScreen(): Promise<void>;
  onOrderCreated(orderId: string): void;
  onOrderCompleted(orderId: string, reportedBy: 'page' | 'app'): void;
  /** The order has ended without a purchase. Its id has served: the next try needs an offer of its own. */
  onOrderEnded(): void;
  /** The checkout's sheet has gone, however it ended. */
  onClosed(): void;
}

interface CheckoutOptions {
  ramp: RampService;
  purchase: Purchase;
  review?: BuyFlowReview;
  tokenSymbol: string;
  accountId: string;
  host: BuyFlowOptions;
  track: TrackBuyStep;
  getUserAccessToken: (provider: RampProviderId) => Promise<string>;
  /** Whether the person still wants this very purchase. */
  isWanted: () => boolean;
  /** There is an order, or was: its offer must not be paid again. */
  onOrdered: () => void;
  onCompleted: (methodOptionId: string) => void;
}

/** Ties a checkout to the person who starts it, and its orders to whoever hosts the buy flow. */
export function createCheckout(options: CheckoutOptions): Checkout {
  const { ramp, purchase, review, host, accountId, track } = options;
  const { provider, countryCode, fiatCurrency } = purchase;
  const owner = noteOwner();
  const details: RampTransactionDetails = {
    provider,
    token: options.tokenSymbol,
    amount: '',
    fiatAmount: purchase.fiatAmount,
    fiatCurrency,
    partnerOrderId: review?.partnerOrderId ?? createPartnerOrderId(host.partnerOrderPurpose),
  };
  let hasLeft = false;
  let hasOrder = false;
  // With the screen goes all that could still change the purchase.
  const isWanted = () => owner.isCurrent() && (hasLeft || options.isWanted());

  const onClosed = () => {
    if (hasOrder && host.isSheet) void dismissSheetBestEffort(SHEET_IDS.UNIFIED_BUY_FLOW);
  };
  const tellHost = (orderId: string, event: 'onOrderCreated' | 'onOrderCompleted') => {
    if (!owner.isCurrent()) return;
    hasOrder = true;
    options.onOrdered();
    host[event]?.(orderId || details.partnerOrderId, details);
    host.onWebViewSuccess?.(orderId || details.partnerOrderId, details);
    // Found only after the sheet was closed: what has been paid must not stand there to be bought again.
    if (!isCheckoutOpen()) onClosed();
  };
  const rememberChoice = () => {
    const optionId = getPaymentMethodOptionId(purchase.method);
    options.onCompleted(optionId);
    rememberPurchase({ accountId, countryCode, fiatCurrency }, optionId);
  };

  return {
    ramp,
    purchase,
    review,
    details,
    isWanted,
    getUserAccessToken: options.getUserAccessToken,
    async settle(work) {
      const result = await owner.settle(work);
      if (!isWanted()) throw new Error('The purchase has changed');
      return result;
    },
    async leaveScreen() {
      if (hasLeft) return;
      hasLeft = true;
      if (host.dismissSource) await owner.settle(host.dismissSource());
    },
    onOrderCreated(orderId) {
      // The page and a look-up may both tell of it.
      if (hasOrder) return;
      track('completed', 'order_created', { provider });
      tellHost(orderId, 'onOrderCreated');
    },
    onOrderCompleted(orderId, reportedBy) {
      if (reportedBy === 'page') track('completed', 'order_completed', { provider });
      if (owner.isCurrent()) rememberChoice();
      tellHost(orderId, 'onOrderCompleted');
    },
    onOrderEnded: () => owner.isCurrent() && options.onOrdered(),
    onClosed,
  };
}
