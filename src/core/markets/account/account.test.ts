import { QueryClient } from '@tanstack/react-query';
import { createPredictionAccountReconciler } from './accountReconciler';
import { prependInfiniteHistoryItem } from './historyPages';
import { applyPredictionOrderUpdate, type PolymarketOrderUpdate, type PredictionOrder } from './openOrders';
import { formatShareTimestamp, parseTimestamp, timestampToIso, timestampToSeconds } from './timestamps';

const cache = new QueryClient();
const key = ['polymarket-orders', '0xabc'] as const;

beforeEach(() => {
  jest.useFakeTimers();
  cache.clear();
});
afterEach(() => jest.useRealTimers());

test('an account is read again at most every 750 ms, and once more after its last change', async () => {
  cache.setQueryData(['portfolio', '0xabc'], 0);
  cache.setQueryData(['prediction-positions', 'all', '0xaBc'], 0);
  const invalidations: string[] = [];
  const stop = cache.getQueryCache().subscribe((event) => {
    if (event.type === 'updated' && event.action.type === 'invalidate') {
      invalidations.push(`${event.query.queryKey[0]} ${Date.now() - start}`);
      cache.setQueryData(event.query.queryKey, 0);
    }
  });
  const start = Date.now();
  const accounts = createPredictionAccountReconciler(cache);
  accounts.refresh('0xABC');
  jest.advanceTimersByTime(500);
  accounts.refresh('0xabc');
  jest.advanceTimersByTime(500);
  accounts.refresh('0xabc');
  jest.advanceTimersByTime(5000);
  accounts.refresh('0xabc');
  accounts.dispose();
  jest.advanceTimersByTime(5000);
  stop();
  const times = [0, 1000, 4000, 6000];
  expect(invalidations).toEqual(times.map((time) => `prediction-positions ${time}`));
});

test('a change just after a refresh that wanted no second look gets one of its own', () => {
  cache.setQueryData(['prediction-positions', '0xabc'], 0);
  const isOutdated = () => cache.getQueryState(['prediction-positions', '0xabc'])?.isInvalidated;
  const accounts = createPredictionAccountReconciler(cache);
  accounts.refresh('0xabc', { followUps: false });
  cache.setQueryData(['prediction-positions', '0xabc'], 1);
  jest.advanceTimersByTime(100);
  accounts.refresh('0xabc');
  jest.advanceTimersByTime(2999);
  expect(isOutdated()).toBe(false);
  jest.advanceTimersByTime(1);
  expect(isOutdated()).toBe(true);
});

test('a clock that is put back does not keep an account from being read again', () => {
  cache.setQueryData(['prediction-positions', '0xabc'], 0);
  const accounts = createPredictionAccountReconciler(cache);
  accounts.refresh('0xabc', { followUps: false });
  cache.setQueryData(['prediction-positions', '0xabc'], 1);
  jest.setSystemTime(Date.now() - 600_000);
  accounts.refresh('0xabc', { followUps: false });
  expect(cache.getQueryState(['prediction-positions', '0xabc'])?.isInvalidated).toBe(true);
});

const update = (fields: Partial<PolymarketOrderUpdate>): PolymarketOrderUpdate => ({
  event_type: 'order',
  id: 'o1',
  asset_id: 't',
  market: '0xc1',
  side: 'BUY',
  price: '0.63',
  original_size: '10',
  size_matched: '0',
  outcome: 'Yes',
  owner: '',
  order_owner: '',
  timestamp: '1700000000',
  type: 'PLACEMENT',
  associate_trades: null,
  ...fields,
});

test('a placed, filled or cancelled order shows at once', () => {
  const apply = (fields: Partial<PolymarketOrderUpdate>) => {
    applyPredictionOrderUpdate(cache, '0xABC', update(fields));
    return cache.getQueryData<PredictionOrder[]>(key);
  };
  expect(apply({})).toBeUndefined();
  cache.setQueryData(key, []);
  expect(apply({})).toMatchObject([
    {
      id: 'o1',
      marketId: 'polymarket:0xc1',
      side: 'buy',
      price: 0.63,
      size: 10,
      createdAt: '2023-11-14T22:13:20.000Z',
    },
  ]);
  expect(apply({})).toHaveLength(1);
  expect(apply({ type: 'UPDATE', size_matched: '4' })).toMatchObject([{ filledSize: 4, status: 'open' }]);
  expect(apply({ type: 'UPDATE', size_matched: '3' })).toMatchObject([{ filledSize: 4, status: 'open' }]);
  expect(apply({ type: 'UPDATE', size_matched: '10' })).toMatchObject([{ filledSize: 10, status: 'filled' }]);
  expect(apply({ type: 'CANCELLATION' })).toEqual([]);
});

test('a list that was asked for before a cancellation, or just after it, does not bring the order back', async () => {
  const resting = { id: 'o1' } as PredictionOrder;
  const answer = Promise.withResolvers<PredictionOrder[]>();
  const ask = (queryFn: () => Promise<PredictionOrder[]>) => cache.fetchQuery({ queryKey: key, queryFn });
  const first = ask(() => answer.promise);
  jest.advanceTimersByTime(100);
  applyPredictionOrderUpdate(cache, '0xABC', update({ type: 'CANCELLATION' }));
  answer.resolve([resting]);
  await first;
  expect(cache.getQueryData(key)).toEqual([]);
  // The venue's own reads lag behind its channel.
  jest.advanceTimersByTime(1000);
  await ask(async () => [resting]);
  expect(cache.getQueryData(key)).toEqual([]);
  jest.advanceTimersByTime(3000);
  await ask(async () => [resting]);
  expect(cache.getQueryData(key)).toEqual([resting]);
});

test('times come in seconds or milliseconds, and 0 is none', () => {
  jest.setSystemTime(Date.UTC(2026, 4, 5));
  const times = [10_000_000_000, 10_000_000_001, 0, undefined];
  expect(times.map(timestampToSeconds)).toEqual([10_000_000_000, 10_000_000.001, undefined, undefined]);
  const now = '2026-05-05T00:00:00.000Z';
  expect([1, 1_700_000_000_000, 0, Number.MAX_VALUE].map(timestampToIso)).toEqual([
    '1970-01-01T00:00:01.000Z',
    '2023-11-14T22:13:20.000Z',
    now,
    now,
  ]);
  expect([1_767_614_400, 0].map(formatShareTimestamp)).toEqual(['Jan 5', undefined]);
  expect(['1700000000', now, 'abc', '', 0, 5].map(parseTimestamp)).toEqual([
    1_700_000_000,
    Date.now(),
    null,
    null,
    null,
    5,
  ]);
});

test('what has just happened comes before the first page of a history', () => {
  expect(prependInfiniteHistoryItem(undefined, 'new')).toEqual({ pages: [['new']], pageParams: [0] });
  const history = { pages: [['a'], ['b']], pageParams: [0, 50] };
  expect(prependInfiniteHistoryItem(history, 'new')).toEqual({ ...history, pages: [['new', 'a'], ['b']] });
});
