import { dismissSheet, finalizeSheetDismissal, presentSheet } from './presentSheet';
import type { SharedSheetId } from './sheetIds';
import type { SheetCallbacks, SheetPayloadArgument } from './sheetPayloads';
import { callPayload, useSheetPayloadStore } from './sheetStore';

const LONGEST_WAIT_MS = 8000;
const ALREADY_OPEN = 'A checkout is already open. Close it before starting another.';
const NOT_SHOWN = 'Checkout could not be displayed. Please try again.';

/** Opens a sheet that must be on screen before work goes on, such as a checkout. Fails when it doesn't come up. */
export function presentSheetAndWait<Id extends SharedSheetId>(
  id: Id,
  ...[payload]: SheetPayloadArgument<NoInfer<Id>>
): Promise<void> {
  const isCurrent = () => useSheetPayloadStore.getState().payloads.get(id) === waited;
  let waited: SheetCallbacks;
  return new Promise((resolve, reject) => {
    if (useSheetPayloadStore.getState().openSheets.has(id)) {
      reject(new Error(ALREADY_OPEN));
      return;
    }
    const timer = setTimeout(() => {
      reject(new Error(NOT_SHOWN));
      if (!isCurrent()) return;
      dismissSheet(id).catch(() => undefined);
      finalizeSheetDismissal(id);
    }, LONGEST_WAIT_MS);
    waited = {
      ...payload,
      onSheetDidPresent() {
        clearTimeout(timer);
        resolve();
      },
      onSheetDidDismiss() {
        clearTimeout(timer);
        reject(new Error(NOT_SHOWN));
        callPayload(payload, 'onSheetDidDismiss');
      },
    };
    presentSheet<SharedSheetId>(id, waited).catch((error: unknown) => {
      clearTimeout(timer);
      reject(error instanceof Error ? error : new Error(String(error)));
      if (isCurrent()) finalizeSheetDismissal(id);
    });
  });
}
