import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { FilledText } from '@/core/schemas';
import {
  publishTrackedRequestTerminalEvent,
  REQUEST_TERMINAL_OUTCOME,
  type TrackedRequestTerminalEvent,
} from '@/frame/trackers/terminalEvents';
import { receiveFromOtherTabs, sendToOtherTabs } from '@/platform/browserTabs';

/** Browser tabs share the records. Once one tab has removed a record, no other can find out how its send ended. */
const CHANNEL = 'nuvra.pending-sends';

const TerminalEvent = v.object({
  correlationKey: FilledText,
  outcome: v.enum(REQUEST_TERMINAL_OUTCOME),
  result: v.optional(v.string()),
  message: v.optional(v.string()),
  metadata: v.optional(v.record(v.string(), v.unknown())),
});

/** Tells every screen and request that waits for this send, in other tabs too. */
export function announcePendingSendEnd(event: TrackedRequestTerminalEvent): void {
  publishTrackedRequestTerminalEvent(event);
  sendToOtherTabs(CHANNEL, JSON.stringify(event));
}

/** Passes on what other tabs announce, until the returned function is called. */
export const receivePendingSendEnds = (): (() => void) =>
  receiveFromOtherTabs(CHANNEL, (text) => {
    const event = v.safeParse(TerminalEvent, parseJson(text));
    if (event.success) publishTrackedRequestTerminalEvent(event.output);
  });
