import { useEffect, useEffectEvent, useRef } from 'react';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { serverNow } from '@/core/serverClock';
import { isSameAddress } from './depositChecks';
import { receiptTime, TERMINAL_DEPOSIT_STATUSES } from './depositReceipts';

const LONGEST_REFRESH_MS = 2000;

/** What has been seen since an address is on screen. */
interface ArrivalWatch {
  startedAt: number;
  /** Transfers that were on their way during this watch. */
  pending: Set<string>;
  isClosing: boolean;
  isCancelled: boolean;
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * Closes the screen once money has arrived at the address it shows, with the balances already refreshed. `transfers`
 * are receipts, never the intent itself.
 */
export function useCloseOnDepositArrival(
  intent: DepositIntent | null | undefined,
  transfers: readonly DepositIntent[] | undefined,
  onClose: () => void,
): void {
  const { refreshBalances } = useBalanceRefresh();
  const watch = useRef<ArrivalWatch>(undefined);
  const address = intent && [
    intent.userId,
    intent.id,
    intent.destinationAddress,
    intent.originChainId,
    intent.originCurrency,
  ];
  const scope = address?.join(':') ?? '';

  const close = useEffectEvent(() => onClose());
  const refresh = useEffectEvent((polymarketProxyAddress: string) =>
    refreshBalances(undefined, { polymarketProxyAddress }),
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: another address is another watch
  useEffect(() => {
    const started: ArrivalWatch = {
      startedAt: serverNow(),
      pending: new Set(),
      isClosing: false,
      isCancelled: false,
    };
    watch.current = started;
    return () => {
      started.isCancelled = true;
      clearTimeout(started.timer);
    };
  }, [scope]);

  useEffect(() => {
    const current = watch.current;
    if (!current || current.isClosing || !intent || !hasArrived(current, intent, transfers ?? [])) return;
    current.isClosing = true;
    let isDone = false;
    const finish = () => {
      if (isDone || current.isCancelled) return;
      isDone = true;
      clearTimeout(current.timer);
      close();
    };
    current.timer = setTimeout(finish, LONGEST_REFRESH_MS);
    refresh(intent.destinationAddress).then(finish, finish);
  }, [intent, transfers]);
}

/** Notes what is still on its way, and finds the first deposit that is worth closing for. */
function hasArrived(
  watch: ArrivalWatch,
  intent: DepositIntent,
  transfers: readonly DepositIntent[],
): boolean {
  return transfers.some((transfer) => {
    if (!isForSameAccount(transfer, intent)) return false;
    if (!TERMINAL_DEPOSIT_STATUSES.has(transfer.status)) {
      watch.pending.add(transfer.id);
      return false;
    }
    if (transfer.status !== 'completed' || transfer.suppressCompletionNotice) return false;
    const time = receiptTime(transfer);
    return Number.isFinite(time) && (watch.pending.has(transfer.id) || time >= watch.startedAt);
  });
}

const isForSameAccount = (transfer: DepositIntent, intent: DepositIntent): boolean =>
  transfer.userId === intent.userId &&
  transfer.originChainId === intent.originChainId &&
  isSameAddress(transfer.originCurrency, intent.originCurrency) &&
  isSameAddress(transfer.destinationAddress, intent.destinationAddress);
