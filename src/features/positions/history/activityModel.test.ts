import {
  formatActivityDayTitle,
  formatMonthLabel,
  getActivityMonths,
  getMonthRealizedPnl,
  getMonthStart,
  groupActivityByDay,
} from '@/features/portfolio/activity/activityDays';
import {
  getActivityPnl,
  getActivitySubline,
  getSignedCashAmount,
  matchesActivityFilter,
} from './activityModel';
import type { HistoryEntry } from './historyEntry';

const entry = (fields: Partial<HistoryEntry>) =>
  ({ kind: 'trade', action: '', facts: [], ...fields }) as HistoryEntry;

test.each<[Partial<HistoryEntry>, number | undefined]>([
  [{ action: 'Bought', amount: 25 }, -25],
  [{ action: 'Bought', amount: -25 }, -25],
  [{ action: 'Sold', amount: -25 }, 25],
  [{ action: 'Sold' }, undefined],
  [{ action: 'Traded', amount: 25 }, undefined],
  [{ kind: 'cash', amount: Number.NaN }, undefined],
  [{ kind: 'order', amount: 5 }, 0],
  [{ kind: 'result', action: 'Lost' }, 0],
  [{ kind: 'result', action: 'Closed', amount: 5 }, undefined],
  [{ kind: 'other', amount: 5 }, undefined],
])('%j moves %p dollars', (fields, amount) => {
  expect(getSignedCashAmount(entry(fields))).toBe(amount);
});

test('a sale tells what its position brought, and a result what it brought itself', () => {
  const pnls = [{ positionPnl: -3.2, pnl: 5 }, { kind: 'result', pnl: 5 } as const, { pnl: 5 }];
  expect(pnls.map((fields) => getActivityPnl(entry(fields)))).toEqual([-3.2, 5, undefined]);
});

test('an entry shows under its own filter and under all', () => {
  const kinds = ['trade', 'order', 'cash', 'result', 'other'] as const;
  const shown = (filter: Parameters<typeof matchesActivityFilter>[1]) =>
    kinds.filter((kind) => matchesActivityFilter(entry({ kind }), filter));
  expect([shown('all'), shown('trades'), shown('payouts'), shown('other')]).toEqual([
    kinds,
    ['trade', 'order'],
    ['cash', 'result'],
    ['other'],
  ]);
});

describe('the line under an entry', () => {
  const bought = (...facts: [label: string, value: string, number?: number][]) =>
    entry({
      action: 'Bought',
      outcome: 'Yes',
      facts: facts.map(([label, value, number]) => ({ label, value, number })),
    });

  test.each([
    [bought(['Shares', '1,234.5678'], ['Fill price', '43.5¢']), 'Bought Yes · 1,234.57 sh at 44¢'],
    // As a German phone writes them.
    [
      bought(['Shares', '1.234,5678', 1234.5678], ['Fill price', '43,5¢', 43.5]),
      'Bought Yes · 1,234.57 sh at 44¢',
    ],
    [bought(['Shares', '364.21'], ['Fill price', '0.8¢']), 'Bought Yes · 364.21 sh at 0.8¢'],
    [bought(['Shares', '462'], ['Fill price', '2.6¢']), 'Bought Yes · 462 sh at 2.6¢'],
    [bought(['Shares', 'lots'], ['Fill price', '—']), 'Bought Yes · lots sh'],
    [bought(['Shares', '—'], ['Fill price', '43¢']), 'Bought Yes'],
    [{ ...bought(['Shares', '20']), kind: 'cash', action: 'Payout received' }, 'Collected · Yes won · 20 sh'],
    // The market ended undecided.
    [
      { ...bought(['Shares', '20', 20]), kind: 'cash', action: 'Payout received', amount: 10 },
      'Collected · Yes · 20 sh',
    ],
    [entry({ kind: 'cash', action: 'Merged', outcome: 'Yes' }), 'Merged'],
    [
      entry({ kind: 'order', action: 'Order cancelled', detail: 'A · B', amountLabel: 'No fill' }),
      'Order cancelled · A · no fill',
    ],
    [
      entry({ kind: 'order', action: 'Order placed', outcome: 'No', detail: 'A · B' }),
      'Order placed · No · A · B',
    ],
    [entry({ kind: 'result', action: 'Lost' }), 'Call lost'],
    [entry({ kind: 'result', action: 'Closed', outcome: 'No' }), 'Closed · No'],
    [entry({ kind: 'other', action: 'Split', outcome: 'No' }), 'Split No'],
  ] as [HistoryEntry, string][])('%#: %j', (told, line) => {
    expect(getActivitySubline(told)).toBe(line);
  });

  test('can leave out the shares', () => {
    const trade = bought(['Shares', '20', 20], ['Fill price', '43¢', 43]);
    expect(getActivitySubline(trade, true)).toBe('Bought Yes');
    const payout = { ...trade, kind: 'cash', action: 'Payout received' } as const;
    expect(getActivitySubline(payout, true)).toBe('Collected · Yes won');
  });
});

test('days are named from today back', () => {
  const now = new Date(2026, 2, 10, 14).getTime();
  const on = (day: number, hour = 0) => new Date(2026, 2, day, hour).getTime();
  expect([on(10), on(9, 23), on(8), on(11), 0].map((time) => formatActivityDayTitle(time, now))).toEqual([
    'Today · Mar 10',
    'Yesterday · Mar 9',
    'Mar 8',
    'Mar 11',
    'Date unavailable',
  ]);
  const groups = groupActivityByDay(
    [on(10, 5), on(10), on(9), 0, 0].map((timestamp) => entry({ timestamp })),
    now,
  );
  expect(groups.map(({ key, entries }) => [key, entries.length])).toEqual([
    [String(on(10)), 2],
    [String(on(9)), 1],
    ['none', 2],
  ]);
});

test('a month sums the results that lie in it, hidden ones included', () => {
  const january = new Date(2026, 0).getTime();
  const february = new Date(2026, 1).getTime();
  const closed = (timestamp: number, pnl: number, fields = {}) =>
    entry({ kind: 'result', timestamp, pnl, ...fields });
  const entries = [
    closed(february, 100),
    closed(february - 1, 5, { hiddenInTimeline: true }),
    closed(january, -2),
    closed(january, Number.NaN),
    closed(january - 1, 100),
    closed(0, 100),
    entry({ timestamp: january, positionPnl: 100, pnl: 100 }),
  ];
  expect(getMonthRealizedPnl(entries, january)).toEqual({ pnl: 3, count: 2 });
  expect(getActivityMonths(entries)).toEqual([february, january, getMonthStart(january - 1)]);
  expect([january, january - 1].map(formatMonthLabel)).toEqual(['January', 'December']);
});
