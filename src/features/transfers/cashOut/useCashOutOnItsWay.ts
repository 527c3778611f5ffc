import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { useTranslation } from '@/ui/language';
import { openCashOut } from '../entry/cashOutRoutes';
import { useCashOutAttemptStore } from './attemptStore';
import { CASH_OUT_SOURCE } from './cashOutModel';
import { isCashLate, isCashMoving } from './cashOutProgress';
import { getCashOutStatusCopy } from './cashOutStatusCopy';
import { useOwnAttempt } from './keptUsdc';
import { clearDepositMark, type DepositState, useDepositState } from './payout/depositMark';
import { describeAmount } from './payout/payable';

/** The person's cash-out, until it has been paid or they have seen that it was not. */
export function useCashOutOnItsWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const attempt = useOwnAttempt((own) => own);
  const deposit = useDepositState(attempt?.cashOutId);
  const now = usePredictionClock(useIsScreenShown());
  const { record, dismissed, ownerAccount = '' } = attempt ?? {};
  if (!attempt || !record || dismissed || record.clientDismissed || record.stage === 'settled') return [];
  const { cashOutId, request } = record;
  const stage = stageOf(record, deposit, now);
  const { title, description } = getCashOutStatusCopy({ attempt, deposit }, t);
  const from = request.source === CASH_OUT_SOURCE.USDC ? 'USDC' : t('cashOut.source.cash', 'Cash');
  return [
    {
      id: `cash-out:${cashOutId}`,
      title:
        stage === 'unfinished'
          ? t('cashOut.status.finish', 'Finish your cash-out')
          : t('relay.status.route', '{{from}} → {{to}}', { from, to: t('cashOut.yourBank', 'Your bank') }),
      amount: describeAmount(record),
      stage,
      detail: {
        moving: title,
        stuck: t('relay.status.late', 'Still processing'),
        unfinished: description,
        returned: description,
      }[stage],
      action:
        stage === 'unfinished' ? t('common.continue', 'Continue') : t('chat.message.details', 'Details'),
      open: openCashOut,
      onDismiss: record.active
        ? undefined
        : () => {
            clearDepositMark(cashOutId);
            useCashOutAttemptStore.getState().clear(ownerAccount, cashOutId);
          },
    },
  ];
}

function stageOf(record: CashOutStatus, deposit: DepositState, now: number) {
  if (!record.active) return 'returned';
  if (isCashLate(record, deposit, now)) return 'stuck';
  return isCashMoving(record, deposit) ? 'moving' : 'unfinished';
}
