import { mayBeForgotten } from '@/core/chains/mayBeForgotten';
import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { isLate, isOverdue } from '@/features/transfers/relay/whyNeverPaid';
import { describeReturn } from '@/features/transfers/usdce/describeReturn';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { type Translate, useTranslation } from '@/ui/language';
import { useReturnedUsdce } from '../cash/useReturnedUsdce';
import { openPendingSend } from '../openSend';
import { truncateSendAddress } from '../recipient/recipientInput';
import { describeLostMoney, isCashSend } from './findPendingSendEnd';
import {
  isSendForgotten,
  PENDING_SEND_OPERATION_KIND,
  type PendingSendOperation,
  readFingerprint,
  type SendLabel,
} from './pendingSendRecord';
import { PENDING_SEND_OPERATION_STATE, putSendAway, usePendingSends } from './pendingSendStore';
import { describeSendTo } from './tellOfEarlierSend';

/** By this a record is found again, also after a restart. */
export const idOfSend = ({ attemptNonce, fingerprint }: PendingSendOperation): string =>
  attemptNonce ?? fingerprint;

/** Records of earlier versions have no label. */
export const labelOfSend = ({ label, fingerprint }: PendingSendOperation): SendLabel =>
  label ?? { amount: '', recipient: truncateSendAddress(readFingerprint(fingerprint)?.recipient) };

/** Whether nobody but support can say what has become of it. */
export const isSendStuck = ({ isTold, isLost, createdAt }: PendingSendOperation, now: number): boolean =>
  isTold === true || isLost === true || isOverdue({ startedAt: createdAt }, now);

/** Of a cash send whose payment has surely gone out: whether the bridge takes longer than it should. */
export const isDeliveryLate = (record: PendingSendOperation, now: number): boolean | undefined =>
  isCashSend(record) && record.state === PENDING_SEND_OPERATION_STATE.SUBMITTED
    ? isLate({ startedAt: record.createdAt }, now)
    : undefined;

/** What the person has sent to others, until it is known to have arrived. */
export function useSendsOnTheirWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const isShown = useIsScreenShown();
  const now = usePredictionClock(isShown);
  const sends = usePendingSends();
  const hasReturned = sends.some((record) => record.hasReturned);
  const isUsdce = useReturnedUsdce(hasReturned, isShown) > 0n;
  return sends
    .filter(({ state }) => state !== PENDING_SEND_OPERATION_STATE.PREPARING)
    .map((record): MoneyOnItsWay => {
      const id = idOfSend(record);
      const label = labelOfSend(record);
      return {
        id: `send:${id}`,
        title: describeSendTo(label),
        amount: label.amount || undefined,
        ...describe(record, { now, isUsdce }, t),
        action: t('chat.message.details', 'Details'),
        open: () => openPendingSend(id),
      };
    });
}

function describe(
  record: PendingSendOperation,
  { now, isUsdce }: { now: number; isUsdce: boolean },
  t: Translate,
): Pick<MoneyOnItsWay, 'stage' | 'detail' | 'onDismiss'> {
  const onDismiss = () => void putSendAway(record).catch(() => undefined);
  if (record.hasReturned) return { stage: 'returned', detail: describeReturn(isUsdce, t), onDismiss };
  // Only the bridge says for certain that it has not delivered.
  if (record.isLost || (record.isTold && record.kind === PENDING_SEND_OPERATION_KIND.RELAY)) {
    return { stage: 'stuck', detail: describeLostMoney(), onDismiss };
  }
  if (isSendForgotten(record)) {
    return {
      stage: 'unclear',
      detail: t(
        'send.card.forgotten',
        'The network no longer tells whether it has arrived. Ask the recipient.',
      ),
      onDismiss,
    };
  }
  if (isSendStuck(record, now)) {
    // Perhaps nobody will ever say how it has ended. What the wallet has sent itself may still wait for its block.
    const isOver = record.nonce === undefined && mayBeForgotten(record.createdAt, now);
    return {
      stage: 'stuck',
      detail: t('send.card.stuck', 'Nobody can say yet whether it has arrived. Don’t send it again.'),
      onDismiss: isOver ? onDismiss : undefined,
    };
  }
  const isDelayed = isDeliveryLate(record, now);
  if (isDelayed === undefined) {
    return { stage: 'moving', detail: t('relay.status.unconfirmed', 'Not confirmed yet') };
  }
  return {
    stage: 'moving',
    detail: isDelayed
      ? t(
          'relay.status.doNotResend',
          'This takes longer than usual. Don’t send this amount again: it may still arrive.',
        )
      : t('relay.status.soon', 'Usually less than a minute'),
  };
}
