import { useEffect, useEffectEvent } from 'react';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import type { RampService } from '@/core/sdk/funding/RampService';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { noteOwner } from '@/core/session/owner';
import { useDepositActivity } from '@/features/deposit/data/depositQueries';
import { getPaymentMethodOptionId } from '../buy/choices/paymentMethodOptions';
import { rememberPurchase } from '../lastRampChoice';
import { showPurchase } from '../screens/showPurchase';
import { askForOrder } from '../status/askForOrder';
import { type RampStatus, readFailureReason, readOrderStatus } from '../status/providerWords';
import { isTerminalRampStatus, isUnpaidRampStatus, useTransactionStatus } from '../status/transactionStatus';
import { isDeclined, tellOfDecline } from './declinedPayments';
import { matchDeposits } from './matchDeposits';
import {
  closePayment,
  forgetOpenPayment,
  hasBecomeDeposit,
  LONGEST_PAYMENT_MS,
  type OpenPayment,
  paysForCash,
  readOpenPayments,
  saveOpenPayment,
  usePaymentRecords,
} from './openPayments';

// Payments of which the provider has an order, from then on until its end.

/** Of the orders that were followed, the newest that still runs is shown. One that takes for ever is named elsewhere. */
export async function showRunningOrder(ramp: RampService, payments: OpenPayment[]): Promise<void> {
  const owner = noteOwner();
  const running = await findRunning(ramp, payments);
  const newest = running.findLast(({ openedAt }) => Date.now() - openedAt < LONGEST_PAYMENT_MS);
  // What the person has begun in the meantime stays.
  if (!newest?.followedAs || !owner.isCurrent() || useTransactionStatus.getState().activeTransaction) return;
  showPurchase(newest.followedAs, newest.details);
}

/** Asks about each order once, and notes those that have ended. */
async function findRunning(ramp: RampService, payments: OpenPayment[]): Promise<OpenPayment[]> {
  const owner = noteOwner();
  const found = await Promise.all(
    payments.map(async (payment) => {
      const { followedAs: id = '', details, openedAt } = payment;
      const { provider, partnerOrderId: externalTransactionId } = details;
      const order = await askForOrder(ramp, { id, externalTransactionId, provider }).catch(() => undefined);
      const status = order && readOrderStatus(order, provider, openedAt);
      if (status && owner.isCurrent()) noteOrderStatus(id, status, readFailureReason(order, provider));
      return status && isTerminalRampStatus(status) ? [] : payment;
    }),
  );
  return found.flat();
}

const ASK_AGAIN_MS = 60_000;

/** The banner follows one order. The others are asked about now and then. */
export function useOtherOrders(ramp: RampService | undefined): void {
  const isAppActive = useIsAppActive();
  const shown = useTransactionStatus(({ activeTransaction }) => activeTransaction?.id);
  const others = usePaymentRecords(({ payments }) => payments).filter(
    ({ followedAs, end }) => followedAs && !end && followedAs !== shown,
  );
  const ask = useEffectEvent(() => ramp && void findRunning(ramp, others));
  const isAsking = isAppActive && others.length > 0;
  useEffect(() => {
    if (!isAsking) return;
    const timer = setInterval(() => ask(), ASK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [isAsking]);
}

/** What was bought for Cash is named as a deposit from the moment that one is known. */
export function useBoughtDeposits(): void {
  const { data: deposits } = useDepositActivity();
  const { payments } = usePaymentRecords();
  useEffect(() => {
    const { subject } = noteOwner();
    try {
      for (const { payment, deposit, holder } of matchDeposits(payments, deposits ?? [])) {
        if (holder) saveOpenPayment(subject, { ...holder, arrivedAs: undefined });
        saveOpenPayment(subject, { ...payment, arrivedAs: deposit.id });
      }
      // As long as others wait for theirs, it says which deposit is taken.
      const isDone = payments.every((payment) => !paysForCash(payment) || hasBecomeDeposit(payment));
      const over = payments.filter((payment) => isDone && hasBecomeDeposit(payment) && payment.end);
      for (const payment of over) forgetOpenPayment(subject, payment);
    } catch {
      // Where the device refuses, it is tried again with the next news.
    }
  }, [deposits, payments]);
}

/** Not every provider's page tells of the end of its order. */
function rememberMethod({ details, methodId, countryCode }: OpenPayment): void {
  const accountId = getCurrentUserId();
  if (!accountId || !methodId) return;
  const { provider, fiatCurrency } = details;
  rememberPurchase(
    { accountId, countryCode, fiatCurrency },
    getPaymentMethodOptionId({ provider, id: methodId }),
  );
}

/** Notes how an order that is followed is going, and how it has ended. */
export function noteOrderStatus(orderId: string, status: RampStatus, reason?: string): void {
  const { subject } = noteOwner();
  const payment = readOpenPayments(subject).find(({ followedAs }) => followedAs === orderId);
  try {
    if (!payment) return;
    if (!isTerminalRampStatus(status)) {
      const isUnpaid = isUnpaidRampStatus(status);
      if (payment.isUnpaid !== isUnpaid) saveOpenPayment(subject, { ...payment, isUnpaid });
      return;
    }
    if (status === 'completed') rememberMethod(payment);
    closePayment(subject, payment, status, reason);
    const isShown = useTransactionStatus.getState().activeTransaction?.id === orderId;
    if (!isShown && isDeclined(status, reason)) tellOfDecline(reason);
  } catch {
    // Where the device refuses, the next start asks once more.
  }
}
