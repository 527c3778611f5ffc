import { useEffect } from 'react';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { subscribeToBackButton } from '@/platform/backButton';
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

/** The back button closes one sheet at a time. Nothing else hears it while a sheet is open. */
export function closeTopmostSheet(): boolean {
  const { openSheets, payloads } = useSheetPayloadStore.getState();
  const id = [...openSheets].at(-1);
  if (!id) return false;
  const isDismissible = GLOBAL_SHEET_REGISTRY.get(id)?.sheetProps.dismissible !== false;
  if (isDismissible && !isSheetDismissBlocked(id, payloads.get(id))) {
    dismissSheet(id).catch(() => undefined);
  }
  return true;
}
