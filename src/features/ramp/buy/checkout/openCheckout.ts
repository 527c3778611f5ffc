import Big from 'big.js';
import { messageOf } from '@/core/errorMessage';
import { NuvraError } from '@/core/sdk/NuvraError';
import { dismissSheet, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { getRampBuyCheckoutKind, getRampProviderLabel } from '../../catalog/rampMethods';
import { buildRampWidgetParams } from '../../catalog/rampRequests';
import { useRampStore } from '../../catalog/rampStore';
import type { RampQuote } from '../../quotes/rampQuote';
import { resolveRampTrustedRedirectUrl, resolveRampTrustedWidgetOrigin } from '../../web/rampNavigation';
import type { RampTransactionDetails } from '../buyFlowTypes';
import { isCoinbaseInApp, toCoinbaseRequest } from '../purchase';
import { requestQuote } from '../requestReview';
import { type Checkout, isCheckoutOpen } from './createCheckout';
import { createHostedSession } from './createHostedSession';

/** Settles when the checkout is on screen. */
export async function openCheckout(checkout: Checkout): Promise<void> {
  const { purchase, review, details } = checkout;
  if (getRampBuyCheckoutKind(purchase.method) === 'moonpay-headless') return openMoonPay(checkout);
  if (!review) throw new Error(t('ramp.buy.reviewFirst', 'Review the offer before continuing'));
  noteQuote(details, review.quote);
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
    onOrderCreated(orderId) {
      checkout.onOrderCreated(orderId);
      // Found only after the sheet was closed: what has been paid must not stand there to be bought again.
      if (!isCheckoutOpen()) checkout.onClosed();
    },
    async onFallbackToWidget() {
      try {
        const { quote } = await checkout.settle(requestQuote(checkout.ramp, purchase));
        noteQuote(details, quote);
        await openHostedPage(checkout, quote);
      } catch (error) {
        // The sheet that asks has closed already.
        if (checkout.isWanted()) showErrorToast(describeCheckoutFailure(error));
        throw error;
      }
    },
    onSheetDidDismiss: checkout.onClosed,
  });
}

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
async function openHostedPage(checkout: Checkout, { quoteId }: RampQuote): Promise<void> {
  const { purchase, details, settle } = checkout;
  const { provider, method } = purchase;
  const userAccessToken =
    provider === 'transak' ? await settle(checkout.getUserAccessToken(provider)) : undefined;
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
  const session = await opening.catch((failure: unknown) => {
    // A token that has run out would be refused each time. The next try asks for a new one.
    const isRefused = failure instanceof NuvraError && [401, 403].includes(failure.status);
    if (userAccessToken && isRefused) useRampStore.getState().setUserAccessToken(null);
    throw failure;
  });
  const trustedRedirectUrl = resolveRampTrustedRedirectUrl(provider, session);
  const trustedWidgetOrigin = resolveRampTrustedWidgetOrigin(provider, session);
  await checkout.leaveScreen();
  const close = () => void dismissSheet(SHEET_IDS.RAMP_WEBVIEW).catch(() => undefined);
  await presentSheet(SHEET_IDS.RAMP_WEBVIEW, {
    widgetUrl: session.widgetUrl,
    partnerOrderId: details.partnerOrderId,
    providerName: getRampProviderLabel(provider),
    trustedRedirectUrl,
    trustedWidgetOrigin,
    onOrderCreated: checkout.onOrderCreated,
    onOrderCompleted: (orderId) => checkout.onOrderCompleted(orderId, 'page'),
    onReturned: close,
    onClose: close,
    onSheetDidDismiss: () => void checkout.onPageClosed(),
  });
}

/** The callbacks of a checkout all get the same record, so they learn of the quote as soon as it is there. */
function noteQuote(details: RampTransactionDetails, { cryptoAmount }: RampQuote): void {
  details.amount = cryptoAmount === undefined ? '' : new Big(cryptoAmount).toFixed();
}

export const describeCheckoutFailure = (error: unknown): string =>
  messageOf(error) ?? t('ramp.buy.checkoutFailed', 'The checkout couldn’t be opened. Please try again.');
