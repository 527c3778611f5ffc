import { track } from '@/core/analytics';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { showErrorToast, showSuccessToast } from '@/ui/feedback/showToast';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import { useCashOutAttemptStore } from './attemptStore';
import { describeBeforeFee, getCashOutStatusCopy } from './cashOutStatusCopy';
import { describeAmount } from './payout/payable';

let openScreens = 0;

/** From now on a screen shows how the cash-out ends, until the returned function is called. */
export function showEnding(): () => void {
  openScreens += 1;
  return () => {
    openScreens -= 1;
  };
}

/** The last word on a cash-out, once: on its screen, or by a toast for somebody who has closed that. */
export function tellEnding(account: string, record: CashOutStatus): void {
  const { cashOutId, stage } = record;
  useCashOutAttemptStore.getState().markNotified(account, cashOutId);
  const isPaid = stage === 'settled';
  void track(isPaid ? 'flow_completed' : 'flow_failed', {
    flow: 'cashout',
    attempt_id: cashOutId,
    step: stage,
    outcome: isPaid ? 'confirmed' : stage,
    evidence: 'backend_status',
  });
  if (openScreens > 0) {
    if (isPaid) haptics.success();
    return;
  }
  const { title, description } = getCashOutStatusCopy({ attempt: { record }, deposit: 'unsent' }, t);
  if (isPaid) showSuccessToast(title, { description: `${describeAmount(record)} · ${describeBeforeFee(t)}` });
  else showErrorToast(title, { description });
}
