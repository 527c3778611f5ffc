import { t } from '@/ui/language';
import { isActiveStoredCard, type MoonPayConnection } from '../kit/kitRecords';
import { getErrorMessage } from '../moonPayTexts';
import { trackMoonPayEvent } from '../moonPayTrail';
import { type CheckoutRun, goTo, isCheckoutOver } from './checkoutRun';
import { failCheckout } from './failCheckout';
import { failUnsupportedMethod, showAddCard, showOffer } from './requestQuote';

/** The checkout's first question: how does the person stand with the provider? */
export async function checkConnection(run: CheckoutRun): Promise<void> {
  const text = t('ramp.moonpay.connectionCheckFailed', 'MoonPay could not be reached');
  try {
    const answer = await run.client.getConnection();
    if (isCheckoutOver(run)) return;
    if (answer.ok) return handleConnection(run, answer.value.data);
    return failCheckout(run, getErrorMessage(answer.error, text), 'connection_check_failed');
  } catch (error) {
    return failCheckout(run, getErrorMessage(error, text), 'connection_check_failed');
  }
}

/** Goes on from the person's standing with the provider, at the start and whenever they have connected an account. */
export function handleConnection(run: CheckoutRun, connection: MoonPayConnection): Promise<void> {
  const { status, reason, capabilities, mismatch } = connection;
  const isWallet = run.paymentKind !== undefined && run.paymentKind.type !== 'card';
  run.isGuest =
    status === 'connectionRequired' && capabilities?.guestCheckout === true && !mismatch && isWallet;
  if (run.isGuest) return showOffer(run);

  switch (status) {
    case 'active':
      return loadPaymentMethods(run);
    case 'connectionRequired':
      showConnect(run);
      return Promise.resolve();
    case 'termsAcceptanceRequired':
      return askForTerms(run);
    case 'pending':
      return failCheckout(
        run,
        t(
          'ramp.moonpay.accountPending',
          'MoonPay is still reviewing this account. Try again after the review is complete',
        ),
      );
    case 'failed':
      return failCheckout(
        run,
        reason ?? t('ramp.moonpay.accountRefused', 'MoonPay could not approve this account for checkout'),
      );
    case 'unavailable':
      return failCheckout(
        run,
        t('ramp.moonpay.regionUnavailable', 'MoonPay is not available for this region'),
      );
    default:
      return failCheckout(
        run,
        t('ramp.moonpay.connectionUnknown', 'MoonPay returned an unsupported connection status'),
      );
  }
}

export function showConnect(run: CheckoutRun): void {
  run.isGuest = false;
  goTo(run, 'connect', { statusText: t('ramp.moonpay.connecting', 'Connecting MoonPay account') });
  trackMoonPayEvent('moonpay_connect_presented', run.payload);
}

async function askForTerms(run: CheckoutRun): Promise<void> {
  if (!run.canAcceptTerms) {
    const text = t('ramp.moonpay.termsRequired', 'MoonPay needs you to review its terms');
    return failCheckout(run, text, 'connected_terms_required');
  }
  if (!run.isCommitted) return run.onTermsRequired();
  return failCheckout(
    run,
    t('ramp.moonpay.termsAfterPayment', 'Review the status of this payment before restarting checkout'),
  );
}

/** Finds out whether the chosen way to pay is open, and with which card. `newCardId` names one that was just added. */
export async function loadPaymentMethods(run: CheckoutRun, newCardId?: string): Promise<void> {
  const { client, paymentKind } = run;
  if (!paymentKind) return failUnsupportedMethod(run);
  goTo(run, 'loading-methods', {
    statusText: t('ramp.moonpay.loadingMethods', 'Loading MoonPay payment methods'),
  });
  const { round } = run;
  const text = t('ramp.moonpay.methodsFailed', 'Failed to load MoonPay payment methods');
  const answer = await client.getPaymentMethods().catch((error: unknown) => ({ ok: false as const, error }));
  if (run.round !== round || isCheckoutOver(run)) return;
  if (!answer.ok) return failCheckout(run, getErrorMessage(answer.error, text), 'payment_methods_failed');

  const { paymentMethods, paymentMethodConfigs } = answer.value.data;
  const { type, label } = paymentKind;
  const config = paymentMethodConfigs.find((one) => one.type === type);
  if (!config?.availability?.active) {
    const unavailable = t(
      'ramp.moonpay.methodUnavailable',
      '{{method}} is not available through MoonPay for this checkout',
      { method: label },
    );
    return failCheckout(run, unavailable, 'payment_method_unavailable');
  }
  if (config.capabilities?.requiresWidget) {
    const hostedOnly = t(
      'ramp.moonpay.methodHosted',
      '{{method}} requires the hosted MoonPay widget for this checkout',
      { method: label },
    );
    return failCheckout(run, hostedOnly, 'payment_method_requires_widget');
  }
  const storedCards = paymentMethods.filter(isActiveStoredCard);
  const card = storedCards.find(({ id }) => id === newCardId) ?? storedCards[0];
  run.store.setState({ storedCards, card: type === 'card' ? card : undefined });
  if (type === 'card' && !card) return showAddCard(run);
  return showOffer(run);
}
