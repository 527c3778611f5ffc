import { useAuth } from '@/core/auth/AuthProvider';
import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { isOverdue } from '@/features/transfers/relay/whyNeverPaid';
import { describeReturn } from '@/features/transfers/usdce/describeReturn';
import { useOlderDollars } from '@/features/transfers/usdce/useOlderDollars';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { type Translate, useTranslation } from '@/ui/language';
import { openPendingSend } from '../openSend';
import { truncateSendAddress } from '../recipient/recipientInput';
import { describeLostMoney } from './findPendingSendEnd';
import {
  PENDING_SEND_OPERATION_KIND,
  type PendingSendOperation,
  readFingerprint,
  type SendLabel,
} from './pendingSendRecord';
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
  const isShown = useIsScreenShown();
  const now = usePredictionClock(isShown);
  const sends = usePendingSends();
  const usdceRaw = useOlderDollars(isShown && sends.some(({ hasReturned }) => hasReturned));
  // Such an account sends the dollar that its cash was made from, and gets that one back.
  const isUsdce = useAuth().user?.polymarketWalletType === 'deposit' && usdceRaw > 0n;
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
  if (record.hasReturned) {
    return {
      stage: 'returned',
      detail: describeReturn(isUsdce, t),
      onDismiss: () => void putReturnedSendAway(record).catch(() => undefined),
    };
  }
  // Only the bridge says for certain that it has not delivered.
  if (record.isTold && record.kind === PENDING_SEND_OPERATION_KIND.RELAY) {
    return { stage: 'stuck', detail: describeLostMoney() };
  }
  return isSendStuck(record, now)
    ? {
        stage: 'stuck',
        detail: t('send.card.stuck', 'Nobody can say yet whether it has arrived. Don’t send it again.'),
      }
    : { stage: 'moving', detail: t('relay.status.unconfirmed', 'Not confirmed yet') };
}
