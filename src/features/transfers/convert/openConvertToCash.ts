import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { ConvertibleAsset } from './convertibleAssets';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.CONVERT_TO_CASH]: { asset: ConvertibleAsset };
  }
}

/** Opens the sheet that turns an asset of the wallet into cash. */
export function openConvertToCash(asset: ConvertibleAsset): void {
  presentSheet(SHEET_IDS.CONVERT_TO_CASH, { asset }).catch(() => undefined);
}
