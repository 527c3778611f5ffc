import type { ChartPoint } from './chartData';

export interface SparklineData {
  /** Values in order. */
  series?: readonly number[];
  /** Timed points; used in place of `series` unless empty. */
  points?: readonly ChartPoint[];
  timeWindow?: number;
  nowOverride?: number;
}

/** What a sparkline draws, or null when there is nothing to draw. */
export function toSparkline({ series = [], points, timeWindow, nowOverride }: SparklineData) {
  const given = points?.length
    ? points
    : series.filter(Number.isFinite).map((value, time) => ({ time, value }));
  const data = given.filter(({ time, value }) => Number.isFinite(time) && Number.isFinite(value));
  const last = data.at(-1);
  if (!last) return null;
  if (data.length === 1) data.unshift({ ...last, time: last.time - 1 });
  const span = last.time - (data[0] ?? last).time;
  return {
    data,
    value: last.value,
    window: timeWindow ?? Math.max(1, span || data.length - 1),
    nowOverride: nowOverride ?? last.time,
  };
}
