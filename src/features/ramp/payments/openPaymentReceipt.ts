import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { OpenPayment } from './openPayments';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.PAYMENT_RECEIPT]: { payment: OpenPayment };
  }
}

/** Shows where the money of a payment is, long after its checkout was closed. */
export function openPaymentReceipt(payment: OpenPayment): void {
  presentSheet(SHEET_IDS.PAYMENT_RECEIPT, { payment }).catch(() => undefined);
}
