import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { isOverdue } from '@/features/transfers/relay/whyNeverPaid';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { type Translate, useTranslation } from '@/ui/language';
import { openPendingSend } from '../openSend';
import { truncateSendAddress } from '../recipient/recipientInput';
import { type PendingSendOperation, readFingerprint, type SendLabel } from './pendingSendRecord';
import { PENDING_SEND_OPERATION_STATE, putReturnedSendAway, usePendingSends } from './pendingSendStore';
import { describeSendTo } from './tellOfEarlierSend';

/** By this a record is found again, also after a restart. */
export const idOfSend = ({ attemptNonce, fingerprint }: PendingSendOperation): string =>
  attemptNonce ?? fingerprint;

/** Records of earlier versions have no label. */
export const labelOfSend = ({ label, fingerprint }: PendingSendOperation): SendLabel =>
  label ?? { amount: '', recipient: truncateSendAddress(readFingerprint(fingerprint)?.recipient) };

/** Whether nobody but support can say what has become of it. */
export const isSendStuck = ({ isTold, createdAt }: PendingSendOperation, now: number): boolean =>
  isTold === true || isOverdue({ startedAt: createdAt }, now);

/** What the person has sent to others, until it is known to have arrived. */
export function useSendsOnTheirWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const now = usePredictionClock(useIsScreenShown());
  return usePendingSends()
    .filter(({ state }) => state !== PENDING_SEND_OPERATION_STATE.PREPARING)
    .map((record): MoneyOnItsWay => {
      const id = idOfSend(record);
      const label = labelOfSend(record);
      return {
        id: `send:${id}`,
        title: describeSendTo(label),
        amount: label.amount || undefined,
        ...describe(record, now, t),
        action: t('chat.message.details', 'Details'),
        open: () => openPendingSend(id),
      };
    });
}

function describe(
  record: PendingSendOperation,
  now: number,
  t: Translate,
): Pick<MoneyOnItsWay, 'stage' | 'detail' | 'onDismiss'> {
  if (record.hasReturned) {
    return {
      stage: 'returned',
      detail: t('relay.status.refundedDetail', 'The bridge could not deliver, and sent your money back.'),
      onDismiss: () => void putReturnedSendAway(record).catch(() => undefined),
    };
  }
  return isSendStuck(record, now)
    ? {
        stage: 'stuck',
        detail: t('send.card.stuck', 'Nobody can say yet whether it has arrived. Don’t send it again.'),
      }
    : { stage: 'moving', detail: t('relay.status.unconfirmed', 'Not confirmed yet') };
}
