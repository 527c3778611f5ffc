import type { RampService } from '@/core/sdk/funding/RampService';
import { noteOwner } from '@/core/session/owner';
import { showPurchase } from '../screens/showPurchase';
import { readFailureReason, readOrderStatus } from '../status/providerWords';
import { askForPayment, type PaymentFate, UNPAID } from './askForPayment';
import { isDeclined, tellOfDecline } from './declinedPayments';
import { judgePayment, NEWS_MS } from './judgePayment';
import { stopOpenCheckout } from './openCheckouts';
import { closePayment, forgetOpenPayment, type OpenPayment, saveOpenPayment } from './openPayments';
import { keepPayment, noteSearch, pauseSearch, searchNow, usePaymentSearches } from './paymentSearches';

const SHORTEST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 10_000;
/** The longer nothing has come, the less often somebody looks. */
const PAUSES_IN_TIME = 8;

type OnOrdered = (orderId: string) => void;
export type Payment = ReturnType<typeof takeUpPayment>;

/**
 * Call it before there is anything to pay with, whatever the provider. Throws when the device cannot keep a note of the
 * payment: then there must be nothing to pay with. `onOrdered` is told once, when the app itself has found the order.
 */
export function openPayment(
  ramp: RampService | undefined,
  terms: Omit<OpenPayment, 'openedAt'>,
  onOrdered?: OnOrdered,
): Payment {
  const record = { ...terms, openedAt: Date.now() };
  saveOpenPayment(noteOwner().subject, record);
  return takeUpPayment(ramp, record, onOrdered);
}

/**
 * Takes care of a payment that may be made, or was. `follow` it once the provider's page tells of its order, `findOut`
 * what became of it before anybody may pay again, and `leave` it with its checkout. What this run of the app does not live
 * to find out, the next one does.
 */
export function takeUpPayment(
  ramp: RampService | undefined,
  payment: OpenPayment,
  onOrdered: OnOrdered = (orderId) => showPurchase(orderId, payment.details),
) {
  const owner = noteOwner();
  const id = payment.details.partnerOrderId;
  const keeper = { isOnScreen: true, isPaid: false };
  keepPayment(id, keeper);
  noteSearch(id);
  const isMine = () => owner.isCurrent() && usePaymentSearches.getState().known.get(id) === keeper;

  /** Where the device refuses, the next start asks about the payment once more. */
  const tryTo = (write: typeof saveOpenPayment) => {
    if (!isMine()) return;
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
    keeper.isPaid = true;
    if (isMine()) noteSearch(id);
    tell(readFollowed());
  };
  const letGo = (write: typeof saveOpenPayment) => {
    tryTo(write);
    if (!isMine()) return;
    noteSearch(id);
    keepPayment(id, { isOnScreen: false, isPaid: false });
  };
  const forget = () => letGo(forgetOpenPayment);

  let isSearching = false;
  let isAnswered: boolean | undefined;
  let onUnheard: (() => void) | undefined;
  let tell: (fate: PaymentFate | undefined) => void;
  const result = new Promise<PaymentFate | undefined>((resolve) => {
    tell = resolve;
  });

  /** Says how things stand while there is no order. */
  const judge = () => {
    const doubt = judgePayment(payment, isAnswered);
    if (doubt === 'over') forget();
    else noteSearch(id, { doubt, release });
    if (doubt === 'unlikely' && payment.releasedAt === undefined) learn({ releasedAt: Date.now() });
    if (doubt === 'unheard') onUnheard?.();
    else if (doubt !== 'checking') tell(UNPAID);
  };
  /** Others can be paid from now on, although the app goes on asking about this one. */
  const release = () => {
    learn({ releasedAt: payment.releasedAt ?? Date.now() });
    if (isSearching && isMine()) judge();
  };

  async function search(): Promise<void> {
    if (payment.searchedAt === undefined) learn({ searchedAt: Date.now() });
    judge();
    // A look may hang for longer than that.
    setTimeout(() => {
      isAnswered ??= false;
      if (isMine() && !payment.followedAs) judge();
    }, NEWS_MS);
    while (isMine() && !payment.followedAs) {
      const fate = await askForPayment(ramp, payment);
      if (!isMine() || payment.followedAs) break;
      if (fate?.order) return take(fate);
      isAnswered = fate !== undefined;
      judge();
      const passed = Date.now() - (payment.searchedAt ?? 0);
      await pauseSearch(Math.min(Math.max(passed / PAUSES_IN_TIME, SHORTEST_PAUSE_MS), LONGEST_PAUSE_MS));
    }
    // The provider's page has told of the order meanwhile, or the person has gone.
    tell(isMine() ? readFollowed() : undefined);
  }
  const readFollowed = (): PaymentFate | undefined =>
    payment.followedAs ? { kind: 'ordered', order: { id: payment.followedAs } } : undefined;

  function take(fate: PaymentFate): void {
    tell(fate);
    if (fate.kind === 'ended') {
      const { provider } = payment.details;
      const failureReason = readFailureReason(fate.order, provider);
      const end = readOrderStatus(fate.order, provider, payment.openedAt);
      const isRefusal = end === 'failed' && payment.refusedAt !== undefined;
      // What its checkout tells is no news, nor that nothing was paid.
      const isNews = !keeper.isOnScreen && !isRefusal && (end === 'refunded' || end === 'failed');
      if (isNews) letGo((personId) => closePayment(personId, payment, end, failureReason));
      else forget();
      if (isNews && isDeclined(end, failureReason)) tellOfDecline(failureReason);
      return;
    }
    const orderId = fate.order?.id ?? id;
    follow(orderId);
    onOrdered(orderId);
    if (!keeper.isOnScreen) stopOpenCheckout();
  }

  /**
   * Settles once people can go on: with the order, or when nobody has paid as far as anybody can tell. Undefined when the
   * person has gone. `whenUnheard` is told if it takes longer than news usually does.
   */
  async function findOut(whenUnheard?: () => void): Promise<PaymentFate | undefined> {
    const followed = readFollowed();
    if (followed) return followed;
    // Signing out closes the sheets. Whoever comes next must not wait for this payment.
    if (!isMine()) return undefined;
    onUnheard = whenUnheard;
    if (isSearching) searchNow();
    else {
      isSearching = true;
      void search();
    }
    return await result;
  }

  return {
    /** What the provider's page says, short of an order. */
    learn,
    follow,
    release,
    findOut,
    /** There is nothing to pay with any more, and nobody could have paid. */
    forget,
    /** The checkout has gone from the screen, however it ended. */
    leave(): Promise<PaymentFate | undefined> {
      keeper.isOnScreen = false;
      return findOut();
    },
    /** Asks for as long as news usually takes, and holds nobody: for a page that would show the same order again. */
    async look(): Promise<PaymentFate | undefined> {
      const endsAt = Date.now() + NEWS_MS;
      for (;;) {
        const fate = await askForPayment(ramp, payment);
        if (fate?.order || Date.now() >= endsAt || !isMine()) return fate;
        await pauseSearch(SHORTEST_PAUSE_MS);
      }
    },
  };
}
