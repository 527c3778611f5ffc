import { formatMetricValue } from './formatMetric';

const SEEN_AT = '2026-01-05T12:00:00.000Z';
const before = (minutes: number) => new Date(Date.parse(SEEN_AT) - minutes * 60_000).toISOString();
const profit = (value: number | string | null) => ({ key: 'publicNetPnl', unit: 'usd', value });

test.each([
  [profit(1_250_000), '+$1.3M'],
  [profit(-2500), '\u2212$2.5K'],
  [profit(1150), '+$1.2K'],
  [profit(0), '$0'],
  [profit(0.4), '+$0'],
  [profit(999.6), '+$1,000'],
  [profit('soon'), 'soon'],
  [profit(null), 'Unavailable'],
  [{ ...profit(1500), key: 'publicVolume' }, '$1.5K'],
  [{ ...profit(999_999.9), key: 'publicVolume' }, '$1000.0K'],
  [{ key: 'hitRate', unit: 'percent', value: 62.34 }, '62.3%'],
  [{ key: 'hitRate', unit: 'percent', value: -5 }, '-5.0%'],
  [{ key: 'resolvedCalls', unit: 'count', value: 12 }, '12'],
  ...([
    [0.5, '1m ago'],
    [-30, '1m ago'],
    [59.9, '59m ago'],
    [60, '1h ago'],
    [24 * 60 - 1, '23h ago'],
    [49 * 60, '2d ago'],
  ].map(([minutes, text]) => [
    { key: 'lastActive', unit: 'datetime', value: before(Number(minutes)) },
    text,
  ]) as [ReturnType<typeof profit>, string][]),
  [{ key: 'lastActive', unit: 'datetime', value: 'yesterday' }, 'Unavailable'],
])('%j reads %s', (metric, text) => {
  expect(formatMetricValue(metric, SEEN_AT)).toBe(text);
});
