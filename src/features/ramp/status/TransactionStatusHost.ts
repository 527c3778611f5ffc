import { useEffect } from 'react';
import { getRampLifecycleEvents, track } from '@/core/analytics';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { t } from '@/ui/language';
import type { RampSdk } from '../catalog/providerCatalog';
import { noteOrderStatus, useBoughtDeposits, useOtherOrders } from '../payments/followedOrders';
import { useResumedPayments } from '../payments/resumePayments';
import { explainFailedOrder } from '../payments/undonePayments';
import { askForOrder } from './askForOrder';
import { readFailureReason, readOrderStatus } from './providerWords';
import {
  getInitialRampPollDelay,
  getRampPollDelay,
  isTerminalRampStatus,
  type RampTransaction,
  useTransactionStatus,
} from './transactionStatus';
import { useRefreshOnArrival } from './useRefreshOnArrival';

/** Follows the order of `useTransactionStatus` to its end, whatever screen is open. */
export function TransactionStatusHost(): null {
  const { sdk } = useNuvraSDK();
  const isAppActive = useIsAppActive();
  const followRound = useTransactionStatus((state) => state.followRound);
  const isRunning = useTransactionStatus(
    ({ activeTransaction }) => activeTransaction !== null && !isTerminalRampStatus(activeTransaction.status),
  );
  useEffect(() => {
    // Another round follows another order, or the same one from the beginning.
    return sdk && isAppActive && isRunning && followRound > 0 ? followOrder(sdk) : undefined;
  }, [sdk, isAppActive, isRunning, followRound]);
  useResumedPayments(sdk?.ramp);
  useOtherOrders(sdk?.ramp);
  useBoughtDeposits();
  useRefreshOnArrival();
  return null;
}

const readActive = () => useTransactionStatus.getState().activeTransaction;

/** Asks until the order has ended. Failures make the pauses longer, and never end it. */
function followOrder(sdk: RampSdk): () => void {
  let isStopped = false;
  let failures = 0;
  let timer = setTimeout(poll, getInitialRampPollDelay());

  async function poll() {
    const order = readActive();
    if (!order) return;
    const answer = await askForOrder(sdk.ramp, order).catch(() => undefined);
    // Another order may be shown by now, or none, since nobody is signed in.
    if (isStopped || readActive()?.id !== order.id) return;
    const { updateTransaction } = useTransactionStatus.getState();
    if (answer) {
      failures = 0;
      const status = readOrderStatus(answer, order.provider, order.createdAt);
      const reason = readFailureReason(answer, order.provider) ?? order.failureReason;
      trackProgress({ ...order, failureReason: reason }, status, answer.status);
      const failureReason = status === 'failed' ? explainFailedOrder(order.id, reason) : reason;
      updateTransaction(order.id, { status, failureReason, pollingError: undefined });
      noteOrderStatus(order.id, status, reason);
      if (isTerminalRampStatus(status)) return;
    } else {
      failures += 1;
      if (failures > 1) {
        const pollingError = t('ramp.status.unavailable', 'Status updates are temporarily unavailable.');
        updateTransaction(order.id, { pollingError });
      }
    }
    timer = setTimeout(poll, getRampPollDelay(failures));
  }

  return () => {
    isStopped = true;
    clearTimeout(timer);
  };
}

function trackProgress(
  order: RampTransaction,
  status: RampTransaction['status'],
  providerStatus: string | undefined,
): void {
  for (const event of getRampLifecycleEvents(order.status, status)) {
    void track(event, {
      direction: order.type === 'buy' ? 'onramp' : 'offramp',
      provider: order.provider,
      transaction_id: order.id,
      token_symbol: order.token,
      fiat_currency: order.fiatCurrency ?? null,
      provider_status: providerStatus ?? null,
      has_failure_reason: Boolean(order.failureReason),
    });
  }
}
