import type { RampService } from '@/core/sdk/funding/RampService';
import { noteOwner } from '@/core/session/owner';
import { createPersonStore } from '@/core/stores/createStore';
import { showPurchase } from '../screens/showPurchase';
import { askForPayment, type PaymentFate } from './askForPayment';
import { forgetOpenPayment, type OpenPayment, saveOpenPayment } from './openPayments';

/** How long nobody can pay while the backend knows of no payment, and nobody has said that one was made. */
const QUIET_MS = 5000;
/** The same where people may have paid without a word to the app. */
const SILENT_PAGE_MS = 25_000;
/** The same once the person has pressed the button, counted from then. */
const PRESSED_MS = 5 * 60_000;
/** How long nobody can pay while nobody can be asked. */
const UNANSWERED_MS = 3 * 60_000;
/** The same once the button was pressed. After this long, the provider has told the person by mail. */
const PRESSED_UNANSWERED_MS = 60 * 60_000;
/** How long the app goes on asking although people can pay again. */
const WATCH_MS = 10 * 60_000;
const NEXT_LOOKS_MS = [1000, 2000, 2000, 3000];
const LATER_LOOKS_MS = 4000;
/** Looks that pass before the person reads that nobody knows. */
const PATIENT_LOOKS = 3;

interface PaymentSearches {
  /** Payments that this run of the app takes care of, by their ids. Each has a mark of who does so just now. */
  known: ReadonlyMap<string, object>;
  /** Those that may have been made, and of which nobody can tell yet. While there is one, nothing offers to pay. */
  unsettled: ReadonlySet<string>;
}

export const usePaymentSearches = createPersonStore<PaymentSearches>(() => ({
  known: new Map(),
  unsettled: new Set(),
}));

export const isPaymentUnsettled = (): boolean => usePaymentSearches.getState().unsettled.size > 0;

/** A clock that was set back must not make anybody wait longer. */
function msSince(time = 0): number {
  const passed = Date.now() - time;
  return passed < 0 ? Number.POSITIVE_INFINITY : passed;
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

export type Payment = ReturnType<typeof createPayment>;

/**
 * One payment with a provider, whatever it is made with. `open` it before there is anything to pay with, `follow` it once
 * its order is known, and `findOut` what became of it before anybody may pay again. What this run of the app does not
 * live to find out, the next one does.
 */
export function createPayment(
  ramp: RampService | undefined,
  terms: Omit<OpenPayment, 'openedAt'> & Partial<Pick<OpenPayment, 'openedAt'>>,
) {
  const owner = noteOwner();
  const payment: OpenPayment = { openedAt: Date.now(), ...terms };
  const id = payment.details.partnerOrderId;
  let search: Promise<PaymentFate | undefined> | undefined;

  /** Whoever took care of the payment until now no longer does. Gives whether the new one still does. */
  const takeOver = () => {
    const mark = {};
    usePaymentSearches.setState(({ known }) => ({ known: new Map(known).set(id, mark) }));
    return () => owner.isCurrent() && usePaymentSearches.getState().known.get(id) === mark;
  };
  const settle = () =>
    owner.isCurrent() &&
    usePaymentSearches.setState(({ unsettled }) => ({
      unsettled: new Set([...unsettled].filter((one) => one !== id)),
    }));
  /** Where the device refuses, the next start asks about the payment once more. */
  const tryTo = (write: typeof saveOpenPayment) => {
    if (!owner.isCurrent()) return;
    try {
      write(owner.subject, payment);
    } catch {}
  };
  const learn = (news: Partial<OpenPayment>) => {
    Object.assign(payment, news);
    tryTo(saveOpenPayment);
  };
  const follow = (orderId: string) => {
    learn({ followedAs: orderId || id });
    settle();
  };
  const forget = () => {
    if (owner.isCurrent()) takeOver();
    tryTo(forgetOpenPayment);
    settle();
  };

  /** Whether people must still wait, although the last look has found no order. */
  const isHeld = (fate: PaymentFate | undefined): boolean => {
    const { coinbaseOrderId, page, pressedAt, searchedAt } = payment;
    const quiet = coinbaseOrderId || page === 'loaded' ? SILENT_PAGE_MS : QUIET_MS;
    return (
      msSince(searchedAt) < (fate ? quiet : UNANSWERED_MS) ||
      msSince(pressedAt) < (fate ? PRESSED_MS : PRESSED_UNANSWERED_MS)
    );
  };

  /** Asks until there is an order, or it is time to go on without one. */
  async function look(
    isWaiting: (fate: PaymentFate | undefined) => boolean,
    onUnknown?: () => void,
  ): Promise<PaymentFate | undefined> {
    for (let looks = 1; owner.isCurrent() && !payment.followedAs; looks += 1) {
      const fate = await askForPayment(ramp, payment);
      if (fate?.order || !isWaiting(fate)) return fate;
      if (looks === PATIENT_LOOKS && (!fate || payment.pressedAt)) onUnknown?.();
      await pause(NEXT_LOOKS_MS[looks - 1] ?? LATER_LOOKS_MS);
    }
    // The provider's page has told of the order meanwhile.
    return payment.followedAs ? { kind: 'ordered', order: { id: payment.followedAs } } : undefined;
  }

  async function searchOnce(onUnknown?: () => void): Promise<PaymentFate | undefined> {
    const isMine = takeOver();
    usePaymentSearches.setState(({ unsettled }) => ({ unsettled: new Set(unsettled).add(id) }));
    if (payment.searchedAt === undefined) learn({ searchedAt: Date.now() });
    const fate = await look(isHeld, onUnknown);
    if (fate?.kind === 'ordered') follow(fate.order.id ?? id);
    else if (fate?.kind === 'ended') forget();
    else {
      settle();
      void watch(isMine);
    }
    search = undefined;
    return owner.isCurrent() ? fate : undefined;
  }

  /** The backend may hear of a payment late. Nobody waits for that, but what was paid is followed all the same. */
  async function watch(isMine: () => boolean): Promise<void> {
    const startedAt = Date.now();
    await pause(LATER_LOOKS_MS);
    if (!isMine()) return;
    const fate = await look((news) => isMine() && msSince(news ? payment.searchedAt : startedAt) < WATCH_MS);
    if (!isMine() || payment.followedAs) return;
    if (fate?.kind === 'ordered') {
      follow(fate.order.id ?? id);
      showPurchase(fate.order.id ?? id, payment.details);
    } else if (fate) forget();
    // Without an answer, the next start asks again.
  }

  return {
    /** Throws when the device cannot keep it: then there must be nothing to pay with. */
    open() {
      takeOver();
      payment.searchedAt = undefined;
      saveOpenPayment(owner.subject, payment);
    },
    /** The person has pressed the button, or the provider has named its order. */
    learn,
    follow,
    /** There is nothing to pay with any more, and nobody has paid. */
    forget,
    /** Asks once, and changes nothing. */
    ask: () => askForPayment(ramp, payment),
    /**
     * Asks until there is an answer. Undefined when there was none to be had, or the person has gone. `onUnknown` is told
     * when it takes a while.
     */
    async findOut(onUnknown?: () => void): Promise<PaymentFate | undefined> {
      const { followedAs } = payment;
      if (followedAs) return { kind: 'ordered', order: { id: followedAs } };
      // Signing out closes the sheets. Whoever comes next must not wait for this payment.
      if (!owner.isCurrent()) return undefined;
      search ??= searchOnce(onUnknown);
      return await search;
    },
  };
}
