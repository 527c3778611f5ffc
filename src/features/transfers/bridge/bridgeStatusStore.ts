import { serverNow } from '@/core/serverClock';
import { createPersonStore } from '@/core/stores/createStore';
import { dismissAllSheets } from '@/frame/sheets/presentSheet';

/** A transfer that Relay gave no name has a local id of this kind. Nobody can be asked about it. */
export const UNTRACKED = 'untracked-';

export interface ActiveBridgeTransaction {
  /** Relay's request id, or a local one when there is none. */
  id: string;
  /** The latest of Relay's, which are free text. */
  status: string;
  /** These three are texts to show: "25.00", "Cash". */
  amount?: string;
  fromToken?: string;
  toToken?: string;
  /** What its arrival means, when that is not money for the person to use. */
  arrival?: string;
  /** Shows where the money is, when it did not arrive. */
  openReceipt?: () => void;
  /** By the server's clock. */
  startedAt: number;
}

interface BridgeStatusState {
  /** Each stays until somebody has been told how it ended. */
  transactions: readonly ActiveBridgeTransaction[];
  /** The one that began last. */
  activeTransaction: ActiveBridgeTransaction | null;
  /** Those before it go on beside it. Closes every shared sheet, unless `keepPresentation` is set. */
  startBridge(
    transaction: Omit<ActiveBridgeTransaction, 'startedAt'>,
    options?: { keepPresentation?: boolean },
  ): void;
  /** Of whichever is active. After a wait that may be another, so name it with `updateStatusForTransaction`. */
  updateStatus(status: string): void;
  /** False, and no change, when nobody is to be told of that one. */
  updateStatusForTransaction(id: string, status: string): boolean;
  /** Of that transfer there is nothing more to tell. Without an id, of the active one. */
  clearBridge(id?: string): void;
}

/** The bridge transfers that the app tells of, and no screen. The shell turns their status into toasts. */
export const useBridgeStatusStore = createPersonStore<BridgeStatusState>((set, get) => {
  const hold = (transactions: readonly ActiveBridgeTransaction[]) =>
    set({ transactions, activeTransaction: transactions.at(-1) ?? null });
  const others = (id: string | undefined) => get().transactions.filter((one) => one.id !== id);
  return {
    transactions: [],
    activeTransaction: null,
    startBridge(transaction, { keepPresentation } = {}) {
      if (!keepPresentation) dismissAllSheets().catch(() => undefined);
      hold([...others(transaction.id), { ...transaction, startedAt: serverNow() }]);
    },
    updateStatus(status) {
      const { activeTransaction } = get();
      if (activeTransaction) get().updateStatusForTransaction(activeTransaction.id, status);
    },
    updateStatusForTransaction(id, status) {
      const { transactions } = get();
      const isKnown = transactions.some((one) => one.id === id);
      if (isKnown) hold(transactions.map((one) => (one.id === id ? { ...one, status } : one)));
      return isKnown;
    },
    clearBridge(id = get().activeTransaction?.id) {
      if (get().transactions.some((one) => one.id === id)) hold(others(id));
    },
  };
});

export const {
  startBridge,
  updateStatus: updateBridgeStatus,
  updateStatusForTransaction: updateBridgeStatusForTransaction,
  clearBridge,
} = useBridgeStatusStore.getState();

/**
 * Resolves when a screen has told of a transfer's end, or the app's toasts have: those wait while a screen for transfers
 * is open. Until then a record of it has to stay.
 */
export function untilBridgeTold(id: string): Promise<void> {
  const isTold = () => !useBridgeStatusStore.getState().transactions.some((one) => one.id === id);
  return new Promise((resolve) => {
    if (isTold()) return resolve();
    const stop = useBridgeStatusStore.subscribe(() => {
      if (!isTold()) return;
      stop();
      resolve();
    });
  });
}

export const selectBridgeTransactions = (state: BridgeStatusState) => state.transactions;
