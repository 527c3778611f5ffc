import { renderHook } from '@testing-library/react';
import { provideSessionIdentity } from '@/core/session/owner';
import { normalizeTracking, type PredictionEngagementEvent } from './engagementEvents';
import {
  createPredictionEngagementBuffer,
  type PredictionEngagementBufferOptions,
} from './PredictionEngagementBuffer';
import { usePredictionEngagementBuffer } from './usePredictionEngagementBuffer';

beforeEach(() => jest.useFakeTimers({ now: Date.parse('2026-03-02T12:00:00Z') }));
afterEach(() => jest.useRealTimers());

const tracking = (event: string | number = 'e1', feedSessionId = 'run 1') => ({
  feedSessionId,
  unifiedEventId: String(event),
  trackingToken: 'token',
  rank: 1,
});
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** A buffer, and the batches that left it, by their events. */
function start(options: Partial<PredictionEngagementBufferOptions> = {}) {
  const sent: string[][] = [];
  const failures: unknown[] = [];
  const sender = jest.fn(async (batch: PredictionEngagementEvent[]) => {
    sent.push(batch.map(({ unifiedEventId }) => unifiedEventId));
  });
  const buffer = createPredictionEngagementBuffer({
    authenticated: true,
    scope: 'user:ada',
    sender,
    onSendError: (error) => failures.push(error),
    ...options,
  });
  const open = (from: number, count: number) => {
    for (let index = from; index < from + count; index++) buffer.track('open', tracking(index));
  };
  const see = (visiblePercent: number, event = tracking()) =>
    buffer.observeVisibility({ ...event, visiblePercent });
  return { buffer, sender, sent, failures, open, see };
}
const numbers = (from: number, count: number) =>
  Array.from({ length: count }, (_, index) => `${from + index}`);

test('a card counts as seen after a whole second, once for each run of the feed', async () => {
  const { buffer, see, sender } = start();
  see(60);
  await pass(999);
  see(40);
  await pass(5000);
  expect(buffer.getPendingCount()).toBe(0);

  see(50);
  await pass(500);
  see(100);
  await pass(500);
  expect(buffer.getPendingCount()).toBe(1);
  see(0);
  see(100);
  see(Number.NaN, tracking('e2'));
  await pass(1000);
  expect(buffer.getPendingCount()).toBe(1);
  see(100, tracking('e1', 'run 2'));
  await pass(1000);
  expect(buffer.getPendingCount()).toBe(2);

  await buffer.flush();
  expect(sender.mock.calls[0]?.[0]?.[0]).toEqual({
    clientEventId: expect.stringMatching(/^[\da-f-]{36}$/),
    occurredAt: '2026-03-02T12:00:06.999Z',
    type: 'impression',
    ...tracking(),
  });
});

test.each([
  [{ rank: 3.7 }, { rank: 3 }],
  [{ rank: '4' }, { rank: 4 }],
  [{ trackingToken: ' t ' }, { trackingToken: 't' }],
  [{ rank: 0 }, undefined],
  [{ rank: Number.POSITIVE_INFINITY }, undefined],
  [{ trackingToken: '  ' }, undefined],
  [{ trackingToken: 't'.repeat(1025) }, undefined],
  [{ feedSessionId: 's'.repeat(161) }, undefined],
  [{ unifiedEventId: 7 }, undefined],
])('tracking with %j is sent as %j', (fields, expected) => {
  expect(normalizeTracking({ ...tracking(), ...fields })).toEqual(expected && { ...tracking(), ...expected });
});

test('what cannot be told apart, dated or named is refused', () => {
  const refuses = (options: Partial<PredictionEngagementBufferOptions>) =>
    !start(options).buffer.track('open', tracking());
  expect(refuses({ createClientEventId: () => ' ' })).toBe(true);
  expect(refuses({ now: () => Number.NaN })).toBe(true);
  expect(refuses({ authenticated: false })).toBe(true);
  expect(start().buffer.track('impression' as never, tracking())).toBe(false);
});

test('a full batch leaves at once, a smaller one after its wait', async () => {
  const { sent, open } = start();
  open(0, 20);
  await pass(0);
  expect(sent).toEqual([numbers(0, 20)]);
  open(20, 1);
  await pass(3000);
  open(21, 18);
  await pass(1999);
  expect(sent).toHaveLength(1);
  await pass(1);
  expect(sent[1]).toEqual(numbers(20, 19));
});

test.each([
  [{ flushBatchSize: 30, flushIntervalMs: 100 }, 25, 1000],
  [{ flushBatchSize: 5, flushIntervalMs: 60_000 }, 10, 30_000],
  [{ flushBatchSize: 12.9, flushIntervalMs: 1500.9 }, 12, 1500],
])('sizes and waits stay within bounds: %j', async (options, size, wait) => {
  const { sent, open } = start(options);
  open(0, size - 1);
  await pass(wait - 1);
  expect(sent).toEqual([]);
  await pass(1);
  open(0, size);
  await pass(0);
  expect(sent.map(({ length }) => length)).toEqual([size - 1, size]);
});

test('a failed batch goes back to the front and is tried again; the newest beyond fifty are lost', async () => {
  const { buffer, sender, sent, failures, open } = start();
  let fail: (error: unknown) => void = () => undefined;
  sender.mockImplementationOnce(() => new Promise((_, reject) => (fail = reject)));
  open(0, 20);
  await pass(0);
  open(100, 40);
  const lost = new Error('offline');
  fail(lost);
  await pass(0);
  expect([buffer.getPendingCount(), failures]).toEqual([50, [lost]]);
  await pass(5000);
  expect(sent.flat()).toEqual([...numbers(0, 20), ...numbers(100, 30)]);
});

test.each([
  [400, 0],
  [403, 0],
  [401, 3],
  [408, 3],
  [429, 3],
  [500, 3],
  [0, 3],
])('a batch that is refused with %d leaves %d events waiting', async (status, waiting) => {
  const { buffer, sender, failures, open } = start();
  sender.mockRejectedValueOnce({ status });
  open(0, 3);
  await buffer.flush();
  expect([buffer.getPendingCount(), failures]).toEqual([waiting, [{ status }]]);
});

test('nothing of one person reaches the next', async () => {
  const { buffer, sender, sent, failures, open, see } = start();
  open(0, 10);
  see(100);
  buffer.setAuthenticated(false);
  await pass(10_000);
  buffer.setAuthenticated(true);
  await buffer.flush();
  expect(sent).toEqual([]);

  let fail: (error: unknown) => void = () => undefined;
  sender.mockImplementationOnce(() => new Promise((_, reject) => (fail = reject)));
  open(0, 3);
  const flushed = buffer.flush();
  await pass(0);
  open(3, 3);
  buffer.setScope('user:bob');
  open(6, 1);
  fail(new Error('offline'));
  await flushed;
  expect(failures).toHaveLength(1);
  await pass(5000);
  expect(sent).toEqual([['6']]);
});

test('leaving the app or the screen sends everything; afterwards nothing is taken', async () => {
  const { buffer, sent, open, see } = start();
  open(0, 19);
  await buffer.handleAppStateChange('active');
  expect(sent).toEqual([]);
  open(19, 11);
  await buffer.handleAppStateChange('background');
  expect(sent).toEqual([numbers(0, 20), numbers(20, 10)]);
  open(30, 1);
  see(100);
  await buffer.dispose();
  expect(sent[2]).toEqual(['30']);
  expect(buffer.track('open', tracking())).toBe(false);
  await pass(10_000);
  expect(sent).toHaveLength(3);
});

test('a screen that closes with the sign-out of its person reports nothing in the name of the next', async () => {
  let identity = { subject: 'ada', generation: 1 };
  provideSessionIdentity(() => identity);
  const sender = jest.fn(async () => undefined);
  const open = () =>
    renderHook(() => usePredictionEngagementBuffer({ authenticated: true, scope: 'user:ada', sender }));
  const first = open();
  first.result.current.track('open', tracking());
  first.unmount();
  await pass(0);
  expect(sender).toHaveBeenCalledTimes(1);

  const second = open();
  second.result.current.track('open', tracking());
  identity = { subject: 'bob', generation: 2 };
  second.unmount();
  await pass(0);
  expect(sender).toHaveBeenCalledTimes(1);
});
