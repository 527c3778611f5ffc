import { dismissSheet } from '@/frame/sheets/presentSheet';
import type { SheetId } from '@/frame/sheets/sheetIds';

const SHEET_DISMISS_RACE_MS = 300;

/** Closes a sheet, and waits no longer than its animation takes. */
export const dismissSheetBestEffort = (sheetId: SheetId): Promise<void> =>
  Promise.race([
    dismissSheet(sheetId).catch(() => undefined),
    new Promise<void>((resolve) => setTimeout(resolve, SHEET_DISMISS_RACE_MS)),
  ]);
