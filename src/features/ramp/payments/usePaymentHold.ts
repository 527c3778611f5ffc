import type { RampService } from '@/core/sdk/funding/RampService';
import { t } from '@/ui/language';
import { usePaymentSearches } from './payment';
import { useResumedPayments } from './resumePayments';

/** What people read while nobody can tell whether they have paid. */
export const describePaymentSearch = (): string =>
  t(
    'ramp.payment.checking',
    'We’re checking whether your last checkout was paid. You can pay again once we know.',
  );

/** Why nobody can pay just now, if so. */
export function usePaymentHold(ramp: RampService | undefined): string | undefined {
  useResumedPayments(ramp);
  const isHeld = usePaymentSearches(({ unsettled }) => unsettled.size > 0);
  return isHeld ? describePaymentSearch() : undefined;
}
