import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { t } from '@/ui/language';
import { canOpenMoonPayWidgetFallback } from '../../catalog/rampMethods';
import { getErrorMessage } from '../moonPayTexts';
import { trackMoonPayEvent } from '../moonPayTrail';
import { type CheckoutRun, endWith, goTo, isCheckoutOver, mayHavePaid } from './checkoutRun';
import { lookUpPayment } from './lookUpPayment';

/** Ends the checkout with a message. With a reason, the provider's hosted page takes over instead where it still may. */
export async function failCheckout(
  run: CheckoutRun,
  message: string,
  fallbackReason?: string,
): Promise<void> {
  if (isCheckoutOver(run)) return;
  // The payment's frame may have taken the money without a word: nothing offers to pay again before that is known.
  if (run.payment && !mayHavePaid(run)) {
    const isUnpaid = (await isUntouched(run)) || (await lookUpPayment(run));
    if (!isUnpaid || isCheckoutOver(run)) return;
  }
  if (fallbackReason && (await openHostedPage(run, new Error(message), fallbackReason))) return;
  endWith(run, { message });
}

/** A frame that can be heard would have said that its button was pressed. */
async function isUntouched({ payment, isFrameHeard }: CheckoutRun): Promise<boolean> {
  if (!payment || !isFrameHeard || (await payment.look())?.kind !== 'unpaid') return false;
  payment.release();
  return true;
}

/** True when the purchase is no longer this checkout's. */
async function openHostedPage(run: CheckoutRun, error: Error, reason: string): Promise<boolean> {
  const { payload, ramp, store, isCommitted, hasFallenBack } = run;
  const { fundingIntentId, session, onFallbackToWidget } = payload;
  const isPossible = canOpenMoonPayWidgetFallback({
    hasFallbackHandler: onFallbackToWidget !== undefined,
    didFallback: hasFallenBack,
    executionStarted: store.getState().isExecuting,
  });
  if (isCommitted || !isPossible) return false;

  const handOver = async () => {
    await dismissSheet(SHEET_IDS.MOONPAY_HEADLESS_BUY);
    await onFallbackToWidget?.(error);
  };
  if (fundingIntentId) {
    const attemptId = session.fundingAttempt?.attemptId;
    if (!ramp || !attemptId) return false;
    run.hasFallenBack = true;
    try {
      // The hosted page opens an attempt of its own. Two that are open could both be paid.
      await ramp.abandonFundingIntentCheckout(fundingIntentId, attemptId);
      if (isCheckoutOver(run)) return true;
      await handOver();
    } catch {
      endWith(run, {
        message: t(
          'ramp.moonpay.needsStatusCheck',
          'This payment needs a status check before another checkout can start',
        ),
      });
    }
    return true;
  }

  run.hasFallenBack = true;
  goTo(run, 'fallbackWidget', { statusText: t('ramp.moonpay.openingWidget', 'Opening MoonPay widget') });
  trackMoonPayEvent('moonpay_widget_fallback_opened', payload, { reason });
  try {
    await handOver();
  } catch (failure) {
    run.hasFallenBack = false;
    endWith(run, {
      message: getErrorMessage(failure, t('ramp.moonpay.widgetFailed', 'Failed to open MoonPay checkout')),
    });
  }
  return true;
}
