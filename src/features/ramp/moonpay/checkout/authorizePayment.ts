import { isRefusal } from '@/core/sdk/NuvraError';
import { t } from '@/ui/language';
import { getErrorMessage } from '../moonPayTexts';
import { type CheckoutRun, isCheckoutOver } from './checkoutRun';
import { failCheckout } from './failCheckout';
import { allowPayment, settlePayment } from './lookUpPayment';
import { isQuoteLive } from './quoteRules';
import { updateOffer } from './requestQuote';

/**
 * Has the backend allow the payment into a Cash deposit. It is asked once in the life of a checkout, whatever comes of it:
 * the payment's own button works only afterwards.
 */
export async function authorizePayment(run: CheckoutRun): Promise<void> {
  const { payload, ramp, store } = run;
  const { fundingIntentId, partnerOrderId, session } = payload;
  const attemptId = session.fundingAttempt?.attemptId;
  const { quote, isAuthorizing } = store.getState();
  if (!ramp || !fundingIntentId || !attemptId || !quote || isAuthorizing || run.isCommitted) return;
  if (!isQuoteLive(quote)) {
    store.setState({ isOfferExpired: true });
    return updateOffer(run);
  }
  if (!allowPayment(run)) {
    return failCheckout(run, t('ramp.moonpay.paymentFailed', 'MoonPay payment failed'));
  }
  run.isCommitted = true;
  store.setState({ isAuthorizing: true });
  try {
    const authorized = await ramp.authorizeMoonPayFundingPayment(fundingIntentId, attemptId);
    if (isCheckoutOver(run)) return;
    if (authorized.partnerOrderId !== partnerOrderId) {
      return await failCheckout(run, t('ramp.moonpay.attemptChanged', 'MoonPay attempt changed'));
    }
    store.setState({ isAuthorized: true });
  } catch (error) {
    if (isCheckoutOver(run)) return;
    // With a lost answer nobody knows how far the payment came, and asking again could allow a second one.
    if (!isRefusal(error)) return await settlePayment(run);
    const text = t(
      'ramp.moonpay.authorizationFailed',
      "Check this payment's status before starting another purchase",
    );
    await failCheckout(run, getErrorMessage(error, text));
  } finally {
    store.setState({ isAuthorizing: false });
  }
}
