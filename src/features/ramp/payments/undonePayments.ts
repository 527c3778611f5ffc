import { noteOwner } from '@/core/session/owner';
import { t } from '@/ui/language';
import { isPaidAtOnce } from '../catalog/rampMethods';
import { isMisfitTransfer } from '../status/providerWords';
import { isUndone, type OpenPayment, readOpenPayments } from './openPayments';

/** For a payment that is undone. Whoever was charged all the same must not hear that nothing has happened. */
export function explainUndone({ methodId, end }: OpenPayment): string {
  const comesBack = isPaidAtOnce(methodId)
    ? t('ramp.payment.chargeReturned', 'If anything was charged, the provider returns it.')
    : t('ramp.payment.transferReturned', 'If you sent it, it comes back.');
  const reason = isMisfitTransfer(end?.reason) ? undefined : end?.reason?.replace(/\.$/, '');
  return [reason, comesBack].filter(Boolean).join(' · ');
}

/** What the banner says of an order that has failed for this reason. */
export function explainFailedOrder(orderId: string, reason: string | undefined): string | undefined {
  const payment = readOpenPayments(noteOwner().subject).find(({ followedAs }) => followedAs === orderId);
  const ended: OpenPayment | undefined = payment && { ...payment, end: { status: 'failed', reason } };
  return ended && isUndone(ended) ? explainUndone(ended) : reason;
}
