import { provideSessionIdentity, type SessionIdentity } from '@/core/session/owner';
import { publish } from '@/core/session/state';
import { isMissingNativeSheetError, presentNativeSheet, provideNativeSheets } from './nativeSheets';
import {
  dismissAllSheets,
  dismissSheet,
  finalizeSheetDismissal,
  noteSheetClosing,
  presentSheet as presentTypedSheet,
} from './presentSheet';
import { presentSheetAndWait } from './presentSheetAndWait';
import { SHEET_IDS, type SheetId } from './sheetIds';
import { callPayload, useSheetPayloadStore } from './sheetStore';

const { CHAT, TOPUP_SHEET, SHARE_CARD } = SHEET_IDS;
/** These rules hold whatever a payload is. */
const presentSheet = presentTypedSheet as (id: SheetId, payload?: unknown) => Promise<void>;
const store = () => useSheetPayloadStore.getState();
const isMissing = new Error('TrueSheet: sheet with name "chat-sheet" not found. Check your name prop.');
const present = jest.fn(async (_name: string) => undefined);
const dismiss = jest.fn(async (_name: string) => undefined);
const withCallback = () => ({ onSheetDidDismiss: jest.fn() });
let identity: SessionIdentity;

/** A native call whose end the test decides. */
function holdNative(call: typeof dismiss): () => void {
  let release = (): void => undefined;
  call.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        release = () => resolve(undefined);
      }),
  );
  return () => release();
}

beforeEach(() => {
  jest.useFakeTimers();
  identity = { subject: 'ada', generation: 1 };
  provideSessionIdentity(() => identity);
  provideNativeSheets({ present, dismiss });
  present.mockReset().mockResolvedValue(undefined);
  dismiss.mockReset().mockResolvedValue(undefined);
});
afterEach(async () => {
  await dismissAllSheets();
  jest.useRealTimers();
});

describe('opening and closing', () => {
  it('stores the payload before the sheet counts as open, and ends both before telling its opener', async () => {
    const seen: boolean[] = [];
    const stop = useSheetPayloadStore.subscribe(({ openSheets, payloads }) => {
      if (openSheets.has(CHAT)) seen.push(payloads.has(CHAT));
    });
    const onSheetDidDismiss = jest.fn(() =>
      expect([store().payloads.size, store().openSheets.size]).toEqual([0, 0]),
    );
    await presentSheet(CHAT, { onSheetDidDismiss });
    stop();
    expect(seen).toEqual([true]);
    await dismissSheet(CHAT);
    finalizeSheetDismissal(CHAT);
    expect(onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });

  it('keeps the place and the payload of an open sheet that is presented again', async () => {
    await presentSheet(CHAT, 'first');
    await presentSheet(SHARE_CARD);
    await presentSheet(CHAT);
    expect(store().payloads.get(CHAT)).toBe('first');
    expect([...store().openSheets]).toEqual([CHAT, SHARE_CARD]);
    expect(present).toHaveBeenCalledTimes(1);
  });

  it('gives a sheet that never mounts 1.2 seconds, then ends it', async () => {
    const payload = withCallback();
    await presentSheet(CHAT);
    present.mockRejectedValue(isMissing);
    const again = presentSheet(CHAT, payload);
    await jest.advanceTimersByTimeAsync(1199);
    expect(store().openSheets.has(CHAT)).toBe(true);
    await jest.advanceTimersByTimeAsync(1);
    await again;
    expect(present).toHaveBeenCalledTimes(5);
    expect(store().openSheets.has(CHAT)).toBe(false);
    expect(payload.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });

  it('stops trying once the sheet is not wanted any more', async () => {
    present.mockRejectedValue(isMissing);
    let isWanted = true;
    const result = presentNativeSheet(CHAT, () => isWanted);
    await jest.advanceTimersByTimeAsync(79);
    isWanted = false;
    await jest.advanceTimersByTimeAsync(1);
    await expect(result).resolves.toBe(false);
    expect(present).toHaveBeenCalledTimes(1);
  });

  it('closes all sheets at once', async () => {
    const payloads = [withCallback(), withCallback(), withCallback()];
    await presentSheet(CHAT, payloads[0]);
    await presentSheet(TOPUP_SHEET, payloads[1]);
    await presentSheet(SHARE_CARD, payloads[2]);
    const releases = [holdNative(dismiss), holdNative(dismiss), holdNative(dismiss)];
    const all = dismissAllSheets();
    expect(dismiss).toHaveBeenCalledTimes(3);
    for (const release of releases) release();
    await all;
    expect(store().openSheets.size).toBe(0);
    for (const payload of payloads) expect(payload.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });

  it('leaves a sheet open that the phone refuses to close', async () => {
    await presentSheet(CHAT, 'kept');
    dismiss.mockRejectedValueOnce(new Error('busy'));
    await expect(dismissSheet(CHAT)).rejects.toThrow('busy');
    expect(store().payloads.get(CHAT)).toBe('kept');
    dismiss.mockRejectedValueOnce(isMissing);
    await dismissSheet(CHAT);
    expect(store().openSheets.has(CHAT)).toBe(false);
  });
});

describe('a sheet that is asked for while it closes', () => {
  it('takes the new payload and stays when the phone refuses to close it', async () => {
    await presentSheet(CHAT, 'first');
    let refuse = (_error: Error): void => undefined;
    dismiss.mockImplementationOnce(() => new Promise((_, reject) => (refuse = reject)));
    const closing = dismissSheet(CHAT);
    const next = presentSheet(CHAT, 'next');
    refuse(new Error('busy'));
    await expect(closing).rejects.toThrow('busy');
    await next;
    await jest.advanceTimersByTimeAsync(5000);
    expect(store().payloads.get(CHAT)).toBe('next');
  });

  it.each([
    ['with a payload', { amount: 5 }],
    ['without one', undefined],
  ])('opens anew once it is gone, %s', async (_name, payload) => {
    const first = withCallback();
    await presentSheet(CHAT, first);
    const before = store().openings.get(CHAT);
    const release = holdNative(dismiss);
    const closing = dismissSheet(CHAT);
    const next = presentSheet(CHAT, payload);
    expect(store().payloads.get(CHAT)).toBe(first);
    release();
    await Promise.all([closing, next]);
    expect(first.onSheetDidDismiss).toHaveBeenCalledTimes(1);
    expect(store().openSheets.has(CHAT)).toBe(true);
    expect(store().payloads.get(CHAT)).toBe(payload);
    // The phone's late word about the first sheet doesn't touch the second.
    finalizeSheetDismissal(CHAT, before);
    expect(store().openSheets.has(CHAT)).toBe(true);
  });

  it('opens although the phone never reports the end of a drag', async () => {
    await presentSheet(CHAT);
    const opening = store().openings.get(CHAT);
    if (opening) noteSheetClosing(CHAT, opening);
    void presentSheet(CHAT, 'next');
    expect(store().payloads.has(CHAT)).toBe(false);
    await jest.advanceTimersByTimeAsync(1000);
    expect(store().payloads.get(CHAT)).toBe('next');
  });

  it('stays closed when it is closed again before that', async () => {
    const next = withCallback();
    await presentSheet(CHAT);
    const release = holdNative(dismiss);
    const closing = dismissSheet(CHAT);
    void presentSheet(CHAT, next);
    const again = dismissSheet(CHAT);
    release();
    await Promise.all([closing, again]);
    expect(store().openSheets.has(CHAT)).toBe(false);
    expect(next.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });
});

describe('what belongs to a person', () => {
  it('ends with them, and what waited for a closing sheet never opens for the next', async () => {
    const open = withCallback();
    const waiting = withCallback();
    const faulty = () => {
      throw new Error('of no concern to the others');
    };
    await presentSheet(TOPUP_SHEET, { onSheetDidDismiss: faulty });
    await presentSheet(SHARE_CARD, open);
    await presentSheet(CHAT, 'ada’s');
    const release = holdNative(dismiss);
    const closing = dismissSheet(CHAT);
    void presentSheet(CHAT, waiting);
    identity = { subject: 'ben', generation: 2 };
    publish({ status: 'signed_in', subject: 'ben', email: 'ben@example.com', sid: '2' });
    expect(store().openSheets.size).toBe(0);
    expect(store().payloads.size).toBe(0);
    expect(open.onSheetDidDismiss).toHaveBeenCalledTimes(1);
    expect(waiting.onSheetDidDismiss).toHaveBeenCalledTimes(1);
    release();
    await closing;
    expect(store().openSheets.size).toBe(0);
  });
});

describe('presentSheetAndWait', () => {
  const shown = (id: typeof CHAT) => callPayload(store().payloads.get(id), 'onSheetDidPresent');
  const notShown = 'Checkout could not be displayed. Please try again.';

  it('is done when the sheet is on screen; a later end only reaches the caller’s callback', async () => {
    const payload = withCallback();
    const waiting = presentSheetAndWait(CHAT, payload);
    shown(CHAT);
    await waiting;
    await dismissSheet(CHAT);
    expect(payload.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });

  it('fails at once when the sheet is open already, and leaves it alone', async () => {
    await presentSheet(CHAT, 'first');
    await expect(presentSheetAndWait(CHAT, {})).rejects.toThrow(
      'A checkout is already open. Close it before starting another.',
    );
    expect(store().payloads.get(CHAT)).toBe('first');
  });

  it('fails when the sheet is closed before it was seen, and after eight seconds', async () => {
    const early = presentSheetAndWait(CHAT, {});
    finalizeSheetDismissal(CHAT);
    await expect(early).rejects.toThrow(notShown);

    const payload = withCallback();
    const late = expect(presentSheetAndWait(CHAT, payload)).rejects.toThrow(notShown);
    await jest.advanceTimersByTimeAsync(8000);
    await late;
    expect(store().openSheets.has(CHAT)).toBe(false);
    expect(payload.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });
});

it.each([
  [new Error('No sheet found with tag 12'), true],
  [{ message: 'TRUESHEETVIEW WITH TAG 3 NOT FOUND' }, true],
  ['TrueSheet: no sheet registered with name "chat-sheet"', true],
  [new Error('Sheet with name "" not found'), false],
  [{ message: 12 }, false],
  [undefined, false],
])('failure %#: is no sheet of that name there?', (error, missing) => {
  expect(isMissingNativeSheetError(error)).toBe(missing);
});
