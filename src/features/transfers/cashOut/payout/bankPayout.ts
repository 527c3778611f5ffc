import { createStore } from 'zustand';
import { captureHandledError } from '@/core/analytics';
import { useAuthStore } from '@/core/auth/authStore';
import type { RampService } from '@/core/sdk/funding/RampService';
import { noteOwner } from '@/core/session/owner';
import { buildRampQuoteRequest } from '@/features/ramp/catalog/rampRequests';
import type { RampQuote } from '@/features/ramp/quotes/rampQuote';
import { t } from '@/ui/language';
import { useCashOutAttemptStore } from '../attemptStore';
import { readCashOutPayoutQuote } from '../cashOutModel';
import { findPayoutRoute, type PayoutRoute } from './payoutRoute';
import { openSellCheckout, type PayoutOutcome, payoutAssetCode } from './sellCheckout';
import { settleDeposit } from './settleDeposit';

interface BankPayoutState {
  route: PayoutRoute;
  isLoading: boolean;
  /** How many times the route has been found out. */
  loads: number;
  isCheckoutActive: boolean;
  isFinishingSend: boolean;
}

/** Another text whenever a price may be another one. */
const quoteKeyOf = ({ route, isLoading, loads }: BankPayoutState): string =>
  [
    route.fiatCurrency,
    route.countryCode ?? '',
    route.stateCode ?? '',
    loads,
    isLoading ? 'loading' : 'ready',
  ].join(':');

export const isPayoutReady = ({ route, isLoading }: BankPayoutState): boolean =>
  !isLoading && route.asset !== undefined && route.method !== undefined;

export type BankPayout = ReturnType<typeof createBankPayout>;

/** Sells USDC to MoonPay for a transfer to the person's bank: the way there, its prices, the checkout, the deposit. */
export function createBankPayout() {
  const store = createStore<BankPayoutState>(() => ({
    route: { fiatCurrency: 'USD', currencies: [] },
    isLoading: true,
    loads: 0,
    isCheckoutActive: false,
    isFinishingSend: false,
  }));
  const get = store.getState;
  const set = store.setState;
  const owner = noteOwner();
  /** The person whose payout this is, while they are signed in and their wallet is known. */
  const readPayee = () => {
    const { user } = useAuthStore.getState();
    return user?.bnbWallet && owner.isCurrent()
      ? { account: String(user.id), sender: user.bnbWallet }
      : undefined;
  };
  let isCurrencyChosen = false;
  let ramp: RampService | undefined;
  let isReloadDue = false;
  let latestLoad = 0;

  /** The way can be found out from now on. */
  function connect(service: RampService): void {
    ramp = service;
    void load();
  }

  /** The screen has gone. A checkout that is open goes on, but none is opened any more. */
  function disconnect(): void {
    ramp = undefined;
  }

  async function load(): Promise<void> {
    if (!ramp) return;
    // Nothing may change under a checkout that is open.
    if (get().isCheckoutActive) {
      isReloadDue = true;
      return;
    }
    latestLoad += 1;
    const thisLoad = latestLoad;
    const { route } = get();
    set({ isLoading: true, route: { ...route, method: undefined, error: undefined } });
    const found = await findPayoutRoute(ramp, get().route, { isCurrencyChosen });
    if (thisLoad === latestLoad) set({ route: found, isLoading: false, loads: thisLoad });
  }

  /** Answers whether the payout will be in this currency. */
  function selectFiatCurrency(code: string): boolean {
    const { route, isCheckoutActive } = get();
    const isOffered = route.currencies.some((currency) => currency.code === code);
    if (isCheckoutActive || !isOffered || code === route.fiatCurrency) return false;
    isCurrencyChosen = true;
    set({ route: { ...route, fiatCurrency: code } });
    void load();
    return true;
  }

  /** What MoonPay pays for this much USDC, given as decimal text. Nothing when that no longer matters. */
  async function quotePayout(usdcAmount: string): Promise<RampQuote | undefined> {
    const state = get();
    if (!ramp || !isPayoutReady(state) || !readPayee() || !(Number(usdcAmount) > 0)) return undefined;
    const { route } = state;
    const quote = await ramp.getQuote(
      buildRampQuoteRequest({
        provider: 'moonpay',
        direction: 'sell',
        fiatCurrency: route.fiatCurrency,
        cryptoCurrency: payoutAssetCode(route),
        network: route.asset?.network,
        paymentMethod: route.method?.id,
        cryptoAmount: usdcAmount,
        countryCode: route.countryCode,
        stateCode: route.stateCode,
      }),
    );
    return quoteKeyOf(get()) === quoteKeyOf(state) ? quote : undefined;
  }

  /** Settles once MoonPay's page is shown. What comes of it is told later, once. */
  async function startPayout({
    onOutcome,
    ...sale
  }: {
    cashOutId: string;
    usdcAmount: string;
    quote: RampQuote;
    onOutcome: (outcome: PayoutOutcome) => void;
  }): Promise<void> {
    const state = get();
    const { route } = state;
    const payee = readPayee();
    if (!ramp || !isPayoutReady(state) || !payee || !readCashOutPayoutQuote(sale.quote, route.fiatCurrency)) {
      const reason = t('cashOut.checkout.unavailable', 'MoonPay checkout is unavailable right now.');
      return onOutcome({ kind: 'incomplete', reason });
    }
    if (state.isCheckoutActive) return;
    set({ isCheckoutActive: true });
    await openSellCheckout({
      ...sale,
      ...payee,
      ramp,
      route,
      isWanted: () => ramp !== undefined,
      onOutcome(outcome) {
        set({ isCheckoutActive: false });
        onOutcome(outcome);
        if (!isReloadDue) return;
        isReloadDue = false;
        void load();
      },
    });
  }

  /** Completes the deposit of the person's cash-out after an interruption. Does nothing where there is none. */
  async function finishSending(): Promise<void> {
    const payee = readPayee();
    if (!payee || get().isFinishingSend) return;
    const { record } = useCashOutAttemptStore.getState().attempts[payee.account] ?? {};
    if (!record?.active || record.stage !== 'finish_sending' || record.legs.payout?.depositTxHash) return;
    set({ isFinishingSend: true });
    try {
      await settleDeposit({ ...payee, cashOutId: record.cashOutId });
    } catch (error) {
      captureHandledError(error, {
        location: 'funding.cashOut.finishSending',
        level: 'warning',
        tags: { feature: 'funding', flow: 'cash-out', platform: 'android' },
      });
      throw error;
    } finally {
      set({ isFinishingSend: false });
    }
  }

  return { store, connect, disconnect, load, selectFiatCurrency, quotePayout, startPayout, finishSending };
}
