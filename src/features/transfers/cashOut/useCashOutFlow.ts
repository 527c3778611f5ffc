import { useEffect, useEffectEvent, useState } from 'react';
import { trackFlowStep } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import { usePredictionClock } from '@/core/markets/usePredictionClock';
import { recommendFiatCurrencies } from '@/features/ramp/buy/choices/fiatCurrencies';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { randomUUID } from '@/platform/crypto';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import { useCashOutAttemptStore } from './attemptStore';
import { buildCashOutBreakdown, CASH_OUT_SOURCE } from './cashOutModel';
import { isCashLate } from './cashOutProgress';
import { giveUpCashOut } from './giveUpCashOut';
import { usdcUnitsOf } from './keptUsdc';
import { clearDepositMark, useDepositState } from './payout/depositMark';
import { toShownUsdc } from './payout/payable';
import { getPayoutAmount } from './payout/pricePayout';
import { fromUsdcUnits, toUsdcUnits } from './payout/usdc';
import { showEnding } from './tellEnding';
import { useCashOutActivity } from './useCashOutActivity';
import { useCashOutEntry } from './useCashOutEntry';
import { useCashOutSigning } from './useCashOutSigning';
import { useMoonPayBankPayout } from './useMoonPayBankPayout';
import { usePayable } from './usePayable';
import { usePayoutCheckout } from './usePayoutCheckout';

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
  const now = usePredictionClock(record?.active === true);
  const watched = usePayable(record, {
    ownerAddress,
    smallestUsd: payout.smallestUsd,
    isUnsent: deposit === 'unsent',
  });
  const { less, isGone = false } = watched.payable ?? {};
  const checkout = usePayoutCheckout(payout, ownerAddress, activity, watched);
  // A price for more than there is left is none.
  const priced =
    less === undefined || less === toUsdcUnits(checkout.priced?.usdcAmount ?? '')
      ? checkout.priced
      : undefined;
  const signing = useCashOutSigning({
    payer: { account, ownerAddress },
    record,
    activity,
    onReady: checkout.openPayout,
  });
  const [isReviewed, setReviewed] = useState(false);
  /** Its payout has been sent, and can no longer be given up. */
  const [isUnstoppable, setUnstoppable] = useState(false);
  useEffect(showEnding, []);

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
      if (!(await giveUpCashOut(account, attempt))) return setUnstoppable(true);
      reset();
      // What had become USDC by then waits there.
      if (!isGone && attempt.record?.active && usdcUnitsOf(attempt.record))
        entry.chooseSource(CASH_OUT_SOURCE.USDC);
    });
  }

  function reset(): void {
    entry.reset();
    setReviewed(false);
    checkout.forgetPrice();
    activity.forgetError();
    setUnstoppable(false);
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
  const requestedUsd = record && Number(fromUsdcUnits(record.request.amount));
  return {
    step: attempt ? ('status' as const) : isReviewed && priced ? ('review' as const) : ('amount' as const),
    entry,
    activity: activity.activity,
    error: activity.error ?? (!attempt || record?.stage === 'choose_payout' ? route.error : undefined),
    attempt,
    // Until it is known how the sending has ended, the button that was pressed stands for it.
    deposit: activity.activity === 'finishing' ? ('unsent' as const) : deposit,
    asksToSign: signing.asksToSign,
    /** Dollars that the next signature takes, where they have to be confirmed once more. */
    toConfirm: signing.asked === undefined ? undefined : Number(fromUsdcUnits(signing.asked)),
    isUnstoppable,
    breakdown: buildCashOutBreakdown({
      source: record?.request.source ?? entry.source,
      amountUsd: less ? toShownUsdc(less) : (requestedUsd ?? entry.amountUsd),
      usdcAmount: credited ? Number(fromUsdcUnits(credited)) : undefined,
      payoutAmount: priced && getPayoutAmount(priced, credited ? BigInt(credited) : undefined),
      payoutCurrency: route.fiatCurrency,
      payoutFeeAmount: priced?.payoutFeeAmount,
    }),
    /** What was reviewed, where clearly less of it is paid out: the rest of the USDC was used elsewhere. */
    reviewedUsd: less ? requestedUsd : undefined,
    isGone,
    needsSupport: record !== undefined && (record.stage === 'failed' || isCashLate(record, deposit, now)),
    sendingFeeUsdc: priced?.sendingFeeUsdc ?? 0,
    isFeeOnTop: priced?.isFeeOnTop ?? false,
    limits: { minimumUsd: entry.minimumUsd, maximumUsd: payout.maximumUsd },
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
