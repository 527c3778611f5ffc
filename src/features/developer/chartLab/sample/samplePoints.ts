import type { ChartCandle, ChartPoint, ChartSeries } from '@/ui/charts/chartData';

/** 29 June 2026, 13:30 UTC. */
export const LIVECHART_LAB_BASE_TIME = 1_782_739_800;
export const LIVECHART_LAB_POINT_SECONDS = 60;
/** The seconds of one candle. */
export const LIVECHART_LAB_BUCKET_SECONDS = 300;

const FLOOR = 82;

/** To two decimals. `toFixed` looks at the number's exact value, where `Math.round(x * 100)` would round it twice. */
export const roundSample = (value: number) => Number(value.toFixed(2));

const JUMPS: Partial<Record<number, number>> = { 42: 2.8, 95: -4.1, 132: 3.2 };

function driftAt(index: number): number {
  if (index < 64) return 0.035;
  return index < 112 ? -0.018 : 0.052;
}

/** A price that rises, falls and rises again, with three jumps. The order of its sums decides some of its cents. */
export function buildLiveChartLabPoints(length = 180, baseTime = LIVECHART_LAB_BASE_TIME): ChartPoint[] {
  let value = 104.25;
  return Array.from({ length }, (_, index) => {
    const wave = Math.sin(index / 5.5) * 0.48 + Math.cos(index / 13) * 0.32 + Math.sin(index / 21) * 0.18;
    value = Math.max(FLOOR, value + driftAt(index) + wave + (JUMPS[index] ?? 0));
    return { time: baseTime + index * LIVECHART_LAB_POINT_SECONDS, value: roundSample(value) };
  });
}

export function buildLiveChartLabCandles(
  points: readonly ChartPoint[],
  bucketSeconds = LIVECHART_LAB_BUCKET_SECONDS,
): ChartCandle[] {
  const step = Math.max(1, bucketSeconds / LIVECHART_LAB_POINT_SECONDS);
  return points.flatMap((first, index) => {
    if (index % step > 0) return [];
    const values = points.slice(index, index + step).map(({ value }) => value);
    const open = first.value;
    const close = values.at(-1) ?? open;
    return {
      time: first.time,
      open,
      high: roundSample(Math.max(...values) + 0.34),
      low: roundSample(Math.min(...values) - 0.28),
      close,
      volume: Math.round(1400 + index * 9 + Math.abs(close - open) * 420 + Math.sin(index / 6) * 220),
    };
  });
}

/** The mean of a point and those before it. */
function trailingMean(points: readonly ChartPoint[], index: number, before: number): number {
  const recent = points.slice(Math.max(0, index - before), index + 1);
  return recent.reduce((sum, { value }) => sum + value, 0) / recent.length;
}

export function buildLiveChartLabThreshold(points: readonly ChartPoint[]): ChartPoint[] {
  return points.map(({ time }, index) => ({
    time,
    value: roundSample(trailingMean(points, index, 12) - 0.75),
  }));
}

/** The price itself, a market that follows it, and its average. */
export function buildLiveChartLabSeries(points: readonly ChartPoint[]): ChartSeries[] {
  const market = points.map(({ time, value }, index) => ({
    time,
    value: roundSample(99 + (value - 104) * 0.56 + Math.sin(index / 9) * 1.15),
  }));
  const benchmark = points.map(({ time }, index) => ({
    time,
    value: roundSample(trailingMean(points, index, 16) - 2.2 + Math.cos(index / 20) * 0.4),
  }));
  const lastOf = (data: readonly ChartPoint[]) => data.at(-1)?.value ?? 0;
  return [
    {
      id: 'nuvra',
      label: 'Nuvra',
      color: '#36D399',
      data: points,
      value: lastOf(points),
      strokeWidth: 2.6,
      glow: true,
      kind: 'outcome',
    },
    {
      id: 'market',
      label: 'Market',
      color: '#60A5FA',
      data: market,
      value: lastOf(market),
      strokeWidth: 2.1,
      kind: 'outcome',
    },
    {
      id: 'benchmark',
      label: 'VWAP',
      color: '#F59E0B',
      data: benchmark,
      value: lastOf(benchmark),
      strokeWidth: 1.8,
      style: 'dashed',
      intervals: [6, 4],
      kind: 'derived',
    },
  ];
}

/** What comes in after the last point. */
export function buildLiveChartLabStream(points: readonly ChartPoint[], length = 90): ChartPoint[] {
  const start = points.at(-1) ?? { time: LIVECHART_LAB_BASE_TIME, value: 100 };
  let { value } = start;
  return Array.from({ length }, (_, index) => {
    const step = index + 1;
    value = Math.max(FLOOR, value + Math.sin(step / 4) * 0.42 + Math.cos(step / 9) * 0.24 + 0.028);
    return { time: start.time + step * LIVECHART_LAB_POINT_SECONDS, value: roundSample(value) };
  });
}
