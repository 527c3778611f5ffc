import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { connectLatest, latestSocket, withFakeSockets } from '@/core/realtime/fakeSocket.fixture';
import { nuvraTransport } from '@/core/realtime/NuvraTransport';
import { ActivityStreamChannel } from './ActivityStreamChannel';
import { getActivityTypeColor, getAlphaSignalDisplay } from './activityLooks';
import {
  type ActivityStreamItem,
  type EnrichedActivityPage,
  formatCompactUSD,
  formatRelativeTime,
} from './activityStream';
import { addLiveItems, mergeActivities, passesFilter } from './liveActivity';
import { useActivityStream, useMarketActivityStream } from './useActivityStream';
import { nextEnrichedOffset, useEnrichedActivityStream } from './useEnrichedActivityStream';

const item = (id: string, timestamp = 0, changes: Partial<ActivityStreamItem> = {}): ActivityStreamItem => ({
  id,
  type: 'LARGE_TRADE',
  marketId: 'm1',
  severity: 'HIGH',
  timestamp,
  ...changes,
});
const idsOf = (items: readonly ActivityStreamItem[]) => items.map(({ id }) => id).join('');

describe('the channel', () => {
  withFakeSockets();

  test('asks once for everybody, again after a cut, and lets go with the last one', () => {
    const channel = new ActivityStreamChannel();
    const heard: unknown[] = [];
    channel.on('activity', (activities) => heard.push(idsOf(activities)));
    channel.on('connected', () => heard.push('connected'));
    channel.on('disconnected', () => heard.push('disconnected'));
    channel.subscribe();
    channel.subscribe();
    const socket = connectLatest();
    socket.receive({ type: 'ACTIVITY_UPDATE', activities: [item('a'), { id: 7 }, item('b')] });
    socket.receive({ type: 'ACTIVITY_UPDATE', activities: 'none' });
    expect(socket.messages('SUBSCRIBE_ACTIVITY')).toHaveLength(1);

    socket.drop();
    jest.advanceTimersByTime(4000);
    const next = connectLatest();
    expect(next.messages('SUBSCRIBE_ACTIVITY')).toHaveLength(1);
    expect(heard).toEqual(['connected', 'ab', 'disconnected', 'connected']);

    channel.unsubscribe();
    expect(next.messages('UNSUBSCRIBE_ACTIVITY')).toHaveLength(0);
    channel.unsubscribe();
    expect(next.messages('UNSUBSCRIBE_ACTIVITY')).toHaveLength(1);
    expect(nuvraTransport.getState()).toBe('disconnected');
    channel.unsubscribe();
    channel.subscribe();
    expect(latestSocket()).not.toBe(next);
    channel.unsubscribe();
  });
});

test('live items come first, keep their first copy, and replace fetched ones', () => {
  const held = addLiveItems([item('a', 5)], [item('b', 1), item('a', 9)], 3);
  expect(held).toEqual([item('b', 1), item('a', 5)]);
  expect(idsOf(addLiveItems(held, [item('c'), item('d')], 3))).toBe('cdb');
  const fetched = [item('x', 1), item('a', 0), item('y', 7)];
  expect(mergeActivities([], fetched, 2)).toBe(fetched);
  expect(idsOf(mergeActivities(held, fetched, 4))).toBe('yabx');
});

test.each([
  [{}, {}, true],
  [{ types: ['PRICE_MOVE'] as const }, {}, false],
  [{ types: [], marketIds: ['m1'] }, {}, true],
  [{ marketIds: ['m2'] }, {}, false],
  [{ minSeverity: 'MEDIUM' as const }, { severity: 'MEDIUM' }, true],
  [{ minSeverity: 'MEDIUM' as const }, { severity: 'LOW' }, false],
  [{ minSeverity: 'LOW' as const }, { severity: undefined }, false],
])('the filter %j lets %j pass: %s', (filters, changes, passes) => {
  expect(passesFilter(item('a', 0, changes), filters)).toBe(passes);
});

test('the feeds come from the server, filtered, and follow what happens', async () => {
  let passed = 0;
  const { sandbox } = await startTestApp({ user: 'guest', sockets: true, now: () => Date.now() + passed });
  const asked = jest.spyOn(sandbox, 'fetch');
  const { result, rerender } = await renderAppHook(
    ({ marketIds }: { marketIds?: string[] }) => {
      const { activities, realtimeCount, isConnected } = useActivityStream({
        marketIds,
        limit: 50,
        enableWebSocket: true,
      });
      return { activities, realtimeCount, isConnected };
    },
    { initialProps: {} },
  );
  await waitFor(() => expect(result.current.activities).toHaveLength(50));
  await waitFor(() => expect(result.current.isConnected).toBe(true));
  // Every watched market has one big trade in two hours.
  passed += 2 * 3_600_000;
  await waitFor(() => expect(result.current.realtimeCount).toBeGreaterThan(5), { timeout: 15_000 });
  const [newest] = result.current.activities;
  rerender({ marketIds: [newest?.marketId ?? ''] });
  await waitFor(() =>
    expect(new Set(result.current.activities.map(({ marketId }) => marketId))).toEqual(
      new Set([newest?.marketId]),
    ),
  );

  const market = await renderAppHook(() => useMarketActivityStream({ marketId: newest?.marketId ?? '' }));
  await waitFor(() =>
    expect(market.result.current.data?.activities).toContainEqual(
      expect.objectContaining({ id: newest?.id }),
    ),
  );
  const whales = await renderAppHook(() => {
    const { activities, hasMore, fetchNextPage } = useEnrichedActivityStream({ limit: 5, minAlphaScore: 0 });
    return { activities, hasMore, fetchNextPage };
  });
  await waitFor(() => expect(whales.result.current.activities).toHaveLength(5));
  await act(() => whales.result.current.fetchNextPage());
  await waitFor(() => expect(new Set(whales.result.current.activities.map(({ id }) => id)).size).toBe(10));
  const paths = asked.mock.calls.map(([request]) => (request as Request).url.split('/api/v1')[1]);
  expect(paths).toEqual(
    expect.arrayContaining([
      '/activity-stream?limit=50',
      `/activity-stream?limit=50&marketIds=${encodeURIComponent(newest?.marketId ?? '')}`,
      '/enriched-activities?limit=5&minAlphaScore=0',
      '/enriched-activities?limit=5&offset=5&minAlphaScore=0',
    ]),
  );
}, 30_000);

test('the next page of whales starts where the server says, or after all that were read', () => {
  const page = (changes: Partial<EnrichedActivityPage>): EnrichedActivityPage => ({
    activities: [{}, {}],
    hasMore: true,
    nextOffset: undefined,
    ...changes,
  });
  const next = (last: EnrichedActivityPage) => nextEnrichedOffset(last, [page({}), last]);
  expect(next(page({}))).toBe(4);
  expect(next(page({ nextOffset: 9 }))).toBe(9);
  expect(next(page({ nextOffset: null }))).toBeNull();
  expect(next(page({ hasMore: false, nextOffset: 9 }))).toBeUndefined();
});

test('times, amounts and colours are written as the feeds need them', () => {
  const now = Date.now();
  const ago = (seconds: number) => formatRelativeTime(now - seconds * 1000);
  expect([-60, 3, 5, 60, 7200, 200_000].map(ago)).toEqual([
    'just now',
    'just now',
    '5s ago',
    '1m ago',
    '2h ago',
    '2d ago',
  ]);
  expect(formatRelativeTime((now - 120_000) * 1000)).toBe('2m ago');
  expect(formatRelativeTime(Math.floor(now / 1000) - 120)).toBe('2m ago');
  expect([999.5, 999_999, 1_230_000, -500].map(formatCompactUSD)).toEqual([
    '$1,000',
    '$1000.0K',
    '$1.2M',
    '−$500',
  ]);
  expect(getActivityTypeColor('LARGE_TRADE')).toEqual({ text: '#FBBF24', bg: 'rgba(251, 191, 36, 0.15)' });
  expect(getActivityTypeColor('constructor').text).toBe('#6B7280');
  expect(getAlphaSignalDisplay('NEW_ONE')).toEqual({ icon: 'star', label: 'NEW_ONE', color: '#6B7280' });
});
