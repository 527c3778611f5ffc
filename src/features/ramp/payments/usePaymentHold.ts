import type { RampService } from '@/core/sdk/funding/RampService';
import { t } from '@/ui/language';
import type { PaymentDoubt } from './judgePayment';
import { useIsPaymentUnsettled, usePaymentDoubt } from './paymentSearches';
import { useResumedPayments } from './resumePayments';

/** What people read as long as the app asks whether they have paid. */
export const describePaymentSearch = (doubt: PaymentDoubt = 'checking'): string =>
  doubt === 'checking'
    ? t(
        'ramp.payment.checking',
        'We’re checking whether your last checkout was paid. You can pay again once we know.',
      )
    : doubt === 'unheard'
      ? t(
          'ramp.payment.unheard',
          'We haven’t heard of a payment for your last checkout yet. If you paid, don’t pay again: news can take some minutes.',
        )
      : t('ramp.payment.unlikely', 'Your last checkout seems unpaid so far.');

/** Why nobody can pay just now, if so. */
export function usePaymentHold(ramp: RampService | undefined): string | undefined {
  useResumedPayments(ramp);
  const doubt = usePaymentDoubt();
  return useIsPaymentUnsettled() ? describePaymentSearch(doubt) : undefined;
}
