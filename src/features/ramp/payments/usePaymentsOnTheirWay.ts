import { useMinute } from '@/core/markets/useMinute';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { noteOwner } from '@/core/session/owner';
import { type Translate, useTranslation } from '@/ui/language';
import { getRampProviderLabel } from '../catalog/rampMethods';
import { useTransactionStatus } from '../status/transactionStatus';
import { describePayment } from './describePayment';
import type { PaymentDoubt } from './judgePayment';
import { openPaymentReceipt } from './openPaymentReceipt';
import {
  forgetOpenPayment,
  hasBecomeDeposit,
  type OpenPayment,
  paysForCash,
  usePaymentRecords,
} from './openPayments';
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
    if (hasBecomeDeposit(payment)) return [];
    const doubt = searches.get(details.partnerOrderId)?.doubt;
    // Its checkout is still open, or nothing seems to have been paid.
    if (!followedAs && !end && (doubt === undefined || doubt === 'unlikely')) return [];
    const { stage, message } = describePayment(payment, doubt, now, t);
    const isUnpaid = payment.isUnpaid && !end;
    return {
      id: `payment-${details.partnerOrderId}`,
      title: t('relay.status.route', '{{from}} → {{to}}', {
        from: getRampProviderLabel(details.provider),
        to: paysForCash(payment) ? t('topup.cash', 'Cash') : details.token,
      }),
      amount: write(payment),
      stage,
      detail: (followedAs || end) && !isUnpaid ? message : describeSearchShortly(doubt, t),
      action: t('chat.message.details', 'Details'),
      open: () => openPaymentReceipt(payment),
      onDismiss:
        isUnpaid || ['stuck', 'returned', 'undone'].includes(stage) ? () => dismiss(payment) : undefined,
    };
  });
}

/** A card has little room. */
const describeSearchShortly = (doubt: PaymentDoubt | undefined, t: Translate): string =>
  doubt === 'checking'
    ? t('ramp.card.checking', 'We’re checking whether it was paid.')
    : t('ramp.card.unheard', 'No news of it yet. If you paid, don’t pay again.');

function dismiss(payment: OpenPayment): void {
  const { activeTransaction, dismissTransaction } = useTransactionStatus.getState();
  if (activeTransaction && activeTransaction.id === payment.followedAs) dismissTransaction();
  forgetOpenPayment(noteOwner().subject, payment);
}
