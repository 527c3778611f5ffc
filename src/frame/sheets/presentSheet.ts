import { ANALYTICS_EVENTS, captureHandledError, track } from '@/core/analytics';
import { subscribe } from '@/core/session';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { onSignedOut } from '@/core/signOut';
import { haptics } from '@/ui/haptics';
import { dismissNativeSheet, presentNativeSheet } from './nativeSheets';
import { SHEET_IDS, type SharedSheetId, type SheetId } from './sheetIds';
import type { SheetPayload, SheetPayloadArgument } from './sheetPayloads';
import { callPayload, type SheetOpening, useSheetPayloadStore } from './sheetStore';

/** A sheet on its way out, and what was asked for meanwhile: that opens once this one is gone. */
interface Closing {
  readonly opening: SheetOpening;
  readonly ended: Promise<void>;
  end(): void;
  next?: { payload: unknown; owner: WorkOwner };
}

const closings = new Map<SheetId, Closing>();
/** An end that is never reported doesn't hold up the next sheet for longer than this. */
const LONGEST_CLOSING_MS = 1000;

/**
 * Opens one of the app's shared sheets. An open one gets the new payload and is shown once more; without a payload
 * it keeps the one it has.
 */
export async function presentSheet<Id extends SharedSheetId>(
  id: Id,
  ...[payload]: SheetPayloadArgument<NoInfer<Id>>
): Promise<void> {
  haptics.sheet();
  void track(ANALYTICS_EVENTS.SHEET_OPENED, {
    sheet_id: id,
    already_open: useSheetPayloadStore.getState().openSheets.has(id),
    has_payload: payload !== undefined,
  });
  const closing = closings.get(id);
  if (!closing) return openSheet(id, payload);
  closing.next = { payload: payload ?? closing.next?.payload, owner: noteOwner() };
  return endSoon(id, closing);
}

async function openSheet(id: SheetId, payload: unknown): Promise<void> {
  const { openings, setPayload, markOpen } = useSheetPayloadStore.getState();
  const opening = openings.get(id);
  // The payload comes first, so that the sheet is never drawn without it.
  if (payload !== undefined) setPayload(id, payload);
  if (!opening) markOpen(id);
  else if (!(await presentNativeSheet(id))) finalizeSheetDismissal(id, opening);
}

function endSoon(id: SheetId, closing: Closing): Promise<void> {
  setTimeout(() => {
    // The phone may have refused to close the sheet meanwhile.
    if (closings.get(id) === closing) finalizeSheetDismissal(id, closing.opening);
  }, LONGEST_CLOSING_MS);
  return closing.ended;
}

/** Closes a sheet; does nothing when it is closed. */
export async function dismissSheet(id: SheetId): Promise<void> {
  const opening = useSheetPayloadStore.getState().openings.get(id);
  if (!opening) return;
  const running = closings.get(id);
  if (running) {
    const { next } = running;
    running.next = undefined;
    callPayload(next?.payload, 'onSheetDidDismiss');
    return endSoon(id, running);
  }
  noteSheetClosing(id, opening);
  try {
    await dismissNativeSheet(id);
  } catch (error) {
    // It still stands there. Whoever asked for it meanwhile gets it.
    const closing = closings.get(id);
    if (closing?.opening === opening) {
      closings.delete(id);
      closing.end();
      if (closing.next) void openSheet(id, closing.next.payload).catch(() => undefined);
    }
    throw error;
  }
  finalizeSheetDismissal(id, opening);
}

/** The upper ones first: a phone closes whatever lies above a sheet with it, and would call those gone at once. */
export async function dismissAllSheets(): Promise<void> {
  await Promise.all([...useSheetPayloadStore.getState().openSheets].reverse().map(dismissSheet));
}

/** From the call on, or the drag, that sends it away. */
export const isSheetClosing = (id: SheetId): boolean => closings.has(id);

/** The native sheet has begun to close. What opens the same sheet from now on waits for the end. */
export function noteSheetClosing(id: SheetId, opening: SheetOpening): void {
  if (useSheetPayloadStore.getState().openings.get(id) !== opening || closings.has(id)) return;
  let end = (): void => undefined;
  const ended = new Promise<void>((resolve) => {
    end = resolve;
  });
  closings.set(id, { opening, ended, end });
}

/**
 * Ends a sheet's life: payload and open mark go, then its `onSheetDidDismiss` is called. Told once more, or about
 * an opening that is over, it does nothing.
 */
export function finalizeSheetDismissal(
  id: SheetId,
  opening = useSheetPayloadStore.getState().openings.get(id),
): void {
  const { openings, payloads, clearPayload, markClosed } = useSheetPayloadStore.getState();
  if (openings.get(id) !== opening || (!opening && !payloads.has(id))) return;
  const payload = payloads.get(id);
  const closing = closings.get(id);
  closings.delete(id);
  clearPayload(id);
  markClosed(id);
  try {
    callPayload(payload, 'onSheetDidDismiss');
  } finally {
    if (closing?.next?.owner.isCurrent()) void openSheet(id, closing.next.payload).catch(() => undefined);
    else callPayload(closing?.next?.payload, 'onSheetDidDismiss');
    closing?.end();
  }
}

/** What somebody has opened ends with them: nobody else sees the sheet or its payload. */
function endSheetsOfOthers(): void {
  for (const [id, opening] of useSheetPayloadStore.getState().openings) {
    if (opening.owner.isCurrent()) continue;
    try {
      finalizeSheetDismissal(id, opening);
    } catch (error) {
      // The fault of one sheet's opener must not leave the others open.
      captureHandledError(error, { location: 'sheets.ownerChanged' });
    }
  }
}
onSignedOut('sheets', endSheetsOfOthers);
subscribe(endSheetsOfOthers);

export const openInfoDetailSheet = (payload: SheetPayload<typeof SHEET_IDS.INFO_DETAIL>): Promise<void> =>
  presentSheet(SHEET_IDS.INFO_DETAIL, payload);
