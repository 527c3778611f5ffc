/*
 * Checks what the trackers hand to `track`, which is replaced by a mock, so nothing is stored or
 * sent. The properties seen here are therefore those before `track` adds a venue or an error
 * category of its own.
 */
import { track } from '../track';
import { trackChatMessageFailed } from './chat';
import { countBucket } from './countBucket';
import { trackOperation } from './operation';
import { trackSearchResultSelected, trackSearchResults } from './search';
import { trackSocialAnalystLeaderboardViewed } from './socialViews';

// Jest lifts this above the imports, so the trackers get the mock too.
jest.mock('../track', () => ({ track: jest.fn(async () => undefined) }));

const tracked = () => jest.mocked(track).mock.calls;
const names = () => tracked().map(([name]) => name);

// Clears the recorded calls but keeps the implementation, so `track` still returns a promise.
beforeEach(() => jest.clearAllMocks());

// Only a record with `success: false` counts as a failure; null is no record and so counts as a
// response.
test.each([
  [{ success: false, cancelled: true }, 'action_failed', 'cancelled'],
  [{ success: false }, 'action_failed', 'response_rejected'],
  [{ data: 1 }, 'action_completed', 'response_received'],
  [null, 'action_completed', 'response_received'],
])('an operation that answers %j', async (answer, event, outcome) => {
  expect(await trackOperation('auth.otp_request', async () => answer, { method: 'email' })).toBe(answer);
  expect(names()).toEqual(['action_started', event]);
  const [first, second] = tracked();
  expect(first?.[1]).toMatchObject({ action: 'auth.otp_request', method: 'email' });
  // Spreading the first event's properties also demands the same `attempt_id`, which ties the
  // outcome to its start.
  expect(second?.[1]).toMatchObject({ ...first?.[1], outcome, duration_ms: expect.any(Number) });
  // The very same context object must be used, so a change of identity during the run cannot split
  // the attempt.
  expect(second?.[2]).toBe(first?.[2]);
});

test('an operation that throws passes its error on and tells its kind', async () => {
  const error = new Error('Request timeout');
  await expect(trackOperation('withdraw.quote', () => Promise.reject(error))).rejects.toBe(error);
  // The same error is thrown twice on purpose: its occurrence id follows the error object, while
  // each run gets a new attempt id.
  await expect(trackOperation('withdraw.quote', () => Promise.reject(error))).rejects.toBe(error);
  const failures = tracked().filter(([name]) => name === 'action_failed');
  expect(failures[0]?.[1]).toMatchObject({ error_category: 'timeout' });
  expect(failures[0]?.[1]).not.toHaveProperty('outcome');
  expect(failures[1]?.[1]?.error_occurrence_id).toBe(failures[0]?.[1]?.error_occurrence_id);
  expect(failures[1]?.[1]?.attempt_id).not.toBe(failures[0]?.[1]?.attempt_id);
});

test('a search is told by its length and its success, never by its words', async () => {
  await trackSearchResults('home', '  fed rates ', 0);
  await trackSearchResults('home', 'fed', 5);
  await trackSearchResultSelected('home', 'fed', { resultId: 'm-1', resultType: 'market' });
  expect(names()).toEqual([
    'search_performed',
    'search_empty_result',
    'search_performed',
    'search_result_selected',
  ]);
  // The second call is the empty-result event. Its query is 9 characters long once trimmed.
  expect(tracked()[1]?.[1]).toEqual({ surface: 'home', query_length: 9, result_count: 0, is_empty: true });
  expect(tracked()[3]?.[1]).toEqual({
    surface: 'home',
    query_length: 3,
    result_id: 'm-1',
    result_type: 'market',
  });
});

test('counts, rooms and periods are told in fixed words', () => {
  // Takes both edges of each bucket: 1 and 3, 4 and 10, then 11.
  expect([null, 0, 1, 3, 4, 10, 11, undefined].map(countBucket)).toEqual([
    '0',
    '0',
    '1_3',
    '1_3',
    '4_10',
    '4_10',
    '11_plus',
    '11_plus',
  ]);
  // No need to wait, as the mock records the call at once.
  void trackChatMessageFailed({ roomKind: 'trade_discussion', transport: 'socket' });
  void trackChatMessageFailed({ roomKind: 'support', transport: 'http' });
  void trackSocialAnalystLeaderboardViewed({
    state: 'ready',
    timeframe: '1Y',
    category: 'Politics',
    rowCount: 12,
    excludeBots: true,
  });
  expect(tracked().map(([, properties]) => properties)).toMatchObject([
    { feature: 'social', room_kind: 'trade_discussion' },
    { feature: 'chat', room_kind: 'support' },
    { platform: 'polymarket', timeframe: 'all', category: 'politics', row_count_bucket: '11_plus' },
  ]);
});
