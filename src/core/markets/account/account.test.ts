import { QueryClient } from '@tanstack/react-query';
import { createPredictionAccountReconciler } from './accountReconciler';
import { applyPredictionOrderUpdate, type PolymarketOrderUpdate, type PredictionOrder } from './openOrders';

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
