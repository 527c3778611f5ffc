import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { useAuth } from '@/core/auth/AuthProvider';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { observePrivateChanges } from '@/core/realtime/privateChanges';
import { isRecord } from '@/core/records';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { ABANDONED_MS } from '@/core/wallet/operations/findPaymentEnd';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { type CashOutAttempt, cashOutIsOpen, useCashOutAttemptStore } from './attemptStore';
import { isCashOutRunning } from './executeCashOut';
import { readDepositMark } from './payout/depositMark';
import type { Deposit } from './payout/settleDeposit';
import { tellEnding } from './tellEnding';

/** Calls `onChange` whenever a cash-out may have moved on. Returns what stops it. */
export const observeCashOutUpdates = (
  onChange: () => void,
  onLive: (isLive: boolean) => void,
): (() => void) =>
  observePrivateChanges(
    { type: 'CASH_OUT_CHANGED', idField: 'cashOutId', mostRemembered: 50 },
    onChange,
    onLive,
  );

/** While the socket signals changes, polling only makes up for a lost signal. */
export function cashOutObserverRefetchInterval({
  open,
  streamConnected,
}: {
  open: boolean;
  streamConnected: boolean;
}): number | false {
  if (!open) return false;
  return streamConnected ? 15_000 : 3000;
}

/** Follows the person's cash-out to its end, whatever screen is open and whichever device started it. */
export function CashOutRecoveryHost(): null {
  const { user } = useAuth();
  const account = String(user?.id ?? '');
  const sender = user?.bnbWallet ?? '';
  const isEnabled = useIsAppActive() && account !== '';
  const attempt = useCashOutAttemptStore(({ attempts }) => attempts[account]);
  const queryClient = useQueryClient();
  const { scheduleBalanceRefresh } = useBalanceRefresh();
  const [streamConnected, setStreamConnected] = useState(false);

  useQuery({
    queryKey: ['cash-out-observer', account, findableId(attempt) ?? null],
    queryFn: ({ signal }) => followCashOut({ account, sender }, signal),
    enabled: isEnabled,
    retry: false,
    refetchInterval: cashOutObserverRefetchInterval({ open: cashOutIsOpen(attempt), streamConnected }),
    staleTime: 0,
    gcTime: 0,
  });

  useEffect(() => {
    if (!isEnabled) return;
    const refresh = () => void queryClient.invalidateQueries({ queryKey: ['cash-out-observer', account] });
    const stop = observeCashOutUpdates(refresh, setStreamConnected);
    return () => {
      stop();
      setStreamConnected(false);
    };
  }, [isEnabled, account, queryClient]);

  const { record, notified } = attempt ?? {};
  const tell = useEffectEvent(() => record && tellEnding(account, record));
  const isUntold = record?.active === false && !notified;
  useEffect(() => {
    if (isUntold) tell();
  }, [isUntold]);

  const stage = record?.stage;
  useEffect(() => {
    if (!stage) return;
    const timers = scheduleBalanceRefresh();
    return () => {
      for (const timer of timers) clearTimeout(timer);
    };
  }, [stage, scheduleBalanceRefresh]);

  return null;
}

type Payee = Pick<Deposit, 'account' | 'sender'>;

const findableId = (attempt: CashOutAttempt | undefined) =>
  attempt?.legacy ? undefined : attempt?.cashOutId;

/** Reads the cash-out that the app remembers, or else the one that the backend runs, into the store. */
async function followCashOut(payee: Payee, signal: AbortSignal): Promise<null> {
  const { account } = payee;
  // While this device creates or signs one, that run reads the record itself.
  if (isCashOutRunning(account)) return null;
  const owner = noteOwner();
  const attemptNow = () => useCashOutAttemptStore.getState().attempts[account];
  const attempt = attemptNow();
  const record = await owner.settle(readCashOut(attempt, signal));
  // One that was cleared while it was being read must not come back.
  if (signal.aborted || attemptNow()?.cashOutId !== attempt?.cashOutId) return null;
  if (attempt && record?.cashOutId !== attempt.cashOutId) forgetUnheard(account, attempt);
  if (!record) return null;
  useCashOutAttemptStore.getState().observe(account, record);
  await followDeposit(payee, record);
  return null;
}

/**
 * The app was closed before the backend heard of it: by now nobody creates it any more, and nothing has left. Or it ended so
 * long ago that the backend has forgotten it.
 */
function forgetUnheard(account: string, attempt: CashOutAttempt): void {
  const { cashOutId, createdAt, record, legacy, notified, isKnown } = attempt;
  if (record || legacy || !cashOutIsOpen(attempt) || serverNow() - createdAt < ABANDONED_MS) return;
  useCashOutAttemptStore.getState().clear(account, cashOutId);
  // Earlier versions noted only that the person had heard of its end.
  if (!isKnown && !notified) showErrorToast(t('cashOut.error.notStarted', 'Cash out could not be started.'));
}

async function readCashOut(
  attempt: CashOutAttempt | undefined,
  signal: AbortSignal,
): Promise<CashOutStatus | undefined> {
  const client = getPredictionsClient();
  const cashOutId = findableId(attempt);
  if (cashOutId && cashOutIsOpen(attempt)) {
    try {
      return await client.getCashOut(cashOutId, { signal });
    } catch (error) {
      if (!isRecord(error) || error.status !== 404) throw error;
    }
  }
  return client.getActiveCashOut({ signal });
}

/**
 * Finds out what became of a deposit that was not seen to end, and tells the backend of one that has left. Where that
 * fails, the next look tries again.
 */
async function followDeposit(payee: Payee, { cashOutId, stage, legs }: CashOutStatus): Promise<void> {
  if (stage !== 'finish_sending' || legs.payout?.depositTxHash || !readDepositMark(cashOutId)) return;
  const { reportSentDeposit } = await import('./payout/settleDeposit');
  await reportSentDeposit({ ...payee, cashOutId }).catch(() => undefined);
}
