import type { ChartPoint, ChartSeries, ScrubSample } from '../chartData';

/** The index of the first point that is later than the time; the list's length when there is none. */
export function indexAfter(points: readonly ChartPoint[], time: number): number {
  'worklet';
  let low = 0;
  let high = points.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((points[middle] as ChartPoint).time > time) high = middle;
    else low = middle + 1;
  }
  return low;
}

/** A history has no value before its first point, and keeps its last one. */
export function interpolateAtTime(points: readonly ChartPoint[], time: number): number | null {
  'worklet';
  const index = indexAfter(points, time);
  const before = points[index - 1];
  const after = points[index];
  if (!before) return null;
  if (!after) return before.value;
  return before.value + ((after.value - before.value) * (time - before.time)) / (after.time - before.time);
}

export function interpolateSeriesAtTime(series: readonly ChartSeries[], time: number) {
  'worklet';
  const seriesValues: ScrubSample['seriesValues'] = [];
  for (const { id, label, data, visible } of series) {
    const value = visible === false ? null : interpolateAtTime(data, time);
    if (value !== null) seriesValues.push({ id, label: label ?? id, value });
  }
  return { primary: seriesValues[0]?.value ?? null, seriesValues };
}

export function deriveScrubValueSeries(active: boolean, time: number, series: readonly ChartSeries[]) {
  'worklet';
  return active && time >= 0 ? interpolateSeriesAtTime(series, time).primary : null;
}

/** The latest step between two points of the first visible series that has one; else 0. */
export function estimateSeriesBucketSeconds(series: readonly ChartSeries[]): number {
  'worklet';
  for (const { data, visible } of series) {
    if (visible === false) continue;
    for (let index = data.length - 1; index > 0; index -= 1) {
      const step = (data[index] as ChartPoint).time - (data[index - 1] as ChartPoint).time;
      if (step > 0) return step;
    }
  }
  return 0;
}

export function earliestSeriesTime(series: readonly ChartSeries[], liveEdge: number): number {
  'worklet';
  let earliest = Number.POSITIVE_INFINITY;
  for (const { data } of series) earliest = Math.min(earliest, data[0]?.time ?? earliest);
  return Number.isFinite(earliest) ? earliest : liveEdge;
}

/** The values that a line passes through between two times. */
export function valuesBetween(points: readonly ChartPoint[], start: number, end: number): number[] {
  'worklet';
  const values = [interpolateAtTime(points, start), interpolateAtTime(points, end)];
  const last = indexAfter(points, end);
  for (let index = indexAfter(points, start); index < last; index += 1) {
    values.push((points[index] as ChartPoint).value);
  }
  return values.filter((value): value is number => Number.isFinite(value));
}
