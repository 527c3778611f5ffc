import { useEffect } from 'react';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { closeScreenSheets } from '@/frame/sheets/screenSheet';
import type { SheetId } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { subscribeToBackButton } from '@/platform/backButton';
import { waitAtMost } from '@/platform/timeLimit';
import { GlobalSheet } from './GlobalSheet';
import { GLOBAL_SHEET_REGISTRY, isSheetDismissBlocked } from './registry';

/** Draws the app's shared sheets that are open. */
export function SheetHostNext({ enabled = true }: { enabled?: boolean }) {
  const openings = useSheetPayloadStore((state) => state.openings);
  const openSheets = useSheetPayloadStore((state) => state.openSheets);

  // The newest listener hears the button first: this one must come after those of the screens below.
  const isListening = enabled && openSheets.size > 0;
  useEffect(() => (isListening ? subscribeToBackButton(closeTopmostSheet) : undefined), [isListening]);

  if (!enabled) return null;
  const topmost = [...openSheets].at(-1);
  return [...openSheets].map((id) => {
    const opening = openings.get(id);
    const entry = GLOBAL_SHEET_REGISTRY.get(id);
    return (
      opening &&
      entry && (
        <GlobalSheet
          key={opening.key}
          sheetId={id}
          opening={opening}
          entry={entry}
          isTopmost={id === topmost}
        />
      )
    );
  });
}

function canClose(id: SheetId): boolean {
  const isDismissible = GLOBAL_SHEET_REGISTRY.get(id)?.sheetProps.dismissible !== false;
  return isDismissible && !isSheetDismissBlocked(id, useSheetPayloadStore.getState().payloads.get(id));
}

/** The back button closes one sheet at a time. Nothing else hears it while a sheet is open. */
export function closeTopmostSheet(): boolean {
  const id = [...useSheetPayloadStore.getState().openSheets].at(-1);
  if (!id) return false;
  if (canClose(id)) dismissSheet(id).catch(() => undefined);
  return true;
}

/** A phone may never tell of a sheet's end. */
const LONGEST_CLOSING_MS = 1000;

/** Closes all that the person could close, the upper ones first: on a phone, a page that opens would lie below them. */
export async function closeOpenSheets(): Promise<void> {
  const shared = [...useSheetPayloadStore.getState().openSheets].reverse().filter(canClose);
  const closing = Promise.allSettled([...closeScreenSheets(), ...shared.map(dismissSheet)]);
  await waitAtMost(LONGEST_CLOSING_MS, closing);
}
