import { act, renderHook } from '@testing-library/react';
import { historyCache } from '@/core/sdk/caches/readCaches';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { useHistorySnapshot } from './useHistorySnapshot';

const aRow = (id: string, title: string): { entry: HistoryEntry } => ({
  entry: {
    id,
    title,
    kind: 'trade',
    action: 'Bought',
    timestamp: 1,
    facts: [],
    source: {
      timestamp: 1,
      _platform: 'polymarket',
      _polymarketType: 'markets',
      _historyType: 'trade',
      data: {},
    },
  },
});
const rows = (count: number, title = 'Rain') =>
  Array.from({ length: count }, (_, index) => aRow(`${index}`, title));

type Props = [items: ReturnType<typeof rows>, scope: string, isLive: boolean];
const show = (...initialProps: Props) =>
  renderHook((props: Props) => useHistorySnapshot(...props), { initialProps });

/** The cache writes a moment later. */
const stored = () => act(async () => {});

afterEach(() => historyCache.clear());

test('a list shows whole while it is live, and its newest 200 rows after a restart', async () => {
  const first = show([], 'ada:all', false);
  expect(first.result.current).toBeUndefined();
  first.rerender([rows(250), 'ada:all', true]);
  expect(first.result.current).toHaveLength(250);
  // A list that loads again does not empty the screen.
  first.rerender([[], 'ada:all', false]);
  expect(first.result.current).toHaveLength(250);
  first.unmount();
  await stored();
  expect(show([], 'ada:all', false).result.current).toHaveLength(200);
});

test('every account has its own list', async () => {
  const { result, rerender } = show(rows(2), 'ada:all', true);
  rerender([[], 'ada:mpc', false]);
  expect(result.current).toBeUndefined();
  rerender([rows(1), 'ada:mpc', true]);
  expect(result.current).toHaveLength(1);
  await stored();
  rerender([[], 'ada:all', false]);
  expect(result.current).toHaveLength(2);
});

test('a changed row is kept', async () => {
  const { rerender } = show(rows(1), 'ada:all', true);
  rerender([rows(1, 'Snow'), 'ada:all', true]);
  await stored();
  expect(show([], 'ada:all', false).result.current).toMatchObject([{ entry: { title: 'Snow' } }]);
});
