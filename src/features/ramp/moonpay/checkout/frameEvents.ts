/*
 * Turns what the provider's frames report into the next step of one checkout. Each handler takes
 * the shared run and one event, sets a status text or a step, and hands over to the connection,
 * offer, failure or settlement code. The payment and challenge handlers also keep notes on the
 * run's payment: that a try has begun, or that the provider refused it. Where such a note is due,
 * it is made before the failure or settlement call, because those calls look the payment up.
 */
import { reportMessage } from '@/core/analytics/errors/crashReporter';
import { isRecord, readText } from '@/core/records';
import { t } from '@/ui/language';
import type { AddCardEvent, ChallengeEvent, ConnectEvent, PaymentEvent } from '../kit/frames';
import { getErrorMessage } from '../moonPayTexts';
import { hashBreadcrumbValue, trackMoonPayEvent } from '../moonPayTrail';
import { type CheckoutRun, goTo, mayHavePaid } from './checkoutRun';
import { handleConnection, loadPaymentMethods, showConnect } from './connectAccount';
import { failCheckout } from './failCheckout';
import { allowPayment, settlePayment, takePaymentAway } from './lookUpPayment';
import { showOffer, updateOffer } from './requestQuote';

const say = ({ store }: CheckoutRun, statusText: string) => store.setState({ statusText });

export async function hearConnect(run: CheckoutRun, event: ConnectEvent): Promise<void> {
  if (event.kind === 'ready') {
    say(run, t('ramp.moonpay.connect', 'Connect MoonPay account'));
  } else if (event.kind === 'complete') {
    trackMoonPayEvent('moonpay_connect_completed', run.payload, { status: event.payload.status });
    await handleConnection(run, event.payload);
  } else {
    const text = t('ramp.moonpay.connectFailed', 'MoonPay connection failed');
    const reason = getErrorMessage(event.payload, text);
    trackMoonPayEvent('moonpay_connect_failed', run.payload, { reason });
    // Without a fallback reason, failCheckout never tries the hosted page: the checkout ends with
    // this message.
    await failCheckout(run, reason);
  }
}

export async function hearAddCard(run: CheckoutRun, event: AddCardEvent): Promise<void> {
  if (event.kind === 'complete') {
    // The event may come without a card id; the methods are then loaded with none singled out.
    await loadPaymentMethods(run, event.payload?.paymentMethod?.id);
  } else if (event.kind === 'cancelled') {
    // Somebody who only looked for another card goes back to the offer.
    if (run.store.getState().card) await showOffer(run);
    else await failCheckout(run, t('ramp.moonpay.noCard', 'A card is needed to pay'));
  } else if (event.kind === 'error') {
    const text = t('ramp.moonpay.addCardFailed', 'MoonPay could not add this card');
    await failCheckout(run, getErrorMessage(event.payload, text));
  }
}

export async function hearPayment(run: CheckoutRun, event: PaymentEvent): Promise<void> {
  switch (event.kind) {
    case 'ready':
      // From here on failCheckout may take a look that says "unpaid" as proof that nobody paid,
      // since a pressed button would have been heard. Until then it has to ask the backend.
      run.isFrameHeard = true;
      say(run, t('ramp.moonpay.paymentReady', 'Ready for payment'));
      break;
    case 'buttonPressed':
      say(run, t('ramp.moonpay.submitting', 'Submitting payment'));
      noteExecution(run);
      break;
    case 'complete':
      // Completion may be the first thing heard, so the payment is opened here if need be. Without
      // one, lookUpPayment answers that nobody has paid, and settlePayment would end a finished
      // purchase as failed.
      noteExecution(run);
      await settlePayment(run, event.payload?.transaction?.id);
      break;
    case 'challenge':
      // A bank asks only about a payment that is being made.
      noteExecution(run);
      goTo(run, 'challenge', { challengeUrl: event.payload.url });
      trackMoonPayEvent('moonpay_challenge_presented', run.payload);
      break;
    case 'quoteExpired':
      // While a payment is executing, requestQuote drops the answer to an update unless this flag
      // is set. It has to be set before the request goes out.
      run.isOfferAwaited = true;
      await updateOffer(run);
      break;
    case 'unsupported': {
      // Nobody can have pressed a button that the device doesn't show, so the payment is forgotten
      // and failCheckout can go on without a look-up. Once execution has begun the payment stays,
      // and is looked up first.
      if (!run.store.getState().isExecuting) takePaymentAway(run);
      const method = { method: run.paymentKind?.label };
      const text = t('ramp.moonpay.deviceUnsupported', '{{method}} is not supported on this device', method);
      await failCheckout(run, text, 'payment_method_unsupported_on_device');
      break;
    }
    case 'error':
      reportPaymentError(run, event.payload);
      // Once the payment is authorized or its button pressed, an error leaves open whether the money has gone.
      noteRefusal(run, event);
      // The error text is only shown if the look-up finds the payment unpaid; otherwise the
      // order's own result ends the checkout.
      if (mayHavePaid(run)) await settlePayment(run, undefined, paymentErrorText(event.payload));
      else await failCheckout(run, paymentErrorText(event.payload));
  }
}

/** The provider says that nothing was paid. A frame that says nothing, says nothing of that either. */
function noteRefusal({ payment }: CheckoutRun, event: PaymentEvent | ChallengeEvent): void {
  // Silence leaves refusedAt as it was, so a frame that merely stopped answering doesn't count as
  // a refusal.
  if (event.kind === 'error' && event.isSilence) return;
  payment?.learn({ refusedAt: Date.now() });
}

/**
 * May be called several times for one try. An open payment is kept and the tracking event is sent
 * once while isExecuting holds, but an earlier refusal is cleared on each call: after refusal and
 * a second press, only the second try counts.
 */
function noteExecution(run: CheckoutRun): void {
  const { store, payload } = run;
  allowPayment(run);
  // Whatever was said of the last try.
  run.payment?.learn({ refusedAt: undefined });
  if (store.getState().isExecuting) return;
  store.setState({ isExecuting: true });
  trackMoonPayEvent('moonpay_headless_execution_started', payload);
}

const paymentErrorText = (error: unknown) =>
  getErrorMessage(error, t('ramp.moonpay.paymentFailed', 'MoonPay payment failed'));

/**
 * The error's code goes before its kind, which is read only when the code gives no text. An error
 * that isn't a record has neither. The order id leaves the app only as a hash.
 */
function reportPaymentError({ payload, paymentKind }: CheckoutRun, error: unknown): void {
  const { code, kind } = isRecord(error) ? error : {};
  const errorCode = readText(code) ?? readText(kind);
  const purchase = hashBreadcrumbValue(payload.partnerOrderId);
  trackMoonPayEvent('moonpay_headless_execution_failed', payload, {
    reason: 'payment_event_error',
    errorCode,
    errorMessage: paymentErrorText(error),
    externalTransactionIdHash: purchase,
  });
  reportMessage('MoonPay payment execution error', {
    level: 'warning',
    tags: { provider: 'moonpay', paymentMethod: paymentKind?.type ?? 'unknown' },
    extra: { code: errorCode, attemptIdHash: purchase },
  });
}

const GUEST_UPGRADE = 'guest_checkout_limit_upgrade';

export async function hearChallenge(run: CheckoutRun, event: ChallengeEvent): Promise<void> {
  if (event.kind === 'ready') {
    return say(run, t('ramp.moonpay.verify', 'Complete MoonPay verification'));
  }
  if (event.kind === 'complete') {
    const { flow, status, transaction } = event.payload;
    trackMoonPayEvent('moonpay_challenge_completed', run.payload);
    // A transaction is settled whatever the flow says. Without one, a guest upgrade with the
    // status "upgraded" goes back to the offer, and with another status to connecting an account.
    if (flow === 'buy' || transaction) await settlePayment(run, transaction?.id);
    else if (flow === GUEST_UPGRADE && status !== 'upgraded') showConnect(run);
    else await showOffer(run);
    return;
  }
  noteRefusal(run, event);
  if (event.kind === 'cancelled') {
    const text = t(
      'ramp.moonpay.verificationClosed',
      "Verification was closed. Check this payment's status before starting another purchase",
    );
    // Once the run is committed, a closed guest upgrade no longer leads to connecting an account,
    // but to the same warning as other closed challenges.
    if (event.payload.flow === GUEST_UPGRADE && !run.isCommitted) showConnect(run);
    else await failCheckout(run, text);
  } else {
    // The bank may have let the payment through before its page broke off.
    if (run.store.getState().isExecuting) return await settlePayment(run);
    const text = t('ramp.moonpay.verificationFailed', 'MoonPay verification failed');
    await failCheckout(run, getErrorMessage(event.payload, text));
  }
}
