import type { PolymarketClosedPosition } from '@/features/positions/history/historyRecords';
import { getCalibrationInsight } from './calibration';
import { type ClosedCall, toClosedCalls } from './closedCalls';
import { computePerformance } from './performanceSummary';
import { getRecordShareInput } from './recordShare';

const DAY = 86_400_000;
const NOW = Date.UTC(2026, 2, 10);

/** Newest first. */
const calls = (pnls: readonly number[], fields: Partial<ClosedCall> = {}): ClosedCall[] =>
  pnls.map((pnl, index) => ({
    id: `${index}`,
    title: `Call ${index}`,
    pnl,
    closedAt: NOW - index * DAY,
    ...fields,
  }));

test('a closed position is a call as far as its figures are known', () => {
  const position: PolymarketClosedPosition = {
    conditionId: '0xc',
    asset: 't',
    avgPrice: 0.4,
    totalBought: 10,
    realizedPnl: 2,
    timestamp: 1_700_000_000,
    slug: 'market',
  };
  const read = toClosedCalls([
    position,
    { ...position, realizedPnl: undefined },
    { ...position, avgPrice: 0, timestamp: 1_700_000_000_123 },
    { ...position, avgPrice: 1.2, eventSlug: 'event' },
    { realizedPnl: 0 },
  ]);
  expect(read).toMatchObject([
    {
      id: '0xc:t',
      title: 'Prediction market',
      pnl: 2,
      cost: 4,
      entryPrice: 0.4,
      closedAt: 1_700_000_000_000,
    },
    { closedAt: 1_700_000_000_123 },
    { slug: 'event' },
    { id: 'closed:4', pnl: 0 },
  ]);
  expect(read.map(({ cost, entryPrice }) => [cost, entryPrice])).toEqual([
    [4, 0.4],
    [undefined, undefined],
    [undefined, undefined],
    [undefined, undefined],
  ]);
});

test.each([
  [
    [5, 0, -2],
    { calls: 3, wins: 1, losses: 1, winRate: 0.5, realizedPnl: 3, streak: { result: 'win', count: 1 } },
  ],
  [[1, 0, 2, -1], { streak: { result: 'win', count: 2 } }],
  [[-1, -1, 3], { streak: { result: 'loss', count: 2 } }],
  [
    [0, 0],
    { calls: 2, wins: 0, losses: 0, winRate: undefined, streak: undefined, buckets: [], insight: undefined },
  ],
])('calls of %j', (pnls, expected) => {
  expect(computePerformance(calls(pnls).reverse())).toMatchObject(expected);
});

test('the average return counts every call alike', () => {
  const [won, lost] = calls([10, -5]);
  if (!won || !lost) throw new Error('Two calls were given');
  const returns = computePerformance([{ ...won, cost: 10 }, { ...lost, cost: 20 }, ...calls([50])]);
  expect(returns.avgReturnPct).toBe(37.5);
});

test('prices are compared with results once there are ten priced calls', () => {
  const priced = [0.1999, 0.2, 0.3, 0.3, 0.3, 0.5, 0.5, 0.79, 0.8, 1].flatMap((entryPrice, index) =>
    calls([index % 2 ? 1 : -1], { entryPrice }),
  );
  const unpriced = calls([1, 1, 0]);
  expect(computePerformance([...priced.slice(1), ...unpriced]).buckets).toEqual([]);
  const { buckets } = computePerformance([...priced, ...unpriced]);
  expect(buckets.map(({ key, calls: count }) => [key, count])).toEqual([
    ['lt20', 1],
    ['20-40', 4],
    ['40-60', 2],
    ['60-80', 1],
    ['80+', 2],
  ]);
});

test.each<[[label: string, calls: number, winRate: number, implied: number][], string | undefined]>([
  [
    [
      ['20–40¢', 5, 0.6, 0.3],
      ['60–80¢', 2, 0, 0.7],
    ],
    'Calls bought at 20–40¢ made money 60% of the time — the odds implied 30%.',
  ],
  [
    [
      ['A', 3, 0.5, 0.25],
      ['B', 3, 0.75, 0.5],
      ['C', 9, 0, 0.9],
    ],
    'Calls bought at A made money 50% of the time — the odds implied 25%.',
  ],
  [
    [
      ['A', 3, 0.25, 0.5],
      ['B', 3, 0.5, 0.75],
    ],
    'Calls bought at A made money 25% of the time — below the 50% the odds implied.',
  ],
  [[['A', 3, 0.5, 0.51]], 'Your results track the odds you paid.'],
  [[['A', 2, 1, 0.1]], undefined],
])('an insight from %j', (rows, insight) => {
  const buckets = rows.map(([label, count, winRate, implied]) => ({
    key: label,
    label,
    calls: count,
    wins: 0,
    winRate,
    implied,
  }));
  expect(getCalibrationInsight(buckets)).toBe(insight);
});

describe('a shared record', () => {
  test('tells of the last days, the oldest call first', () => {
    const recent = calls([1, 3, 0, -1], { cost: 10, icon: 'art' });
    const old = calls([50], { closedAt: NOW - 31 * DAY, cost: 1 });
    expect(getRecordShareInput([...recent, ...old], '30d', NOW)).toEqual({
      range: '30d',
      realizedPnl: 3,
      calls: 4,
      wins: 2,
      currentStreak: 2,
      tape: [false, false, true, true],
      topCalls: [
        expect.objectContaining({ title: 'Call 1', imageUrl: 'art', returnPct: 30 }),
        expect.objectContaining({ title: 'Call 0', returnPct: 10 }),
      ],
      capturedAt: '2026-03-10T00:00:00.000Z',
    });
  });

  test('tells of all calls when none closed lately, and of none', () => {
    const old = calls([-5, 1, 2], { closedAt: NOW - 8 * DAY });
    expect(getRecordShareInput(old, '7d', NOW)).toMatchObject({ range: 'all', calls: 3, topCalls: [] });
    expect(getRecordShareInput(calls([-5, 1]), '7d', NOW).currentStreak).toBe(0);
    expect(getRecordShareInput([], '7d', NOW)).toMatchObject({ range: 'all', calls: 0, tape: [] });
  });
});
