import type { PricePoint } from '@/core/markets/priceHistory';
import { getEventChartPoints } from '../poster/eventChart';

const WEEK_SECONDS = 604_800;

/** How far a chance has moved in a week, in whole percentage points. Unknown for a younger market. */
export function getWeeklyMove(points?: readonly PricePoint[]): number | undefined {
  const course = getEventChartPoints(points);
  const last = course.at(-1);
  const base = last && course.findLast(({ t }) => t <= last.t - WEEK_SECONDS);
  if (!base) return undefined;
  // From 0.415 to 0.42 is exactly half a point, though a computer finds a little less.
  const move = Math.round(Number(((last.p - base.p) * 100).toFixed(8)));
  // A fall of less than half a point is none.
  return move === 0 ? 0 : move;
}

/** "▲ 3 pts · 7d". */
export function formatWeeklyMove(move: number): string {
  const size = Math.abs(move);
  return `${move >= 0 ? '▲' : '▼'} ${size} pt${size === 1 ? '' : 's'} · 7d`;
}
