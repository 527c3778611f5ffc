import { useMinute } from '@/core/markets/useMinute';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { noteOwner } from '@/core/session/owner';
import { useTranslation } from '@/ui/language';
import { getRampProviderLabel } from '../catalog/rampMethods';
import { useTransactionStatus } from '../status/transactionStatus';
import { describePayment } from './describePayment';
import { openPaymentReceipt } from './openPaymentReceipt';
import { forgetOpenPayment, type OpenPayment, paysForCash, usePaymentRecords } from './openPayments';
import { usePaymentSearches } from './paymentSearches';
import { usePaidAmount } from './usePaidAmount';

/** The person's payments by card or bank that have not bought anything yet, or never will. */
export function usePaymentsOnTheirWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const now = useMinute();
  const write = usePaidAmount();
  const { payments } = usePaymentRecords();
  const { searches } = usePaymentSearches();
  return payments.flatMap((payment) => {
    const { details, followedAs, end } = payment;
    const doubt = searches.get(details.partnerOrderId)?.doubt;
    // Its checkout is still open, or nothing seems to have been paid.
    if (!followedAs && !end && (doubt === undefined || doubt === 'unlikely')) return [];
    const { stage, message } = describePayment(payment, doubt, now, t);
    return {
      id: `payment-${details.partnerOrderId}`,
      title: t('relay.status.route', '{{from}} → {{to}}', {
        from: getRampProviderLabel(details.provider),
        to: paysForCash(payment) ? t('topup.cash', 'Cash') : details.token,
      }),
      amount: write(payment),
      stage,
      detail: message,
      action: t('chat.message.details', 'Details'),
      open: () => openPaymentReceipt(payment),
      onDismiss: stage === 'stuck' || stage === 'returned' ? () => dismiss(payment) : undefined,
    };
  });
}

function dismiss(payment: OpenPayment): void {
  const { activeTransaction, dismissTransaction } = useTransactionStatus.getState();
  if (activeTransaction && activeTransaction.id === payment.followedAs) dismissTransaction();
  forgetOpenPayment(noteOwner().subject, payment);
}
