import { createPersonStore } from '@/core/stores/createStore';
import type { RampProviderId } from '../catalog/rampTypes';
import { forgetSeenOrder } from '../payments/openPayments';
import { findRampStatus, type RampStatus } from './providerWords';

/** A purchase or sale with ordinary money, as its provider tells of it. */
export interface RampTransaction {
  /** The provider's order id, or the app's own when it gave none. */
  id: string;
  type: 'buy' | 'sell';
  status: RampStatus;
  provider: RampProviderId;
  /** Symbol; may be empty. */
  token: string;
  /** Whole tokens, as decimal text. */
  amount: string;
  fiatAmount?: number;
  fiatCurrency?: string;
  /** The order id that the app made; null when there is none. */
  externalTransactionId: string | null;
  failureReason?: string;
  /** Present while nobody can tell how the order is going. */
  pollingError?: string;
  /** Milliseconds since the epoch. */
  createdAt: number;
  updatedAt: number;
}

export type NewRampTransaction = Omit<RampTransaction, 'pollingError' | 'createdAt' | 'updatedAt'>;

interface TransactionStatusState {
  /** The one order that the app follows. */
  activeTransaction: RampTransaction | null;
  /** False while the banner is collapsed; the order is followed all the same. */
  isVisible: boolean;
  /** Grows whenever the order is to be followed from the beginning. */
  followRound: number;
  /** Takes the place of the order before, and starts over when it is the same one. */
  showTransaction(transaction: NewRampTransaction): void;
  /** Changes nothing when another order is active by now. */
  updateTransaction(id: string, changes: Partial<RampTransaction>): void;
  /** Collapses the banner of a running order, and forgets an ended one. */
  dismissTransaction(): void;
  hideTransaction(): void;
  showHiddenTransaction(): void;
  retryPolling(): void;
}

/** Any screen may show and read the order; `TransactionStatusHost` keeps it up to date. */
export const useTransactionStatus = createPersonStore<TransactionStatusState>((set, get) => ({
  activeTransaction: null,
  isVisible: true,
  followRound: 0,
  showTransaction(transaction) {
    if (!transaction.id.trim()) return;
    const now = Date.now();
    set({
      activeTransaction: { ...transaction, pollingError: undefined, createdAt: now, updatedAt: now },
      isVisible: true,
      followRound: get().followRound + 1,
    });
  },
  updateTransaction(id, changes) {
    const { activeTransaction } = get();
    if (activeTransaction?.id !== id) return;
    set({ activeTransaction: { ...activeTransaction, ...changes, updatedAt: Date.now() } });
  },
  dismissTransaction() {
    const { activeTransaction } = get();
    if (activeTransaction && !isTerminalRampStatus(activeTransaction.status)) {
      set({ isVisible: false });
      return;
    }
    set({ activeTransaction: null, isVisible: true });
    if (activeTransaction) forgetSeenOrder(activeTransaction.id);
  },
  hideTransaction: () => set({ isVisible: false }),
  showHiddenTransaction: () => set({ isVisible: true }),
  retryPolling() {
    const { activeTransaction, followRound } = get();
    set({
      activeTransaction: activeTransaction && { ...activeTransaction, pollingError: undefined },
      followRound: followRound + 1,
    });
  },
}));

/** A word that the app does not know says nothing about the end: the order keeps being followed. */
export const mapRampStatus = (providerStatus: string | undefined, provider?: RampProviderId): RampStatus =>
  findRampStatus(providerStatus, provider) ?? 'processing';

const ENDS: ReadonlySet<RampStatus> = new Set(['completed', 'failed', 'cancelled', 'expired', 'refunded']);

export const isTerminalRampStatus = (status: RampStatus): boolean => ENDS.has(status);

const UNPAID: ReadonlySet<RampStatus> = new Set(['pending', 'waitingPayment', 'waitingAuthorization']);

/** There is an order, and its provider has not seen anybody pay it. */
export const isUnpaidRampStatus = (status: RampStatus): boolean => UNPAID.has(status);

const FIRST_DELAY_MS = 3000;
const LONGEST_DELAY_MS = 30_000;

export const getInitialRampPollDelay = (): number => FIRST_DELAY_MS;

export const getRampPollDelay = (consecutiveFailures: number): number =>
  Math.min(FIRST_DELAY_MS * 2 ** Math.max(0, consecutiveFailures), LONGEST_DELAY_MS);
