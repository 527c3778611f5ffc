import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { RefundTransaction } from './closeAccounts';

/** What the backend has prepared for the person. */
export interface RefundSolSheetPayload {
  /** In the order of sending. */
  transactions?: readonly RefundTransaction[];
  summary?: { accountsToClose?: number; totalRentSol?: number };
  message?: string;
  onCompleted?: (signatures: string[]) => void;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.REFUND_SOL]: RefundSolSheetPayload;
  }
}
