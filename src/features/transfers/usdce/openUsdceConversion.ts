import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    /** In base units. */
    [SHEET_IDS.CONVERT_USDCE]: { amountRaw: bigint };
  }
}

/** Opens the conversion of the older dollars on Polymarket into cash. */
export function openUsdceConversion(amountRaw: bigint): void {
  presentSheet(SHEET_IDS.CONVERT_USDCE, { amountRaw }).catch(() => undefined);
}
