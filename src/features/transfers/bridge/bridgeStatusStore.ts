import { createPersonStore } from '@/core/stores/createStore';
import { dismissAllSheets } from '@/frame/sheets/presentSheet';

export interface ActiveBridgeTransaction {
  /** Relay's request id, or a local one when there is none. */
  id: string;
  /** The latest of Relay's, which are free text. */
  status: string;
  /** These three are texts to show: "25.00", "Cash". */
  amount?: string;
  fromToken?: string;
  toToken?: string;
  startedAt: number;
}

interface BridgeStatusState {
  activeTransaction: ActiveBridgeTransaction | null;
  /** Takes the place of the one before. Closes every shared sheet, unless `keepPresentation` is set. */
  startBridge(
    transaction: Omit<ActiveBridgeTransaction, 'startedAt'>,
    options?: { keepPresentation?: boolean },
  ): void;
  /** Of whichever is active. After a wait that may be another, so name it with `updateStatusForTransaction`. */
  updateStatus(status: string): void;
  /** False, and no change, when that one is not the active one. */
  updateStatusForTransaction(id: string, status: string): boolean;
  clearBridge(): void;
}

/** The one bridge transfer that the app tells of. The shell turns its status into toasts. */
export const useBridgeStatusStore = createPersonStore<BridgeStatusState>((set, get) => ({
  activeTransaction: null,
  startBridge(transaction, { keepPresentation } = {}) {
    if (!keepPresentation) dismissAllSheets().catch(() => undefined);
    set({ activeTransaction: { ...transaction, startedAt: Date.now() } });
  },
  updateStatus(status) {
    const { activeTransaction } = get();
    if (activeTransaction) set({ activeTransaction: { ...activeTransaction, status } });
  },
  updateStatusForTransaction(id, status) {
    const isActive = get().activeTransaction?.id === id;
    if (isActive) get().updateStatus(status);
    return isActive;
  },
  clearBridge: () => set({ activeTransaction: null }),
}));

export const {
  startBridge,
  updateStatus: updateBridgeStatus,
  updateStatusForTransaction: updateBridgeStatusForTransaction,
  clearBridge,
} = useBridgeStatusStore.getState();

export const selectActiveTransaction = (state: BridgeStatusState) => state.activeTransaction;
