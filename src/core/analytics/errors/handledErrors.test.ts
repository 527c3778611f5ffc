/*
 * Runs the real error capture with the crash reporter and the event tracker mocked, then reads
 * from their recorded calls what would have been sent. Time comes from a fake clock that the tests
 * move forward by hand. The capture module remembers failures between tests, so the deduplicating
 * tests use their own locations and the last of them first lets the older entries expire.
 */
import { NuvraError } from '@/core/sdk/NuvraError';
import { track } from '../track';
import { type CrashReport, reportError } from './crashReporter';
import { captureHandledError, toError } from './handledErrors';

jest.mock('./crashReporter');
jest.mock('../track');

const reporter = jest.mocked(reportError);
const eventId = '0123456789abcdef0123456789abcdef';
let now = 1_800_000_000_000;

// Clearing the mocks forgets their calls but not the failures remembered by the module, nor the
// value of the clock.
beforeEach(() => {
  jest.clearAllMocks();
  reporter.mockReturnValue(eventId);
  jest.spyOn(Date, 'now').mockImplementation(() => now);
});

const reports = () => reporter.mock.calls.map(([report]) => report);
const lastReport = (): CrashReport | undefined => reports().at(-1);
const suppressed = () => reports().map(({ contexts }) => contexts.error_reporting?.suppressed_repeats);

test('a report and its event describe the same failure', () => {
  const error = new NuvraError('Overloaded', 'BUSY', 503);
  // The null tag is dropped and the number becomes text. The caller's "handled" replaces the
  // default "true", because the caller's tags are spread last.
  captureHandledError(error, {
    location: 'prediction.buy.execute',
    tags: { 'query.family': 'portfolio', attempt: 2, feature: null, handled: 'partly' },
    context: { order: 'o-1' },
  });
  expect(lastReport()).toEqual({
    error,
    level: 'error',
    tags: {
      handled: 'partly',
      location: 'prediction.buy.execute',
      'error.source': 'prediction.buy.execute',
      'error.code': 'BUSY',
      'http.status_code': '503',
      'query.family': 'portfolio',
      attempt: '2',
    },
    fingerprint: ['{{ default }}', 'prediction.buy.execute', 'portfolio', 'BUSY'],
    contexts: { error_reporting: { suppressed_repeats: 0 }, handled_error: { order: 'o-1' } },
  });
  expect(track).toHaveBeenCalledWith(
    'app_error',
    expect.objectContaining({
      location: 'prediction.buy.execute',
      severity: 'error',
      http_status: 503,
      query_family: 'portfolio',
      sentry_event_id: eventId,
      error_category: 'unknown',
      suppressed_repeats: 0,
    }),
  );
});

test('the same failure is reported once per window where asked, and its repeats are counted', () => {
  const fail = (message = 'offline') =>
    captureHandledError(new Error(message), { location: 'here', deduplicate: true });
  fail();
  // The pauses add up to 899,999 ms, one short of the 900,000 ms window, so all three repeats are
  // held back. One more millisecond ends the window, and the next report carries the count of 3.
  // The other message in between has its own entry and starts at 0.
  for (const pause of [10_000, 60_000, 829_999]) {
    now += pause;
    fail();
  }
  expect(suppressed()).toEqual([0]);
  expect(track).toHaveBeenCalledTimes(1);
  fail('another failure');
  now += 1;
  fail();
  expect(suppressed()).toEqual([0, 0, 3]);

  for (let times = 0; times < 3; times += 1) captureHandledError(new Error('loud'), { location: 'here' });
  expect(suppressed()).toEqual([0, 0, 3, 0, 0, 0]);
});

test('at most 200 failures are remembered, the oldest go first', () => {
  // A whole window passes, so entries from earlier tests expire and the 200 places are free.
  now += 900_000;
  const fail = (index: number) =>
    captureHandledError(new Error(`failure ${index}`), { location: 'many', deduplicate: true });
  // These are 201 different failures: storing number 200 pushes out number 0. Number 1 is
  // therefore still held back, while number 0 counts as new.
  for (let index = 0; index <= 200; index += 1) fail(index);
  expect(reporter).toHaveBeenCalledTimes(201);
  fail(1);
  expect(reporter).toHaveBeenCalledTimes(201);
  fail(0);
  expect(reporter).toHaveBeenCalledTimes(202);
});

// Blank texts count as missing, both as a thrown string and as a field of a record.
test.each([
  ['refused', 'refused'],
  ['  ', 'Unknown thrown value (string)'],
  [null, 'Unknown thrown value (object)'],
  [7, 'Unknown thrown value (number)'],
  [{ message: ' ', reason: 'no route', code: 'E1' }, 'no route'],
  [{ code: 'E1' }, 'E1'],
  [{}, 'Unknown structured error'],
])('%j thrown becomes an error that says "%s"', (thrown, message) => {
  expect(toError(thrown)).toMatchObject({ message });
});

test('a thrown record keeps its name and its code', () => {
  captureHandledError({ name: 'WalletError', reason: 'locked', code: 'LOCKED' }, { location: 'wallet' });
  expect(lastReport()?.error.name).toBe('WalletError');
  expect(lastReport()?.fingerprint.at(-1)).toBe('LOCKED');
});

// The value of "c" sits three levels below the context, where an object is turned into text
// instead of being opened.
test('a context is cut to what can be read', () => {
  const wide = Object.fromEntries(Array.from({ length: 40 }, (_, index) => [`k${index}`, index]));
  captureHandledError(new Error('x'), {
    location: 'context',
    context: {
      a: { b: { c: { d: 1 } } },
      list: Array(25).fill(1),
      wide,
      amount: 5n,
      run: () => 1,
      none: undefined,
    },
  });
  const context = lastReport()?.contexts.handled_error ?? {};
  expect(context).toMatchObject({
    a: { b: { c: '[object Object]' } },
    list: Array(20).fill(1),
    amount: '5',
    run: '[function]',
    none: null,
  });
  expect(Object.keys(context.wide as object)).toHaveLength(30);
});
