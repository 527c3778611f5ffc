import type { ChartPoint } from '../chartData';

/**
 * What has become of a history: a stretch of it that stays, and what comes after that. The phone's UI thread gets a copy
 * of all that it is handed, so only this is handed over when a price changes.
 */
export interface PointsChange {
  from: number;
  to: number;
  added: readonly ChartPoint[];
}

export function findPointsChange(before: readonly ChartPoint[], after: readonly ChartPoint[]): PointsChange {
  const start = after[0]?.time ?? 0;
  const from = Math.max(
    0,
    before.findIndex(({ time }) => time >= start),
  );
  const isKept = ({ time, value }: ChartPoint, index: number) => {
    const old = before[from + index];
    return old?.time === time && old.value === value;
  };
  const firstNew = after.findIndex((point, index) => !isKept(point, index));
  const kept = firstNew < 0 ? after.length : firstNew;
  return { from, to: from + kept, added: after.slice(kept) };
}

export function changePoints(
  points: readonly ChartPoint[],
  { from, to, added }: PointsChange,
): readonly ChartPoint[] {
  'worklet';
  return from === 0 && to === points.length && added.length === 0
    ? points
    : [...points.slice(from, to), ...added];
}
