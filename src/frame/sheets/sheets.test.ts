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

const { WALLETS_OVERVIEW, TOPUP_SHEET, SHARE_CARD } = SHEET_IDS;
/** These rules hold whatever a payload is. */
const presentSheet = presentTypedSheet as (id: SheetId, payload?: unknown) => Promise<void>;
const store = () => useSheetPayloadStore.getState();
const isMissing = new Error(
  'TrueSheet: sheet with name "wallets-overview-sheet" not found. Check your name prop.',
);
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
      if (openSheets.has(WALLETS_OVERVIEW)) seen.push(payloads.has(WALLETS_OVERVIEW));
    });
    const onSheetDidDismiss = jest.fn(() =>
      expect([store().payloads.size, store().openSheets.size]).toEqual([0, 0]),
    );
    await presentSheet(WALLETS_OVERVIEW, { onSheetDidDismiss });
    stop();
    expect(seen).toEqual([true]);
    await dismissSheet(WALLETS_OVERVIEW);
    finalizeSheetDismissal(WALLETS_OVERVIEW);
    expect(onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });

  it('keeps the place and the payload of an open sheet that is presented again', async () => {
    await presentSheet(WALLETS_OVERVIEW, 'first');
    await presentSheet(SHARE_CARD);
    await presentSheet(WALLETS_OVERVIEW);
    expect(store().payloads.get(WALLETS_OVERVIEW)).toBe('first');
    expect([...store().openSheets]).toEqual([WALLETS_OVERVIEW, SHARE_CARD]);
    expect(present).toHaveBeenCalledTimes(1);
  });

  it('gives a sheet that never mounts 1.2 seconds, then ends it', async () => {
    const payload = withCallback();
    await presentSheet(WALLETS_OVERVIEW);
    present.mockRejectedValue(isMissing);
    const again = presentSheet(WALLETS_OVERVIEW, payload);
    await jest.advanceTimersByTimeAsync(1199);
    expect(store().openSheets.has(WALLETS_OVERVIEW)).toBe(true);
    await jest.advanceTimersByTimeAsync(1);
    await again;
    expect(present).toHaveBeenCalledTimes(5);
    expect(store().openSheets.has(WALLETS_OVERVIEW)).toBe(false);
    expect(payload.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });

  it('stops trying once the sheet is not wanted any more', async () => {
    present.mockRejectedValue(isMissing);
    let isWanted = true;
    const result = presentNativeSheet(WALLETS_OVERVIEW, () => isWanted);
    await jest.advanceTimersByTimeAsync(79);
    isWanted = false;
    await jest.advanceTimersByTimeAsync(1);
    await expect(result).resolves.toBe(false);
    expect(present).toHaveBeenCalledTimes(1);
  });

  it('closes all sheets at once, the upper ones first', async () => {
    const payloads = [withCallback(), withCallback(), withCallback()];
    await presentSheet(WALLETS_OVERVIEW, payloads[0]);
    await presentSheet(TOPUP_SHEET, payloads[1]);
    await presentSheet(SHARE_CARD, payloads[2]);
    const releases = [holdNative(dismiss), holdNative(dismiss), holdNative(dismiss)];
    const all = dismissAllSheets();
    expect(dismiss.mock.calls.flat()).toEqual([SHARE_CARD, TOPUP_SHEET, WALLETS_OVERVIEW]);
    for (const release of releases) release();
    await all;
    expect(store().openSheets.size).toBe(0);
    for (const payload of payloads) expect(payload.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });

  it('leaves a sheet open that the phone refuses to close', async () => {
    await presentSheet(WALLETS_OVERVIEW, 'kept');
    dismiss.mockRejectedValueOnce(new Error('busy'));
    await expect(dismissSheet(WALLETS_OVERVIEW)).rejects.toThrow('busy');
    expect(store().payloads.get(WALLETS_OVERVIEW)).toBe('kept');
    dismiss.mockRejectedValueOnce(isMissing);
    await dismissSheet(WALLETS_OVERVIEW);
    expect(store().openSheets.has(WALLETS_OVERVIEW)).toBe(false);
  });
});

describe('a sheet that is asked for while it closes', () => {
  it('takes the new payload and stays when the phone refuses to close it', async () => {
    await presentSheet(WALLETS_OVERVIEW, 'first');
    let refuse = (_error: Error): void => undefined;
    dismiss.mockImplementationOnce(() => new Promise((_, reject) => (refuse = reject)));
    const closing = dismissSheet(WALLETS_OVERVIEW);
    const next = presentSheet(WALLETS_OVERVIEW, 'next');
    refuse(new Error('busy'));
    await expect(closing).rejects.toThrow('busy');
    await next;
    await jest.advanceTimersByTimeAsync(5000);
    expect(store().payloads.get(WALLETS_OVERVIEW)).toBe('next');
  });

  it.each([
    ['with a payload', { amount: 5 }],
    ['without one', undefined],
  ])('opens anew once it is gone, %s', async (_name, payload) => {
    const first = withCallback();
    await presentSheet(WALLETS_OVERVIEW, first);
    const before = store().openings.get(WALLETS_OVERVIEW);
    const release = holdNative(dismiss);
    const closing = dismissSheet(WALLETS_OVERVIEW);
    const next = presentSheet(WALLETS_OVERVIEW, payload);
    expect(store().payloads.get(WALLETS_OVERVIEW)).toBe(first);
    release();
    await Promise.all([closing, next]);
    expect(first.onSheetDidDismiss).toHaveBeenCalledTimes(1);
    expect(store().openSheets.has(WALLETS_OVERVIEW)).toBe(true);
    expect(store().payloads.get(WALLETS_OVERVIEW)).toBe(payload);
    // The phone's late word about the first sheet doesn't touch the second.
    finalizeSheetDismissal(WALLETS_OVERVIEW, before);
    expect(store().openSheets.has(WALLETS_OVERVIEW)).toBe(true);
  });

  it('opens although the phone never reports the end of a drag', async () => {
    await presentSheet(WALLETS_OVERVIEW);
    const opening = store().openings.get(WALLETS_OVERVIEW);
    if (opening) noteSheetClosing(WALLETS_OVERVIEW, opening);
    void presentSheet(WALLETS_OVERVIEW, 'next');
    expect(store().payloads.has(WALLETS_OVERVIEW)).toBe(false);
    await jest.advanceTimersByTimeAsync(1000);
    expect(store().payloads.get(WALLETS_OVERVIEW)).toBe('next');
  });

  it('stays closed when it is closed again before that', async () => {
    const next = withCallback();
    await presentSheet(WALLETS_OVERVIEW);
    const release = holdNative(dismiss);
    const closing = dismissSheet(WALLETS_OVERVIEW);
    void presentSheet(WALLETS_OVERVIEW, next);
    const again = dismissSheet(WALLETS_OVERVIEW);
    release();
    await Promise.all([closing, again]);
    expect(store().openSheets.has(WALLETS_OVERVIEW)).toBe(false);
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
    await presentSheet(WALLETS_OVERVIEW, 'ada’s');
    const release = holdNative(dismiss);
    const closing = dismissSheet(WALLETS_OVERVIEW);
    void presentSheet(WALLETS_OVERVIEW, waiting);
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
  const shown = (id: typeof WALLETS_OVERVIEW) => callPayload(store().payloads.get(id), 'onSheetDidPresent');
  const notShown = 'Checkout could not be displayed. Please try again.';

  it('is done when the sheet is on screen; a later end only reaches the caller’s callback', async () => {
    const payload = withCallback();
    const waiting = presentSheetAndWait(WALLETS_OVERVIEW, payload);
    shown(WALLETS_OVERVIEW);
    await waiting;
    await dismissSheet(WALLETS_OVERVIEW);
    expect(payload.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });

  it('fails at once when the sheet is open already, and leaves it alone', async () => {
    await presentSheet(WALLETS_OVERVIEW, 'first');
    await expect(presentSheetAndWait(WALLETS_OVERVIEW, {})).rejects.toThrow(
      'A checkout is already open. Close it before starting another.',
    );
    expect(store().payloads.get(WALLETS_OVERVIEW)).toBe('first');
  });

  it('fails when the sheet is closed before it was seen, and after eight seconds', async () => {
    const early = presentSheetAndWait(WALLETS_OVERVIEW, {});
    finalizeSheetDismissal(WALLETS_OVERVIEW);
    await expect(early).rejects.toThrow(notShown);

    const payload = withCallback();
    const late = expect(presentSheetAndWait(WALLETS_OVERVIEW, payload)).rejects.toThrow(notShown);
    await jest.advanceTimersByTimeAsync(8000);
    await late;
    expect(store().openSheets.has(WALLETS_OVERVIEW)).toBe(false);
    expect(payload.onSheetDidDismiss).toHaveBeenCalledTimes(1);
  });
});

it.each([
  [new Error('No sheet found with tag 12'), true],
  [{ message: 'TRUESHEETVIEW WITH TAG 3 NOT FOUND' }, true],
  ['TrueSheet: no sheet registered with name "wallets-overview-sheet"', true],
  [new Error('Sheet with name "" not found'), false],
  [{ message: 12 }, false],
  [undefined, false],
])('failure %#: is no sheet of that name there?', (error, missing) => {
  expect(isMissingNativeSheetError(error)).toBe(missing);
});
