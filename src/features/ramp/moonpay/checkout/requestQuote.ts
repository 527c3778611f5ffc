/*
 * Asks the provider for offers and stores those that may be paid. A first request clears the old
 * offer, while an update leaves it on screen until a better answer is there; both run through
 * requestQuote. Each request raises the run's round, so that only the latest may act on its
 * answer. Failures of a first request go to failCheckout, whereas an update that could still
 * succeed later is only counted as failed.
 */
import { isSameAddress } from '@/features/deposit/data/depositChecks';
import { t } from '@/ui/language';
import { disclosureKey } from '../disclosures/paymentDisclosures';
import type { MoonPayQuote } from '../kit/kitRecords';
import type { MoonPayAnswer } from '../kit/moonPayClient';
import { getErrorMessage } from '../moonPayTexts';
import { hashBreadcrumbValue, trackMoonPayEvent } from '../moonPayTrail';
import { type CheckoutRun, goTo, isCheckoutOver } from './checkoutRun';
import { failCheckout } from './failCheckout';
import { allowPayment } from './lookUpPayment';
import { buildQuoteRequest, findQuoteFault, isQuoteLive } from './quoteRules';

/** The provider will not quote this checkout any more, however often it is asked. */
const FINAL_CODES = new Set(['unauthorized', 'forbidden', 'bad_request', 'unprocessable_entity']);

/** Goes to the offer, and asks for a new one. */
export function showOffer(run: CheckoutRun): Promise<void> {
  const { paymentKind, store } = run;
  // A card payment can't be quoted before a card is chosen, so adding one comes first and no
  // request is sent.
  if (paymentKind?.type === 'card' && !store.getState().card) {
    showAddCard(run);
    return Promise.resolve();
  }
  // With the quote cleared, updateOffer comes back to showOffer instead of updating an offer that
  // isn't there.
  goTo(run, 'quote', {
    statusText: t('ramp.moonpay.gettingQuote', 'Getting MoonPay quote'),
    quote: undefined,
    failedUpdates: 0,
    isOfferExpired: false,
  });
  return requestQuote(run, false);
}

export function showAddCard(run: CheckoutRun): void {
  goTo(run, 'add-card', { statusText: t('ramp.moonpay.addCard', 'Add a card with MoonPay') });
  trackMoonPayEvent('moonpay_add_card_presented', run.payload);
}

/** Asks once more while the offer stays on screen; what fails leaves it there. */
export function updateOffer(run: CheckoutRun): Promise<void> {
  return run.store.getState().quote ? requestQuote(run, true) : showOffer(run);
}

async function requestQuote(run: CheckoutRun, isUpdate: boolean): Promise<void> {
  const { payload, client, paymentKind, store } = run;
  if (!paymentKind) return failUnsupportedMethod(run);
  // If request 1 is still open when request 2 raises the round to 2, the answer to request 1 finds
  // 2 instead of 1 and is dropped, whether it succeeded or failed.
  run.round += 1;
  const { round } = run;
  // The checkout has moved on, or the payment runs on the offer that it was started with.
  const isTooLate = () =>
    run.round !== round ||
    isCheckoutOver(run) ||
    (isUpdate && store.getState().isExecuting && !run.isOfferAwaited);
  // The count also drives the next try: useOfferUpdates sets a new timer whenever it changes, and
  // after a failure waits only the shortest time.
  const noteFailedUpdate = () => store.setState({ failedUpdates: store.getState().failedUpdates + 1 });
  const defaultText = t('ramp.moonpay.quoteFailed', 'Failed to get MoonPay quote');

  const cardId = store.getState().card?.id;
  trackMoonPayEvent('moonpay_quote_request_started', payload, {
    quotePaymentMethodType: paymentKind.type,
    storedPaymentMethodIdHash: cardId && hashBreadcrumbValue(cardId),
  });
  let answer: MoonPayAnswer<MoonPayQuote>;
  try {
    answer = await client.getQuote(buildQuoteRequest(payload, paymentKind, cardId));
  } catch (error) {
    // Lateness is checked before the failure is used. Otherwise an outdated request could end a
    // checkout that has already moved on.
    if (isTooLate()) return;
    if (isUpdate) return noteFailedUpdate();
    return failCheckout(run, getErrorMessage(error, defaultText));
  }
  if (isTooLate()) return;

  if (!answer.ok) {
    if (!isUpdate) return failCheckout(run, getErrorMessage(answer.error, defaultText), 'quote_failed');
    // Other codes may pass, so the old offer stays and the update is tried again. A final code
    // ends even an update.
    if (!FINAL_CODES.has(answer.error.code)) return noteFailedUpdate();
    const text = t('ramp.moonpay.updateRefused', 'MoonPay could not update this checkout');
    return failCheckout(run, getErrorMessage(answer.error, text));
  }
  const quote = answer.value.data;
  // What is paid for must arrive nowhere else.
  const isForThisWallet = !quote.wallet || isSameAddress(quote.wallet.address, payload.walletAddress);
  if (!quote.executable || !isForThisWallet) {
    // A guest may get past the obstacle by a challenge, as long as the run isn't committed.
    // hearChallenge then decides whether a new offer is asked for. A quote for another wallet
    // never gets this far.
    if (isForThisWallet && run.isGuest && quote.challenge && !run.isCommitted) {
      return goTo(run, 'challenge', { challengeUrl: quote.challenge.url });
    }
    const text = t(
      'ramp.moonpay.quoteNotExecutable',
      'MoonPay returned a non-executable quote for this checkout',
    );
    return failCheckout(run, text, 'quote_not_executable');
  }
  const fault = findQuoteFault(quote, payload);
  if (fault) return failCheckout(run, fault.message, fault.fallbackReason);

  trackMoonPayEvent('moonpay_quote_succeeded', payload);
  trackMoonPayEvent('moonpay_quote_context', payload, {
    sourceAssetCode: quote.source.asset.code,
    destinationAssetCode: quote.destination.asset.code,
    quoteExecutable: quote.executable,
    quotePaymentMethodType: quote.paymentMethod?.type,
    paymentDisclosureIds: quote.paymentDisclosures.map(disclosureKey).join(','),
    quoteWalletAddressHash: quote.wallet && hashBreadcrumbValue(quote.wallet.address),
  });
  // An update that has already expired on arrival doesn't replace the offer; it counts as failed,
  // which brings on another try.
  if (isUpdate && !isQuoteLive(quote)) return noteFailedUpdate();
  // Into a Cash deposit, nobody can pay before the payment is authorized.
  if (!payload.fundingIntentId && !allowPayment(run, quote)) return failCheckout(run, defaultText);
  // Cleared only once a usable offer is here. Were it cleared earlier, a retry after a failed
  // update would be dropped while the payment is executing.
  run.isOfferAwaited = false;
  store.setState({ quote, failedUpdates: 0, isOfferExpired: false });
}

export const failUnsupportedMethod = (run: CheckoutRun): Promise<void> =>
  failCheckout(
    run,
    t(
      'ramp.moonpay.methodUnsupported',
      'Selected MoonPay payment method is not supported for headless checkout',
    ),
    'unsupported_headless_payment_method',
  );
