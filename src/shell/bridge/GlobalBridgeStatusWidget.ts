import { usePathname } from 'expo-router';
import { useEffect, useRef } from 'react';
import {
  type ActiveBridgeTransaction,
  clearBridge,
  selectActiveTransaction,
  useBridgeStatusStore,
} from '@/features/transfers/bridge/bridgeStatusStore';
import { showErrorToast, showLoadingToast, showSuccessToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';

const UNDER_WAY = ['pending', 'waiting', 'depositing', 'submitted', 'delayed'];
const FAILED = ['failure', 'refund', 'refunded'];
const SILENT_SCREENS = ['/transfer-action', '/send'];
const SUCCESS_MS = 3000;
const FAILURE_MS = 5000;

/** Tells by toast how the active bridge transfer goes. It waits while a screen is open that shows this itself. */
export function GlobalBridgeStatusWidget() {
  const transaction = useBridgeStatusStore(selectActiveTransaction);
  const pathname = usePathname();
  const isSilent = SILENT_SCREENS.includes(pathname) || pathname.startsWith('/funding/');
  const told = useRef<string>(undefined);

  useEffect(() => {
    if (!transaction) told.current = undefined;
    if (!transaction || isSilent || told.current === stageOf(transaction)) return;
    told.current = stageOf(transaction);
    tell(transaction);
  }, [transaction, isSilent]);
  return null;
}

const stageOf = ({ id, startedAt, status }: ActiveBridgeTransaction) => `${id}/${startedAt}/${status}`;

function tell(transaction: ActiveBridgeTransaction): void {
  const { status, amount = '', fromToken, toToken = '' } = transaction;
  const id = `bridge-status-${transaction.id}`;
  if (UNDER_WAY.includes(status)) {
    const description = fromToken
      ? `${amount} ${fromToken} -> ${toToken}`.trim()
      : t('bridgeStatus.wait', 'Please wait...');
    showLoadingToast(t('bridgeStatus.inProgress', 'Transfer in progress'), { id, description });
  } else if (status === 'success') {
    const description = t('bridgeStatus.available', 'Funds are now available');
    showSuccessToast(t('bridgeStatus.complete', 'Transfer complete!'), {
      id,
      description,
      duration: SUCCESS_MS,
    });
    clearLater(transaction, SUCCESS_MS);
  } else if (FAILED.includes(status)) {
    const description = t('bridgeStatus.unsuccessful', 'Transaction was unsuccessful');
    showErrorToast(t('bridgeStatus.failed', 'Transfer failed'), { id, description, duration: FAILURE_MS });
    clearLater(transaction, FAILURE_MS);
  }
}

/** No change of screen stops this timer, and it leaves a newer transfer alone. */
function clearLater(finished: ActiveBridgeTransaction, delayMs: number): void {
  setTimeout(() => {
    const { activeTransaction } = useBridgeStatusStore.getState();
    if (activeTransaction && stageOf(activeTransaction) === stageOf(finished)) clearBridge();
  }, delayMs);
}
