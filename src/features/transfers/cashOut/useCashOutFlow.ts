import { useEffect, useEffectEvent, useState } from 'react';
import { track, trackFlowStep } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import { recommendFiatCurrencies } from '@/features/ramp/buy/choices/fiatCurrencies';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { randomUUID } from '@/platform/crypto';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import { type CashOutAttempt, useCashOutAttemptStore } from './attemptStore';
import { buildCashOutBreakdown, CASH_OUT_SOURCE } from './cashOutModel';
import { giveUpCashOut } from './giveUpCashOut';
import { clearDepositMark, useDepositState } from './payout/depositMark';
import { fromUsdcUnits } from './payout/usdc';
import { useCashOutActivity } from './useCashOutActivity';
import { useCashOutEntry } from './useCashOutEntry';
import { useCashOutSigning } from './useCashOutSigning';
import { useMoonPayBankPayout } from './useMoonPayBankPayout';
import { usdcUnitsOf, usePayoutCheckout } from './usePayoutCheckout';

export type CashOutFlow = ReturnType<typeof useCashOutFlow>;

/** Everything that the cash-out screen shows and does. What is under way lives on without it. */
export function useCashOutFlow() {
  const { user } = useAuth();
  const account = String(user?.id ?? '');
  const ownerAddress = user?.bnbWallet ?? '';
  const payout = useMoonPayBankPayout();
  const { route, isCheckoutActive } = payout;
  const entry = useCashOutEntry(ownerAddress, payout);
  const known = useCashOutAttemptStore(({ attempts }) => attempts[account]);
  const attempt = known?.dismissed || known?.record?.clientDismissed ? undefined : known;
  const record = attempt?.record;
  const deposit = useDepositState(record?.cashOutId);
  const activity = useCashOutActivity(account);
  const checkout = usePayoutCheckout(payout, ownerAddress, activity);
  const { priced } = checkout;
  const signing = useCashOutSigning({
    payer: { account, ownerAddress },
    record,
    activity,
    onReady: checkout.openPayout,
  });
  const [isReviewed, setReviewed] = useState(false);
  /** The order of a payout that can no longer be given up. */
  const [sentReference, setSentReference] = useState<string>();
  useEnding(account, attempt);

  async function review(): Promise<void> {
    const { status, source, amountUnits } = entry;
    if (status !== 'ok' || !payout.isReady || !ownerAddress || amountUnits === undefined) return;
    haptics.press();
    // Cash will be USDC in the same wallet by then.
    const arriving = source === CASH_OUT_SOURCE.CASH ? amountUnits : 0n;
    if (await checkout.priceAmount(amountUnits, arriving)) setReviewed(true);
  }

  async function confirm(): Promise<void> {
    const { status, source, amountUnits } = entry;
    if (status !== 'ok' || !payout.isReady || !ownerAddress || !priced || amountUnits === undefined) return;
    haptics.press();
    const cashOutId = randomUUID();
    void trackFlowStep('cashout', 'confirmation_requested', {
      attempt_id: cashOutId,
      cash_out_source: source,
    });
    await signing.start({
      cashOutId,
      amount: String(amountUnits),
      source,
      fiatCurrency: route.fiatCurrency,
      ...(route.method && { payoutMethodId: route.method.id }),
    });
  }

  async function startOver(): Promise<void> {
    if (!attempt || activity.activity) return;
    haptics.press();
    const failed = t('cashOut.error.notCleared', 'Cash out could not be cleared. Try again.');
    await activity.act('starting-over', failed, async () => {
      const sent = await giveUpCashOut(account, attempt);
      if (sent) setSentReference(sent);
      else reset();
    });
  }

  function reset(): void {
    entry.reset();
    setReviewed(false);
    checkout.forgetPrice();
    activity.forgetError();
    setSentReference(undefined);
  }

  /** The end of a cash-out has been seen: the next one begins anew. */
  function forgetReceipt(): void {
    if (!record || record.active) return;
    clearDepositMark(record.cashOutId);
    useCashOutAttemptStore.getState().clear(account, record.cashOutId);
  }

  // The phone's own way back closes the screen without a press on it.
  const leave = useEffectEvent(forgetReceipt);
  useEffect(() => () => leave(), []);

  const credited = record && usdcUnitsOf(record);
  return {
    step: attempt ? ('status' as const) : isReviewed && priced ? ('review' as const) : ('amount' as const),
    entry,
    activity: activity.activity,
    error: activity.error ?? (!attempt || record?.stage === 'choose_payout' ? route.error : undefined),
    attempt,
    // Until it is known how the sending has ended, the button that was pressed stands for it.
    deposit: activity.activity === 'finishing' ? ('unsent' as const) : deposit,
    asksToSign: signing.asksToSign,
    sentReference,
    breakdown: buildCashOutBreakdown({
      source: record?.request.source ?? entry.source,
      amountUsd: record ? Number(fromUsdcUnits(record.request.amount)) : entry.amountUsd,
      usdcAmount: credited ? Number(fromUsdcUnits(credited)) : undefined,
      payoutAmount: priced?.payoutAmount,
      payoutCurrency: route.fiatCurrency,
      payoutFeeAmount: priced?.payoutFeeAmount,
    }),
    sendingFeeUsdc: priced?.sendingFeeUsdc ?? 0,
    isFeeOnTop: priced?.isFeeOnTop ?? false,
    limits: { minimumUsd: payout.minimumUsd, maximumUsd: payout.maximumUsd },
    destinationLabel: payout.destinationLabel,
    isPayoutReady: payout.isReady,
    isCheckoutActive,

    payoutCurrency: route.fiatCurrency,
    canChangePayoutCurrency: !isCheckoutActive && !activity.activity && route.currencies.length > 1,
    openPayoutCurrencyPicker: () =>
      void presentSheet(SHEET_IDS.CURRENCY_PICKER, {
        supportedFiatCurrencies: route.currencies,
        currentCurrency: route.currencies.find(({ code }) => code === route.fiatCurrency),
        recommendedCurrencyCodes: recommendFiatCurrencies(route.countryCode),
        onSelectCurrency: ({ code }) => void payout.selectFiatCurrency(code),
      }),
    countryCode: route.countryCode,
    countryName: route.countryName,
    payoutLoading: payout.isLoading,
    canRefreshPayoutRegion: !isCheckoutActive && !payout.isLoading,
    refreshPayoutRegion: () => void payout.load(),

    review,
    editAmount: () => setReviewed(false),
    confirm,
    continueSigning: signing.continueSigning,
    openCheckout: async () => {
      if (record) await checkout.openCheckout(record);
    },
    finishSending: checkout.finishSending,
    startOver,
    dismissReceipt() {
      if (!record || record.active) return;
      forgetReceipt();
      reset();
    },
  };
}

/** Celebrates the end of a cash-out, once, when the person first sees it. */
function useEnding(account: string, attempt: CashOutAttempt | undefined): void {
  const { record, notified } = attempt ?? {};
  const ending = record && !record.active && !notified ? record.stage : undefined;
  const tell = useEffectEvent(() => {
    if (!record) return;
    useCashOutAttemptStore.getState().markNotified(account, record.cashOutId);
    const isPaid = ending === 'settled';
    if (isPaid) haptics.success();
    void track(isPaid ? 'flow_completed' : 'flow_failed', {
      flow: 'cashout',
      attempt_id: record.cashOutId,
      step: ending,
      outcome: isPaid ? 'confirmed' : ending,
      evidence: 'backend_status',
    });
  });
  useEffect(() => {
    if (ending) tell();
  }, [ending]);
}
