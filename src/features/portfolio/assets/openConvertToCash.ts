import type { ConvertibleAsset } from '@/features/transfers/convert/convertibleAssets';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.CONVERT_TO_CASH]: { asset: ConvertibleAsset };
  }
}

/** Turns true with the sheet's row in the registry of sheets. */
const HAS_CONVERT_SHEET: boolean = false;

/** Opens the sheet that turns a token into cash. Undefined while the app has none: then no control offers it. */
export const openConvertToCash = HAS_CONVERT_SHEET
  ? (asset: ConvertibleAsset): void =>
      void presentSheet(SHEET_IDS.CONVERT_TO_CASH, { asset }).catch(() => undefined)
  : undefined;
