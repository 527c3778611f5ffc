import { isRecord } from '@/core/records';
import type { SheetId } from './sheetIds';

/** The calls of the native sheet component, which knows sheets by name. */
interface NativeSheets {
  present(name: string): Promise<void>;
  dismiss(name: string): Promise<void>;
}

const NO_SHEETS = 'No sheet found with tag 0';
const nowhere = () => Promise.reject(new Error(NO_SHEETS));
const noSheets: NativeSheets = { present: nowhere, dismiss: nowhere };
let native = noSheets;

/** The frame, which holds the native sheets, tells here how to reach them. Returns what takes them away again. */
export function provideNativeSheets(sheets: NativeSheets): () => void {
  native = sheets;
  return () => {
    if (native === sheets) native = noSheets;
  };
}

/** How the component says that no sheet of a name is there: not mounted yet, never shown, or gone already. */
const missing = [
  /no sheet found with tag \d+/i,
  /truesheetview with tag \d+ not found/i,
  /sheet with name "[^"]+" not found/i,
  /no sheet registered with name "[^"]+"/i,
  /could not get native view tag/i,
];

export function isMissingNativeSheetError(error: unknown): boolean {
  const message = isRecord(error) || error instanceof Error ? error.message : error;
  return typeof message === 'string' && missing.some((form) => form.test(message));
}

const RETRY_DELAYS = [0, 80, 160, 320, 640];

/**
 * Shows the native sheet of an id, giving it time to mount. False when it was no longer wanted or never came;
 * any other failure is the caller's.
 */
export async function presentNativeSheet(id: SheetId, shouldContinue = () => true): Promise<boolean> {
  for (const delay of RETRY_DELAYS) {
    if (!shouldContinue()) return false;
    if (delay > 0) {
      await new Promise((resolve) => setTimeout(resolve, delay));
      if (!shouldContinue()) return false;
    }
    try {
      await native.present(id);
      return true;
    } catch (error) {
      if (!isMissingNativeSheetError(error)) throw error;
    }
  }
  return false;
}

/** False when there was nothing to dismiss. */
export async function dismissNativeSheet(id: SheetId): Promise<boolean> {
  try {
    await native.dismiss(id);
    return true;
  } catch (error) {
    if (!isMissingNativeSheetError(error)) throw error;
    return false;
  }
}
