import { createPersonStore } from '@/core/stores/createStore';
import type { PaymentDoubt } from './judgePayment';

/** Whoever takes care of a payment just now. */
export interface PaymentKeeper {
  /** Its checkout stands on the screen. */
  isOnScreen: boolean;
  isPaid: boolean;
}

interface PaymentSearch {
  doubt: PaymentDoubt;
  /** The person says that they haven't paid. */
  release: () => void;
}

interface PaymentSearches {
  /** Payments that this run of the app takes care of, by their ids. */
  known: ReadonlyMap<string, PaymentKeeper>;
  /** Those that the app still asks about. */
  searches: ReadonlyMap<string, PaymentSearch>;
}

export const usePaymentSearches = createPersonStore<PaymentSearches>(() => ({
  known: new Map(),
  searches: new Map(),
}));

export function keepPayment(id: string, keeper: PaymentKeeper): void {
  usePaymentSearches.setState(({ known }) => ({ known: new Map(known).set(id, keeper) }));
}

export function noteSearch(id: string, search?: PaymentSearch): void {
  usePaymentSearches.setState(({ searches }) => {
    const next = new Map(searches);
    if (search) next.set(id, search);
    else next.delete(id);
    return { searches: next };
  });
}

/** The doubt that weighs most. With the first two of them, nothing offers to pay. */
const DOUBTS: readonly PaymentDoubt[] = ['checking', 'unheard', 'unlikely'];
const findDoubt = ({ searches }: PaymentSearches): PaymentDoubt | undefined =>
  DOUBTS.find((doubt) => [...searches.values()].some((search) => search.doubt === doubt));

export const usePaymentDoubt = (): PaymentDoubt | undefined => usePaymentSearches(findDoubt);

const holdsPeople = (doubt: PaymentDoubt | undefined): boolean => doubt === 'checking' || doubt === 'unheard';

export const isPaymentUnsettled = (): boolean => holdsPeople(findDoubt(usePaymentSearches.getState()));
export const useIsPaymentUnsettled = (): boolean => holdsPeople(usePaymentDoubt());

/** The person says that they have not paid what the app has heard nothing of. */
export function releasePayments(): void {
  for (const { release } of usePaymentSearches.getState().searches.values()) release();
}

const pauses = new Set<() => void>();

/** Waits until the next look. */
export const pauseSearch = (ms: number) =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      pauses.delete(end);
      resolve();
    };
    const timer = setTimeout(end, ms);
    pauses.add(end);
  });

/** There is a reason to look now, such as a network that is back. */
export function searchNow(): void {
  for (const end of [...pauses]) end();
}
