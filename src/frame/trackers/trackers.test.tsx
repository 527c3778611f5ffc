import { renderApp } from '@test/renderApp';
import { act, renderHook, screen, waitFor } from '@testing-library/react';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { queryClient } from '@/core/query';
import { getSessionState } from '@/core/session';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { BridgeTrackerProvider, type TrackedBridge, useBridgeTracker } from './BridgeTrackerProvider';
import { type RequestTracker, useRequestTracker } from './RequestTrackerProvider';
import {
  consumeTrackedRequestTerminalEvent as consume,
  publishTrackedRequestTerminalEvent as publish,
  type TrackedRequestTerminalEvent,
} from './terminalEvents';
import type { TrackedRequestOptions } from './trackedRequests';

jest.mock('@/core/analytics/errors/handledErrors');

afterEach(() => {
  jest.restoreAllMocks();
  jest.mocked(captureHandledError).mockClear();
});

let keys = 0;
const lost = new Error('No answer came.');
const reportsAt = (place: string) =>
  jest
    .mocked(captureHandledError)
    .mock.calls.filter(([, how]) => how?.location === `RequestTrackerProvider.${place}`);

const current = {} as { tracker: RequestTracker };

function Caller() {
  Object.assign(current, { tracker: useRequestTracker() });
  return null;
}

async function startTracking(user?: 'guest') {
  const app = await renderApp(<Caller />, { user });
  const correlationKey = `send-${keys++}`;
  const invalidations = jest.spyOn(queryClient, 'invalidateQueries');
  const work = Promise.withResolvers<string>();
  const action = jest.fn(() => work.promise);
  return {
    app,
    work,
    action,
    correlationKey,
    tracker: () => current.tracker,
    /** Gives the result, or the failure. */
    track: (options: Partial<TrackedRequestOptions<string>> = {}) =>
      current.tracker
        .trackRequest({
          type: 'send',
          label: 'Send',
          correlationKey,
          action,
          isPendingError: (error) => error === lost,
          ...options,
        })
        .catch((error: unknown) => error),
    end: (event: Omit<TrackedRequestTerminalEvent, 'correlationKey'>) =>
      act(() => publish({ ...event, correlationKey: ` ${correlationKey} ` })),
    hasRefreshed: () =>
      invalidations.mock.calls.some(([filter]) => filter?.queryKey?.[0] === 'prediction-cash'),
  };
}

describe('the request tracker', () => {
  test('a lost answer reads "Confirmation pending" until its event, runs once and is never called failed', async () => {
    const { track, work, end, action, tracker, hasRefreshed } = await startTracking();
    const onTerminalEvent = jest.fn(() => Promise.reject(new Error('caller broke')));
    const outcome = track({ onTerminalEvent, successDescription: (hash) => `Hash ${hash}` });
    await screen.findByText('Send');
    work.reject(lost);
    expect(await outcome).toBe(lost);
    await screen.findByText('Confirmation pending');
    expect(tracker().requests).toMatchObject([{ status: 'processing', error: null }]);
    expect([hasRefreshed(), reportsAt('trackRequest')]).toEqual([false, []]);

    end({ outcome: 'success', result: '0x1', metadata: { block: 7 } });
    end({ outcome: 'safe_failure' });
    await screen.findByText('Hash 0x1');
    expect(screen.getAllByRole('alert').map(({ textContent }) => textContent)).toEqual([
      expect.stringContaining('Send completed'),
    ]);
    expect(tracker().requests).toMatchObject([{ status: 'success', metadata: { block: 7 } }]);
    expect([action.mock.calls.length, onTerminalEvent.mock.calls.length, hasRefreshed()]).toEqual([
      1,
      1,
      true,
    ]);
    expect(reportsAt('onTerminalEvent')).toHaveLength(1);
  });

  test('an event from before the start decides, and the work never runs', async () => {
    const { track, end, action } = await startTracking();
    end({ outcome: 'retry_blocked' });
    expect(await track()).toMatchObject({ name: 'TrackedRequestTerminalError', safeToRetry: false });
    await screen.findByText('Transfer needs attention');
    expect(action).not.toHaveBeenCalled();
  });

  test.each([
    ['success', 'reject', 'Send completed', '0x1'],
    ['safe_failure', 'resolve', 'Send failed', expect.objectContaining({ safeToRetry: true })],
  ] as const)('a %s during the work overrules its "%s"', async (outcome, settle, title, expected) => {
    const { track, work, end } = await startTracking();
    const onTerminalEvent = jest.fn();
    const ended = track({ onTerminalEvent });
    end({ outcome, result: '0x1' });
    await screen.findByText(title);
    work[settle]('own word');
    expect(await ended).toEqual(expected);
    expect(screen.getByText(title)).toBeInTheDocument();
    expect(onTerminalEvent).not.toHaveBeenCalled();
  });

  test('success callbacks that throw leave a success a success; a real failure is shown and reported', async () => {
    const { track, work, tracker, hasRefreshed } = await startTracking();
    const broken = () => {
      throw new Error('caller broke');
    };
    work.resolve('0x1');
    const callbacks = { successMetadata: broken, successAction: broken, successDescription: broken };
    expect(await track({ ...callbacks, refreshBalances: false })).toBe('0x1');
    await screen.findByText('Send completed');

    await track({ action: () => Promise.reject(new Error('Refused')), errorMetadata: () => ({ step: 2 }) });
    await screen.findByText('Send failed');
    expect(tracker().requests).toMatchObject([
      { status: 'error', error: 'Refused', metadata: { step: 2 } },
      { status: 'success' },
    ]);
    expect([reportsAt('trackRequest').length, hasRefreshed()]).toEqual([1, false]);
  });

  test("an expired wallet session signs out its own person, but not the next, who sees none of the first one's toasts", async () => {
    const { app, track, work, end, tracker } = await startTracking();
    const expired = Promise.withResolvers<string>();
    const first = tracker();
    const outcomes = [track(), track({ action: () => expired.promise })];
    await app.signOut();
    await app.signIn('bob@example.com');
    work.resolve('0x1');
    expired.reject(new MPCAuthExpiredError());
    expect(await Promise.all(outcomes)).toEqual(['0x1', expect.any(MPCAuthExpiredError)]);
    await first.trackRequest({ type: 'send', label: 'Send', action: async () => 'late' });
    end({ outcome: 'retry_blocked' });
    await waitFor(() => expect(screen.queryAllByRole('alert')).toEqual([]));
    expect([getSessionState().status, tracker().requests]).toEqual(['signed_in', []]);

    await track({ correlationKey: undefined, action: () => expired.promise });
    await waitFor(() => expect(getSessionState().status).not.toBe('signed_in'));
  });

  test('for a guest the work only runs', async () => {
    const { track, work, tracker } = await startTracking('guest');
    work.resolve('0x1');
    expect([await track(), tracker().requests]).toEqual(['0x1', []]);
    expect(screen.queryByText(/Send/)).toBeNull();
  });
});

test('50 events are held, and a key stays deaf for 200 more', () => {
  const send = (correlationKey: string) => publish({ correlationKey, outcome: 'success' });
  const sendAndTake = (key: string) => {
    send(key);
    return consume(key);
  };
  expect(() => send(' ')).toThrow('requires a correlation key');
  for (let at = 0; at <= 50; at++) send(`held-${at}`);
  expect([consume('held-0'), consume('held-1')?.outcome]).toEqual([undefined, 'success']);
  for (let at = 1; at < 200; at++) sendAndTake(`taken-${at}`);
  expect(sendAndTake('held-1')).toBeUndefined();
  sendAndTake('taken-200');
  expect(sendAndTake('held-1')).toBeDefined();
});

test('a hidden bridge is forgotten after a second, but not one shown meanwhile', () => {
  jest.useFakeTimers();
  const [first, second] = [{ txHash: '0x1' }, { txHash: '0x2' }] as [TrackedBridge, TrackedBridge];
  const { result } = renderHook(useBridgeTracker, { wrapper: BridgeTrackerProvider });
  const { showBridgeTracker, hideBridgeTracker } = result.current;
  act(() => showBridgeTracker(first));
  act(hideBridgeTracker);
  act(() => jest.advanceTimersByTime(999));
  expect(result.current).toMatchObject({ activeBridge: first, isBridgeTrackerVisible: false });
  act(() => showBridgeTracker(second));
  act(() => jest.advanceTimersByTime(5000));
  expect(result.current).toMatchObject({ activeBridge: second, isBridgeTrackerVisible: true });
  act(hideBridgeTracker);
  act(() => jest.advanceTimersByTime(1000));
  expect(result.current.activeBridge).toBeNull();
  jest.useRealTimers();
});
