import { track } from '@/core/analytics';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { isRecord } from '@/core/records';
import { noteOwner } from '@/core/session/owner';
import { type CashOutAttempt, useCashOutAttemptStore } from './attemptStore';

/** Makes room for another cash-out. False for one whose payout can no longer be stopped: it stays. */
export async function giveUpCashOut(
  account: string,
  { cashOutId, record }: CashOutAttempt,
): Promise<boolean> {
  void track('flow_recovery_requested', {
    flow: 'cashout',
    attempt_id: cashOutId,
    recovery_action: 'start_over',
  });
  const { observe, dismiss, clear } = useCashOutAttemptStore.getState();
  if (!record?.active) {
    clear(account, cashOutId);
    return true;
  }
  try {
    const { cashOut } = await noteOwner().settle(getPredictionsClient().abandonCashOut(cashOutId));
    observe(account, cashOut);
    dismiss(account, cashOutId);
    return true;
  } catch (error) {
    if (!isRecord(error) || error.code !== 'CASH_OUT_ALREADY_SENT') throw error;
    return false;
  }
}
