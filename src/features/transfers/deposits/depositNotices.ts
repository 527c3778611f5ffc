import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { validItems } from '@/core/schemas';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { serverNow } from '@/core/serverClock';
import { deviceHome } from '@/core/stores/homes';
import { isAwaited } from '@/features/deposit/data/awaitedDeposits';
import { getFundingDepositGlobalToastId, receiptStrip } from '@/features/deposit/data/receiptTexts';
import { openDepositReceipt } from '@/features/deposit/entry/fundingRoutes';
import { getBalanceLabel } from '@/features/deposit/flow/depositBalances';
import { useTransactionStatus } from '@/features/ramp/status/transactionStatus';
import { showErrorToast, showSuccessToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';

const MOST_REMEMBERED = 200;
const OLDEST_NEWS_MS = 300_000;

const NoticeIds = v.fallback(validItems(v.string()), []);
const keyOf = (userId: string | number) => `funding:receipt-notices:${userId}`;

/** The deposits whose end this person has been told of, oldest first. Kept over a sign-out: nothing is told twice. */
export async function readToldDeposits(userId: string | number): Promise<Set<string>> {
  const text = await deviceHome.async.getItem(keyOf(userId)).catch(() => null);
  return new Set(v.parse(NoticeIds, parseJson(text ?? '')));
}

/** Whether they were saved. A failure is nobody's concern: the next save has the same ids again. */
export async function saveToldDeposits(userId: string, told: ReadonlySet<string>): Promise<boolean> {
  const newest = JSON.stringify([...told].slice(-MOST_REMEMBERED));
  return deviceHome.async.setItem(keyOf(userId), newest).then(
    () => true,
    () => false,
  );
}

/** Tells how the deposit ended, unless that is old news that nobody waits for. */
export function tellOfDeposit(deposit: DepositIntent): void {
  const { id, status, destination, completedAt, failedAt, statusChangedAt, updatedAt } = deposit;
  const endedAt = Date.parse(completedAt ?? failedAt ?? statusChangedAt ?? updatedAt);
  const isOld = serverNow() - endedAt > OLDEST_NEWS_MS;
  if (deposit.suppressCompletionNotice || (isOld && !isAwaited(deposit))) return;
  const options = {
    id: getFundingDepositGlobalToastId(id),
    duration: 6000,
    onPress: () => openDepositReceipt(deposit),
  };
  if (status === 'completed') {
    // A purchase that has gone through says that the money should arrive soon.
    const { activeTransaction, dismissTransaction } = useTransactionStatus.getState();
    if (activeTransaction?.type === 'buy' && activeTransaction.status === 'completed') dismissTransaction();
    showSuccessToast(t('deposit.notice.arrived', 'Deposit arrived'), {
      ...options,
      isNews: true,
      description:
        destination === 'polymarket'
          ? t('deposit.notice.arrivedInCash', 'Your deposit arrived in Cash.')
          : receiptStrip(deposit, getBalanceLabel(destination, t)).title,
    });
  } else {
    showErrorToast(t('deposit.notice.attention', 'Deposit needs attention'), {
      ...options,
      description: t('deposit.notice.openReceipt', 'Open your deposit receipt for details and support.'),
    });
  }
}
