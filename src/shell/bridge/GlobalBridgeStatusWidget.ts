import { usePathname } from 'expo-router';
import { useEffect, useRef } from 'react';
import {
  type ActiveBridgeTransaction,
  clearBridge,
  selectBridgeTransactions,
  UNTRACKED,
  useBridgeStatusStore,
} from '@/features/transfers/bridge/bridgeStatusStore';
import { showErrorToast, showLoadingToast, showSuccessToast } from '@/ui/feedback/showToast';
import { dismissToast } from '@/ui/feedback/toastLayer';
import { t } from '@/ui/language';

const UNDER_WAY = ['pending', 'waiting', 'depositing', 'submitted', 'delayed'];
const FAILED = ['failure', 'refund', 'refunded'];
const SILENT_SCREENS = ['/transfer-action', '/send'];
const SUCCESS_MS = 3000;
const FAILURE_MS = 5000;
const UNTRACKED_MS = 5000;

/** Tells by toast how each bridge transfer goes. It waits while a screen is open that shows this itself. */
export function GlobalBridgeStatusWidget() {
  const transactions = useBridgeStatusStore(selectBridgeTransactions);
  const pathname = usePathname();
  const isSilent = SILENT_SCREENS.includes(pathname) || pathname.startsWith('/funding/');
  /** What the toast of each transfer says, by the transfer's id. */
  const told = useRef(new Map<string, string>());

  useEffect(() => {
    const stages = new Map(transactions.map((one) => [one.id, stageOf(one)]));
    for (const [id, stage] of told.current) {
      const now = stages.get(id);
      // A toast must not go on about a transfer that has ended, or that a screen has told of.
      if (now === stage || (now && !isSilent)) continue;
      told.current.delete(id);
      dismissToast(toastOf(id));
    }
    if (isSilent) return;
    for (const transaction of transactions) {
      const stage = stageOf(transaction);
      if (told.current.get(transaction.id) === stage) continue;
      told.current.set(transaction.id, stage);
      tell(transaction);
    }
  }, [transactions, isSilent]);

  // Nobody would take them away any more.
  useEffect(() => {
    const { current: shown } = told;
    return () => {
      for (const id of shown.keys()) dismissToast(toastOf(id));
      shown.clear();
    };
  }, []);
  return null;
}

const toastOf = (transactionId: string) => `bridge-status-${transactionId}`;
const stageOf = ({ startedAt, status }: ActiveBridgeTransaction) => `${startedAt}/${status}`;

/** "25 Cash -> USDC"; nothing for one without a name. */
const nameRoute = ({ amount = '', fromToken, toToken = '' }: ActiveBridgeTransaction): string | undefined =>
  fromToken && `${amount} ${fromToken} -> ${toToken}`.trim();

/** Several may end at once. */
const nameEnd = (transaction: ActiveBridgeTransaction, end: string): string =>
  [nameRoute(transaction), end].filter(Boolean).join(' · ');

function tell(transaction: ActiveBridgeTransaction): void {
  const { status } = transaction;
  const id = toastOf(transaction.id);
  if (UNDER_WAY.includes(status)) {
    const description = nameRoute(transaction) ?? t('bridgeStatus.wait', 'Please wait...');
    const isUntracked = transaction.id.startsWith(UNTRACKED);
    showLoadingToast(t('bridgeStatus.inProgress', 'Transfer in progress'), {
      id,
      description,
      duration: isUntracked ? UNTRACKED_MS : undefined,
    });
    // No end of it will ever be heard.
    if (isUntracked) clearLater(transaction, UNTRACKED_MS);
  } else if (status === 'success') {
    const end = transaction.arrival ?? t('bridgeStatus.available', 'Funds are now available');
    showSuccessToast(t('bridgeStatus.complete', 'Transfer complete!'), {
      id,
      description: nameEnd(transaction, end),
      duration: SUCCESS_MS,
    });
    clearLater(transaction, SUCCESS_MS);
  } else if (FAILED.includes(status)) {
    const description =
      status === 'failure'
        ? (nameRoute(transaction) ?? t('bridgeStatus.unsuccessful', 'Transaction was unsuccessful'))
        : nameEnd(transaction, t('relay.status.sentBack', 'Sent back'));
    const { openReceipt } = transaction;
    showErrorToast(t('bridgeStatus.failed', 'Transfer failed'), {
      id,
      description,
      duration: FAILURE_MS,
      action: openReceipt && { label: t('chat.message.details', 'Details'), onPress: openReceipt },
    });
    clearLater(transaction, FAILURE_MS);
  }
}

/** No change of screen stops this timer. */
function clearLater(finished: ActiveBridgeTransaction, delayMs: number): void {
  setTimeout(() => {
    const { transactions } = useBridgeStatusStore.getState();
    const isSame = transactions.some((one) => one.id === finished.id && stageOf(one) === stageOf(finished));
    if (isSame) clearBridge(finished.id);
  }, delayMs);
}
