import { t } from '@/ui/language';
import { openPayment } from '../../payments/payment';
import { formatRampAssetSymbol } from '../../rampTexts';
import { readPaymentResult } from '../paymentResult';
import { type CheckoutRun, endWith, goTo } from './checkoutRun';

/** Call it before there is anything to pay with. False when the device cannot keep a note of the payment. */
export function allowPayment(run: CheckoutRun, quote = run.store.getState().quote): boolean {
  const { payload, ramp } = run;
  const { fiatAmount, fiatCurrency, cryptoCurrency, walletAddress, partnerOrderId } = payload;
  const { paymentMethod, countryCode } = payload;
  const token = formatRampAssetSymbol(cryptoCurrency);
  const details = {
    provider: 'moonpay',
    token,
    amount: quote?.destination.amount ?? '',
    fiatAmount,
    fiatCurrency,
    partnerOrderId,
  } as const;
  try {
    const terms = {
      details,
      methodId: paymentMethod.id,
      countryCode,
      walletAddress,
      moonPayIntentId: payload.fundingIntentId,
    };
    run.payment ??= openPayment(ramp, terms, (orderId) => payload.onOrderCreated?.(orderId));
    return true;
  } catch {
    return false;
  }
}

/** It turned out that nobody could pay here. */
export function takePaymentAway(run: CheckoutRun): void {
  run.payment?.forget();
  run.payment = undefined;
  run.lookUps += 1;
}

/**
 * Asks the backend what has become of the payment until it knows, also after the sheet has been closed. Nothing here pays
 * or starts anything. True when nobody has paid, as far as anybody can tell: what comes next is the caller's.
 */
export async function lookUpPayment(run: CheckoutRun, orderId?: string): Promise<boolean> {
  const { store, owner, payment, payload } = run;
  if (store.getState().end?.kind === 'pending') return false;
  if (!payment) return true;
  if (orderId) payment.learn({ moonPayOrderId: orderId });
  goTo(run, 'checking-result', {
    statusText: t('ramp.moonpay.checkingResult', 'Checking your payment with MoonPay'),
  });
  run.lookUps += 1;
  const { lookUps } = run;
  const fate = await payment.findOut(() => {
    if (!orderId) return endWith(run, readPaymentResult(undefined));
    // MoonPay has taken the payment, and the backend hears of it late.
    payment.follow(orderId);
    payload.onOrderCreated?.(orderId);
  });
  if (!owner.isCurrent() || run.lookUps !== lookUps) return false;
  if (fate?.kind === 'unpaid') {
    // The app still asks about it, whatever stands here next.
    void payment.leave();
    run.payment = undefined;
    return true;
  }
  const order = fate?.order && { ...fate.order, id: fate.order.id ?? payload.partnerOrderId };
  endWith(run, readPaymentResult(order));
  return false;
}

/** The same where nothing else can come of it. */
export async function settlePayment(run: CheckoutRun, orderId?: string, message?: string): Promise<void> {
  if (await lookUpPayment(run, orderId)) {
    endWith(run, { message: message ?? t('ramp.moonpay.paymentFailed', 'MoonPay payment failed') });
  }
}
