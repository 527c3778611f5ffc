import Big from 'big.js';
import { messageOf } from '@/core/errorMessage';
import { NuvraError } from '@/core/sdk/NuvraError';
import { serverNow } from '@/core/serverClock';
import { dismissSheet, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetPayload } from '@/frame/sheets/sheetPayloads';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { getRampBuyCheckoutKind, getRampProviderLabel } from '../../catalog/rampMethods';
import { buildRampWidgetParams } from '../../catalog/rampRequests';
import { useRampStore } from '../../catalog/rampStore';
import { openPayment } from '../../payments/payment';
import type { RampQuote } from '../../quotes/rampQuote';
import { resolveRampTrustedRedirectUrl, resolveRampTrustedWidgetOrigin } from '../../web/rampNavigation';
import { isCoinbaseInApp, toCoinbaseRequest } from '../purchase';
import { requestQuote, requireFairQuote } from '../requestReview';
import type { Checkout } from './createCheckout';
import { createHostedSession } from './createHostedSession';

/** Settles when the checkout is on screen. */
export async function openCheckout(checkout: Checkout): Promise<void> {
  const { purchase, review } = checkout;
  if (getRampBuyCheckoutKind(purchase.method) === 'moonpay-headless') return openMoonPay(checkout);
  if (!review) throw new Error(t('ramp.buy.reviewFirst', 'Review the offer before continuing'));
  takeQuote(checkout, review.quote);
  return isCoinbaseInApp(purchase)
    ? openCoinbase(checkout, review.quote)
    : openHostedPage(checkout, review.quote);
}

async function openMoonPay(checkout: Checkout): Promise<void> {
  const { purchase, details } = checkout;
  await checkout.leaveScreen();
  await presentSheet(SHEET_IDS.MOONPAY_HEADLESS_BUY, {
    paymentMethod: purchase.method,
    partnerOrderId: details.partnerOrderId,
    fiatCurrency: purchase.fiatCurrency,
    fiatAmount: purchase.fiatAmount,
    cryptoCurrency: purchase.cryptoCurrency,
    network: purchase.network,
    walletAddress: purchase.walletAddress,
    fundingIntentId: purchase.fundingIntentId,
    countryCode: purchase.countryCode,
    onOrderCreated: checkout.onOrderCreated,
    onFallbackToWidget: () => handOver(checkout),
    onSheetDidDismiss: checkout.onClosed,
  });
}

/** MoonPay's own page takes over. Its sheet stands there from the start, and says that the page is on its way. */
async function handOver(checkout: Checkout): Promise<void> {
  const { purchase } = checkout;
  let isClosed = false;
  await presentSheet(SHEET_IDS.RAMP_WEBVIEW, {
    providerName: getRampProviderLabel(purchase.provider),
    onClose: closePage,
    onSheetDidDismiss: () => {
      isClosed = true;
    },
  });
  try {
    const { quote } = await checkout.settle(requestQuote(checkout.ramp, purchase));
    takeQuote(checkout, quote);
    await openHostedPage(checkout, quote, () => !isClosed);
  } catch (error) {
    if (isClosed) return;
    closePage();
    // The sheet that asks has closed already.
    if (checkout.isWanted()) showErrorToast(describeCheckoutFailure(error));
    throw error;
  }
}

/** Takes the place of the notice that it is on its way, if that stands there. */
async function showPage(payload: SheetPayload<typeof SHEET_IDS.RAMP_WEBVIEW>): Promise<void> {
  const { openSheets, setPayload } = useSheetPayloadStore.getState();
  if (openSheets.has(SHEET_IDS.RAMP_WEBVIEW)) setPayload(SHEET_IDS.RAMP_WEBVIEW, payload);
  else await presentSheet(SHEET_IDS.RAMP_WEBVIEW, payload);
}

const closePage = () => void dismissSheet(SHEET_IDS.RAMP_WEBVIEW).catch(() => undefined);

async function openCoinbase(checkout: Checkout, { breakdown }: RampQuote): Promise<void> {
  const { purchase, details } = checkout;
  await checkout.leaveScreen();
  await presentSheet(SHEET_IDS.COINBASE_HEADLESS_BUY, {
    orderRequest: toCoinbaseRequest(purchase),
    transactionDetails: details,
    partnerOrderId: details.partnerOrderId,
    total: breakdown?.pay,
    skipReview: true,
    onOrderCreated: checkout.onOrderCreated,
    onOrderCompleted: (orderId) => checkout.onOrderCompleted(orderId, 'app'),
    onSheetDidDismiss: checkout.onClosed,
  });
}

/** The provider's own page. It opens only when the addresses that it may lead to are safe. */
async function openHostedPage(
  checkout: Checkout,
  { quoteId }: RampQuote,
  isAwaited = () => true,
): Promise<void> {
  const { purchase, details, settle } = checkout;
  const { provider, method } = purchase;
  const userAccessToken =
    provider === 'transak' ? await settle(checkout.getUserAccessToken(provider)) : undefined;
  // A code by mail may take longer to come than the offer stands.
  const expiresAt = checkout.review?.expiresAt;
  if (expiresAt && Date.parse(expiresAt) <= serverNow()) {
    throw new Error(t('relay.oldQuote', 'This quote has expired. Refresh it and try again.'));
  }
  const opening = createHostedSession(checkout, {
    provider,
    acceptedTerms: true,
    quoteId,
    fundingIntentId: purchase.fundingIntentId,
    userAccessToken: userAccessToken || undefined,
    widgetParams: buildRampWidgetParams({
      walletAddress: purchase.walletAddress,
      fiatCurrency: purchase.fiatCurrency,
      fiatAmount: purchase.fiatAmount,
      cryptoCurrency: purchase.cryptoCurrency,
      network: purchase.network,
      paymentMethod: method.id,
      partnerOrderId: details.partnerOrderId,
      quoteId,
      countryCode: purchase.countryCode,
      stateCode: purchase.stateCode,
    }),
  });
  const session = await settle(opening).catch((failure: unknown) => {
    // A token that has run out would be refused each time. The next try asks for a new one.
    const isRefused = failure instanceof NuvraError && [401, 403].includes(failure.status);
    if (userAccessToken && isRefused) useRampStore.getState().setUserAccessToken(null);
    throw failure;
  });
  const trustedRedirectUrl = resolveRampTrustedRedirectUrl(provider, session);
  const trustedWidgetOrigin = resolveRampTrustedWidgetOrigin(provider, session);
  await checkout.leaveScreen();
  if (!isAwaited()) return;

  const { walletAddress, countryCode } = purchase;
  const terms = { details, walletAddress, methodId: method.id, countryCode, page: 'opened' } as const;
  const open = () => openPayment(checkout.ramp, terms, (orderId) => checkout.onOrderCreated(orderId));
  let payment = open();
  let isClosed = false;
  await showPage({
    widgetUrl: session.widgetUrl,
    partnerOrderId: details.partnerOrderId,
    providerName: getRampProviderLabel(provider),
    trustedRedirectUrl,
    trustedWidgetOrigin,
    onLoaded: () => payment.learn({ page: 'loaded' }),
    onOrderCreated(orderId) {
      payment.follow(orderId);
      checkout.onOrderCreated(orderId);
    },
    onOrderCompleted(orderId) {
      payment.follow(orderId);
      checkout.onOrderCompleted(orderId, 'page');
    },
    onUnpaid: () => payment.learn({ refusedAt: Date.now() }),
    async onRetry() {
      const fate = await payment.findOut();
      // By now, another page may stand in the same sheet.
      if (isClosed) return false;
      if (fate?.kind === 'ended') checkout.onOrderEnded();
      if (fate?.kind === 'ordered') closePage();
      if (fate?.kind !== 'unpaid') return false;
      payment = open();
      return true;
    },
    onReturned: closePage,
    onClose: closePage,
    async onSheetDidDismiss() {
      isClosed = true;
      // Not every page tells of a payment.
      const fate = await payment.leave();
      if (fate?.kind === 'ended') checkout.onOrderEnded();
      checkout.onClosed();
    },
  });
}

/** Every quote passes here on its way to a payment page. The callbacks of the checkout learn from it what arrives. */
function takeQuote({ purchase, details }: Checkout, quote: RampQuote): void {
  requireFairQuote(quote, purchase);
  // Not every provider says it twice.
  const amount = quote.cryptoAmount ?? quote.breakdown?.receive?.amount.trim();
  details.amount = amount ? new Big(amount).toFixed() : '';
}

export const describeCheckoutFailure = (error: unknown): string =>
  messageOf(error) ?? t('ramp.buy.checkoutFailed', 'The checkout couldn’t be opened. Please try again.');
