import type { ChartPoint } from '@/ui/charts/chartData';

/** Points that stand closer than this add nothing that an eye could see. */
export const MIN_CHART_POINT_INTERVAL_MS = 250;

/** Both lists in time order. Of two points at one time, the incoming one stays. */
export function mergeChartPoints(
  existing: readonly ChartPoint[],
  incoming: readonly ChartPoint[],
  maxPoints: number,
): ChartPoint[] {
  'worklet';
  const merged: ChartPoint[] = [];
  const drawable = [...existing, ...incoming].filter(
    ({ time, value }) => Number.isFinite(time) && Number.isFinite(value) && value > 0,
  );
  for (const point of drawable.sort((one, other) => one.time - other.time)) {
    if (merged[merged.length - 1]?.time === point.time) merged.pop();
    merged.push(point);
  }
  if (merged.length > maxPoints) merged.splice(1, merged.length - maxPoints);
  return merged;
}

/** Adds a point to the list itself. A full list gives up its oldest points but the first, where the round opened. */
export function appendChartPoint(
  points: ChartPoint[],
  price: number,
  timestampMs: number,
  maxPoints: number,
): void {
  'worklet';
  const point = { time: timestampMs / 1000, value: price };
  const last = points[points.length - 1];
  if (last && point.time <= last.time) {
    const merged = mergeChartPoints(points, [point], maxPoints);
    points.length = 0;
    points.push(...merged);
    return;
  }
  if (last && (point.time - last.time) * 1000 < MIN_CHART_POINT_INTERVAL_MS) return;
  points.push(point);
  if (points.length > maxPoints) points.splice(1, points.length - maxPoints);
}
