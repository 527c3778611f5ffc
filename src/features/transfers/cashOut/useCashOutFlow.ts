import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { track, trackFlowStep } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { isRecord } from '@/core/records';
import { noteOwner } from '@/core/session/owner';
import { recommendFiatCurrencies } from '@/features/ramp/buy/choices/fiatCurrencies';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { randomUUID } from '@/platform/crypto';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import { useCashOutAttemptStore } from './attemptStore';
import { buildCashOutBreakdown, CASH_OUT_SOURCE } from './cashOutModel';
import { reasonOf } from './failures';
import { useDepositState } from './payout/depositMark';
import { type PricedPayout, pricePayout, unpriced } from './payout/pricePayout';
import { fromUsdcUnits, readWalletUsdc } from './payout/usdc';
import { type CashOutResult, continueCashOut, startCashOut } from './runCashOut';
import { useCashOutEntry } from './useCashOutEntry';
import { useMoonPayBankPayout } from './useMoonPayBankPayout';

type Activity = 'reviewing' | 'signing' | 'opening' | 'finishing' | 'starting-over';

export type CashOutFlow = ReturnType<typeof useCashOutFlow>;

/** Everything that the cash-out screen shows and does. What is under way lives on without it. */
export function useCashOutFlow() {
  const { user } = useAuth();
  const account = String(user?.id ?? '');
  const ownerAddress = user?.bnbWallet ?? undefined;
  const payout = useMoonPayBankPayout();
  const { route, isCheckoutActive } = payout;
  const entry = useCashOutEntry(ownerAddress, payout);
  const known = useCashOutAttemptStore(({ attempts }) => attempts[account]);
  const attempt = known?.dismissed || known?.record?.clientDismissed ? undefined : known;
  const record = attempt?.record;
  const deposit = useDepositState(record?.cashOutId);

  const [priced, setPriced] = useState<PricedPayout>();
  const [isReviewed, setReviewed] = useState(false);
  const [error, setError] = useState<string>();
  const [activity, setActivity] = useState<Activity>();
  const [confirmedId, setConfirmedId] = useState<string>();
  /** The order of a payout that can no longer be given up. */
  const [sentReference, setSentReference] = useState<string>();
  const isBusy = useRef(false);
  /** For which the signature was given or has failed: only the person tries that again. */
  const signedRevision = useRef<number>(undefined);
  /** A price in another currency is none. */
  const isPriced = priced?.payoutCurrency === route.fiatCurrency;

  /** One thing at a time, and what goes wrong is told. */
  async function act(name: Activity, otherwise: string, work: () => Promise<void>): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    setActivity(name);
    setError(undefined);
    try {
      await work();
    } catch (failure) {
      fail(reasonOf(failure) ?? otherwise);
    } finally {
      isBusy.current = false;
      setActivity(undefined);
    }
  }

  function fail(reason: string): void {
    setError(reason);
    haptics.error();
  }

  async function review(): Promise<void> {
    const { status, source, amountUnits } = entry;
    if (status !== 'ok' || !payout.isReady || !ownerAddress || amountUnits === undefined) return;
    haptics.press();
    await act('reviewing', unpriced(), async () => {
      const held = await readWalletUsdc(ownerAddress);
      // Cash will be USDC in the same wallet by then.
      const arriving = source === CASH_OUT_SOURCE.CASH ? amountUnits : 0n;
      const found = await pricePayout(payout, amountUnits, held + arriving);
      if (!found) return;
      setPriced(found);
      setReviewed(true);
    });
  }

  async function confirm(): Promise<void> {
    const { status, source, amountUnits } = entry;
    if (!ownerAddress || status !== 'ok' || !payout.isReady || !isPriced || amountUnits === undefined) return;
    haptics.press();
    const cashOutId = randomUUID();
    setConfirmedId(cashOutId);
    signedRevision.current = undefined;
    void trackFlowStep('cashout', 'confirmation_requested', {
      attempt_id: cashOutId,
      cash_out_source: source,
    });
    await sign(() =>
      startCashOut(
        { account, ownerAddress },
        {
          cashOutId,
          amount: String(amountUnits),
          source,
          fiatCurrency: route.fiatCurrency,
          ...(route.method && { payoutMethodId: route.method.id }),
        },
      ),
    );
  }

  /** Gives the signature that the cash-out waits for. */
  async function continueSigning(): Promise<void> {
    if (!record || !ownerAddress) return;
    signedRevision.current = record.revision;
    await sign(() => continueCashOut({ account, ownerAddress }, record));
  }

  const sign = (run: () => Promise<CashOutResult>) =>
    act('signing', notStarted(), async () => {
      const { record: reached, error: reason } = await run();
      if (reason) {
        signedRevision.current = useCashOutAttemptStore.getState().attempts[account]?.record?.revision;
        fail(reason);
      } else if (reached?.stage === 'choose_payout') await openPayout(reached);
    });

  const openCheckout = async () => {
    if (record) await act('opening', notTaken(), () => openPayout(record));
  };

  /** Opens MoonPay's page. While the payout is being found out again, nothing happens, and it is offered again. */
  async function openPayout(cashOut: CashOutStatus): Promise<void> {
    const units = usdcUnitsOf(cashOut);
    if (!units || !ownerAddress) return;
    const found = await pricePayout(payout, BigInt(units), await readWalletUsdc(ownerAddress));
    if (!found) return;
    setPriced(found);
    const { quote, usdcAmount } = found;
    await payout.startPayout({
      cashOutId: cashOut.cashOutId,
      usdcAmount,
      quote,
      onOutcome(outcome) {
        if (outcome.kind === 'submitted') haptics.success();
        else fail(outcome.reason);
      },
    });
  }

  const finishSending = () => act('finishing', notTaken(), payout.finishSending);

  async function startOver(): Promise<void> {
    if (!attempt || isBusy.current) return;
    haptics.press();
    const { cashOutId } = attempt;
    void track('flow_recovery_requested', {
      flow: 'cashout',
      attempt_id: cashOutId,
      recovery_action: 'start_over',
    });
    const { observe, dismiss, clear } = useCashOutAttemptStore.getState();
    if (!record?.active) {
      clear(account, cashOutId);
      return reset();
    }
    const owner = noteOwner();
    await act('starting-over', notCleared(), async () => {
      try {
        const { cashOut } = await owner.settle(getPredictionsClient().abandonCashOut(cashOutId));
        observe(account, cashOut);
        dismiss(account, cashOutId);
        reset();
      } catch (failure) {
        if (!isRecord(failure) || failure.code !== 'CASH_OUT_ALREADY_SENT') throw failure;
        setSentReference(record.legs.payout?.providerOrderId ?? cashOutId);
      }
    });
  }

  function reset(): void {
    entry.reset();
    setReviewed(false);
    setPriced(undefined);
    setError(undefined);
    setConfirmedId(undefined);
    setSentReference(undefined);
  }

  // Cash from two places needs two signatures, some time apart. Whoever has just confirmed is not asked again.
  const asksToSign = record?.nextAction === 'SIGN_CONSOLIDATION' || record?.nextAction === 'SIGN_TRANSFER';
  const revision = record?.revision;
  const isIdle = activity === undefined;
  const signNext = useEffectEvent(() => {
    if (record?.cashOutId === confirmedId && revision !== signedRevision.current) void continueSigning();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each revision may ask for another signature
  useEffect(() => {
    if (asksToSign && isIdle) signNext();
  }, [asksToSign, isIdle, revision]);

  const credited = record && usdcUnitsOf(record);
  return {
    step: attempt ? ('status' as const) : isReviewed && isPriced ? ('review' as const) : ('amount' as const),
    entry,
    activity,
    error: error ?? (attempt ? undefined : route.error),
    attempt,
    record,
    deposit,
    asksToSign,
    sentReference,
    breakdown: buildCashOutBreakdown({
      source: record?.request.source ?? entry.source,
      amountUsd: record ? Number(fromUsdcUnits(record.request.amount)) : entry.amountUsd,
      usdcAmount: credited ? Number(fromUsdcUnits(credited)) : undefined,
      payoutAmount: priced?.payoutAmount,
      payoutCurrency: priced?.payoutCurrency ?? route.fiatCurrency,
      payoutFeeAmount: priced?.payoutFeeAmount,
    }),
    sendingFeeUsdc: priced?.sendingFeeUsdc ?? 0,
    limits: { minimumUsd: payout.minimumUsd, maximumUsd: payout.maximumUsd },
    destinationLabel: payout.destinationLabel,
    isPayoutReady: payout.isReady,
    isCheckoutActive,
    routeError: route.error,

    payoutCurrency: route.fiatCurrency,
    canChangePayoutCurrency: !isCheckoutActive && !activity && route.currencies.length > 1,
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
    continueSigning,
    openCheckout,
    finishSending,
    startOver,
    /** The end of a cash-out has been seen: the next one begins anew. */
    dismissReceipt() {
      if (!record || record.active) return;
      useCashOutAttemptStore.getState().clear(account, record.cashOutId);
      reset();
    },
  };
}

/** What there is to sell, in base units. */
const usdcUnitsOf = ({ request, legs }: CashOutStatus): string | undefined =>
  request.source === CASH_OUT_SOURCE.USDC ? request.amount : legs.transfer?.creditedUsdc;

const notStarted = () => t('cashOut.error.notStarted', 'Cash out could not be started.');
const notTaken = () => t('cashOut.error.notTaken', 'MoonPay could not take this payout.');
const notCleared = () => t('cashOut.error.notCleared', 'Cash out could not be cleared. Try again.');
