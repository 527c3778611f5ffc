import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { arrivedNames, CAPTURE_KEY, goOffline, startApp } from '../startedApp.fixture';

const HOST = 'http://localhost:8787/';
const PATH = '/i/v0/e/';
const DAY = 24 * 60 * 60 * 1000;

let sandbox: ConnectedSandbox;

beforeEach(() => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask', 'performance'] });
  localStorage.clear();
  sandbox = connectSandbox();
});

afterEach(() => {
  sandbox.disconnect();
  jest.useRealTimers();
});

const payload = (event: string, ageMs = 0, properties: Record<string, unknown> = {}) => ({
  event,
  distinct_id: 'person-1',
  uuid: crypto.randomUUID(),
  timestamp: new Date(Date.now() - ageMs).toISOString(),
  properties,
});

const storedNames = () =>
  JSON.parse(localStorage.getItem('async:nuvra.analytics.queue.v1') ?? '[]').map(
    (entry: { payload: { event: string } }) => entry.payload.event,
  );

test('events recorded offline arrive in order after a restart', async () => {
  const goOnline = goOffline();
  const { queue } = startApp();
  for (const name of ['first', 'second', 'third']) {
    expect(await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload(name))).toBe(true);
    await queue.flushAnalytics();
  }
  expect(arrivedNames(sandbox)).toEqual([]);

  goOnline();
  const restarted = startApp().queue;
  await restarted.enqueueAnalytics(HOST, CAPTURE_KEY, payload('fourth'));
  await Promise.all([restarted.flushAnalytics(), restarted.flushAnalytics()]);
  expect(arrivedNames(sandbox)).toEqual(['first', 'second', 'third', 'fourth']);
  expect(restarted.getAnalyticsDeliveryHealth()).toMatchObject({ delivered: 4, pending: 0, lastStatus: 200 });
  expect(storedNames()).toEqual([]);
});

test.each([
  { status: 400, blocks: false },
  { status: 413, blocks: false },
  { status: 422, blocks: false },
  { status: 401, blocks: true },
  { status: 404, blocks: true },
  { status: 429, blocks: true },
  { status: 503, blocks: true },
])('an event answered with $status holds up the queue: $blocks', async ({ status, blocks }) => {
  const { queue } = startApp();
  sandbox.faults.add({ kind: 'error', path: PATH, status });
  await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('troubled'));
  await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('next'));
  await queue.flushAnalytics();
  expect(arrivedNames(sandbox)).toEqual(blocks ? [] : ['next']);
  expect(queue.getAnalyticsDeliveryHealth()).toMatchObject(
    blocks
      ? { dropped: 0, deliveryFailures: 1, pending: 2 }
      : { dropped: 1, deliveryFailures: 0, pending: 0 },
  );

  await jest.advanceTimersByTimeAsync(5000);
  await queue.flushAnalytics();
  expect(arrivedNames(sandbox)).toEqual(blocks ? ['troubled', 'next'] : ['next']);
});

test('an event whose answer was lost is sent again and counts once', async () => {
  const { queue } = startApp();
  sandbox.faults.add({ kind: 'lose-answer', path: PATH });
  await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('once'));
  await queue.flushAnalytics();
  await queue.flushAnalytics(true);
  expect(arrivedNames(sandbox)).toEqual(['once']);
  expect(queue.getAnalyticsDeliveryHealth()).toMatchObject({ deliveryFailures: 1, delivered: 1 });
});

test('a service that does not answer is given up after ten seconds', async () => {
  const { queue } = startApp();
  sandbox.faults.add({ kind: 'late', path: PATH, delayMs: 60_000 });
  await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('slow'));
  const flushed = queue.flushAnalytics();
  await jest.advanceTimersByTimeAsync(10_000);
  await flushed;
  expect(queue.getAnalyticsDeliveryHealth()).toMatchObject({ deliveryFailures: 1, pending: 1 });
});

test('waits grow to a minute, are cut short when forced, and shrink after a delivery', async () => {
  const { queue } = startApp();
  const goOnline = goOffline();
  const sends = jest.spyOn(globalThis, 'fetch');
  await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('patient'));
  await queue.flushAnalytics();
  for (const wait of [5000, 10_000, 20_000, 40_000, 60_000, 60_000]) {
    const before = sends.mock.calls.length;
    await queue.flushAnalytics();
    await jest.advanceTimersByTimeAsync(wait - 1);
    expect(sends).toHaveBeenCalledTimes(before);
    await jest.advanceTimersByTimeAsync(1);
    expect(sends).toHaveBeenCalledTimes(before + 1);
  }
  goOnline();
  await queue.flushAnalytics(true);
  expect(arrivedNames(sandbox)).toEqual(['patient']);

  sandbox.faults.add({ kind: 'error', path: PATH, status: 500 });
  await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('soon'));
  await queue.flushAnalytics();
  await jest.advanceTimersByTimeAsync(5000);
  await queue.flushAnalytics();
  expect(arrivedNames(sandbox)).toEqual(['patient', 'soon']);
});

test('a large backlog leaves in runs of 50', async () => {
  const { queue } = startApp();
  for (let index = 0; index < 60; index += 1) {
    await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload(`event-${index}`));
  }
  await queue.flushAnalytics();
  expect(arrivedNames(sandbox)).toHaveLength(50);
  await jest.advanceTimersByTimeAsync(5000);
  await queue.flushAnalytics();
  expect(arrivedNames(sandbox)).toHaveLength(60);
});

test('the queue stays bounded in size and age', async () => {
  const { queue } = startApp();
  await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('oldest', 7 * DAY - 1000));
  await jest.advanceTimersByTimeAsync(1000);
  for (let index = 0; index <= 500; index += 1) {
    await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload(`event-${index}`));
  }
  expect(storedNames()).toHaveLength(500);
  expect(storedNames()[0]).toBe('event-1');
  // One had expired, one was pushed out.
  expect(queue.getAnalyticsDeliveryHealth()).toMatchObject({ dropped: 2, pending: 500 });

  const room = 32_000 - JSON.stringify(payload('big', 0, { note: '' })).length;
  expect(await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('big', 0, { note: 'x'.repeat(room) }))).toBe(
    true,
  );
  expect(
    await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('big', 0, { note: 'x'.repeat(room + 1) })),
  ).toBe(false);
});

test('a damaged store is an empty queue, and damaged entries are left out', async () => {
  const good = { host: HOST, apiKey: CAPTURE_KEY, payload: payload('good') };
  const stored = [
    null,
    { ...good, host: 7 },
    { ...good, payload: { ...good.payload, timestamp: 'soon' } },
    good,
  ];
  for (const [text, expected] of [
    ['{"not": "a list"}', []],
    ['[{"host":', []],
    [JSON.stringify(stored), ['good']],
  ] as const) {
    localStorage.setItem('async:nuvra.analytics.queue.v1', text);
    await startApp().queue.flushAnalytics();
    expect(arrivedNames(sandbox)).toEqual(expected);
  }
});

test('a full disk loses nothing while the app runs', async () => {
  const { queue } = startApp();
  const write = jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  expect(await queue.enqueueAnalytics(HOST, CAPTURE_KEY, payload('unsaved'))).toBe(false);
  await queue.flushAnalytics();
  write.mockRestore();
  expect(arrivedNames(sandbox)).toEqual(['unsaved']);
});
