import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';

/**
 * Providers say "failed" of money that they have taken, too. Only a payment that was declined has surely moved none: nothing
 * is left to look after.
 */
export const isDeclined = (status: string, reason = ''): boolean =>
  status === 'failed' && /declin/i.test(reason);

/** For whoever has left its checkout. */
export const tellOfDecline = (reason: string | undefined): void =>
  void showErrorToast(t('ramp.moonpay.result.declined', 'Your payment was declined'), {
    description: reason,
  });
