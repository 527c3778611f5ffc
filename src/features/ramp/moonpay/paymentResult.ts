import type { RampOrder } from '@/core/sdk/funding/rampRecords';
import { t } from '@/ui/language';
import { isTerminalRampStatus, mapRampStatus } from '../status/transactionStatus';

/**
 * What became of a payment. "pending": the provider has the purchase. "confirmed": it has failed for certain. "unknown":
 * nobody could tell, so the money may be gone.
 */
export interface MoonPayPaymentResult {
  kind: 'pending' | 'confirmed' | 'unknown';
  title: string;
  message: string;
  /** The provider's id of a purchase that it has. */
  orderId?: string;
}

/** Only an order that the backend shows says anything. One without a status is there all the same. */
export function readPaymentResult(
  order: Pick<RampOrder, 'id' | 'status' | 'failureReason'> | undefined,
): MoonPayPaymentResult {
  const { id, status: word, failureReason } = order ?? {};
  const status = mapRampStatus(word, 'moonpay');
  if (isTerminalRampStatus(status) && status !== 'completed') {
    return { kind: 'confirmed', ...moonPayPaymentErrorCopy({ confirmedFailure: true, failureReason }) };
  }
  if (!id) return { kind: 'unknown', ...moonPayPaymentErrorCopy({ confirmedFailure: false }) };
  return {
    kind: 'pending',
    title:
      status === 'completed'
        ? t('ramp.moonpay.result.completed', 'Payment confirmed')
        : t('ramp.moonpay.result.processing', 'Your payment is processing'),
    message: t(
      'ramp.moonpay.result.pendingMessage',
      'MoonPay has your purchase. Close checkout to follow its progress while delivery is confirmed. Don’t start another payment for this purchase.',
    ),
    orderId: id,
  };
}

export function moonPayPaymentErrorCopy({
  confirmedFailure,
  failureReason,
}: {
  confirmedFailure: boolean;
  failureReason?: string | null;
}): { title: string; message: string } {
  if (!confirmedFailure) {
    return {
      title: t('ramp.moonpay.result.unknown', 'We couldn’t confirm your payment'),
      message: t(
        'ramp.moonpay.result.unknownMessage',
        'We’re checking whether MoonPay received your payment. Check its status before starting another purchase.',
      ),
    };
  }
  if (failureReason?.toLowerCase().includes('declin')) {
    return {
      title: t('ramp.moonpay.result.declined', 'Your payment was declined'),
      message: t(
        'ramp.moonpay.result.declinedMessage',
        'MoonPay could not authorize this payment. You can close checkout and try a different card or payment method.',
      ),
    };
  }
  return {
    title: t('ramp.moonpay.result.failed', 'Your payment wasn’t completed'),
    message: t(
      'ramp.moonpay.result.failedMessage',
      'MoonPay confirmed that this purchase failed. Close checkout to choose another payment method.',
    ),
  };
}
