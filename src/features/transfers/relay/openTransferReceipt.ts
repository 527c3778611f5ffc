import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { UnsettledTransfer } from './unsettledTransfers';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.TRANSFER_RECEIPT]: { transfer: UnsettledTransfer };
  }
}

/** Shows where the money of a transfer is, long after its own screen was closed. */
export function openTransferReceipt(transfer: UnsettledTransfer): void {
  presentSheet(SHEET_IDS.TRANSFER_RECEIPT, { transfer }).catch(() => undefined);
}
