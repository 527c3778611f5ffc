import type { ChartCurve, ChartPoint } from '../chartData';
import { hasRoom, type Plot, timeToX, valueToY } from './plot';
import { indexAfter } from './sampling';

/** Paths are SVG text: it compares by value, and leaves nothing behind in a browser's engine that must be freed. */
export const EMPTY_PATH = 'M0 0';

export interface Spot {
  x: number;
  y: number;
}

/** A place in a path. */
export function at(x: number, y: number): string {
  'worklet';
  return `${Math.round(x * 20) / 20} ${Math.round(y * 20) / 20}`;
}

export function circlePath(x: number, y: number, radius: number): string {
  'worklet';
  const half = `a${at(radius, radius)} 0 1 0 `;
  return `M${at(x - radius, y)}${half}${at(2 * radius, 0)}${half}${at(-2 * radius, 0)}`;
}

export function rectPath(x: number, y: number, width: number, height: number, radius: number): string {
  'worklet';
  const corner = Math.min(radius, width / 2, height / 2);
  const right = x + width;
  const bottom = y + height;
  return (
    `M${at(x + corner, y)}L${at(right - corner, y)}Q${at(right, y)} ${at(right, y + corner)}` +
    `L${at(right, bottom - corner)}Q${at(right, bottom)} ${at(right - corner, bottom)}` +
    `L${at(x + corner, bottom)}Q${at(x, bottom)} ${at(x, bottom - corner)}` +
    `L${at(x, y + corner)}Q${at(x, y)} ${at(x + corner, y)}Z`
  );
}

/** Of the points in a column this wide, only the lowest and the highest are drawn. */
const COLUMN = 2;

/** A history on the canvas, from just outside the left edge to `edgeValue` at the right one. */
export function lineSpots(points: readonly ChartPoint[], edgeValue: number, plot: Plot): Spot[] {
  'worklet';
  if (!hasRoom(plot)) return [];
  // Columns are cut by time, not by x, so that the line does not shimmer while it moves.
  const columnSeconds = ((plot.end - plot.start) / (plot.right - plot.left)) * COLUMN;
  const kept: ChartPoint[] = [];
  let column = Number.NaN;
  for (let index = Math.max(0, indexAfter(points, plot.start) - 1); index < points.length; index += 1) {
    const point = points[index] as ChartPoint;
    if (point.time >= plot.end) break;
    if (!Number.isFinite(point.value) || !Number.isFinite(point.time)) continue;
    const own = Math.floor(point.time / columnSeconds);
    const first = kept[kept.length - 2];
    const second = kept[kept.length - 1];
    if (own !== column || !first || !second || Math.floor(first.time / columnSeconds) !== own) {
      kept.push(point);
    } else if ((point.value - second.value) * (second.value - first.value) >= 0) {
      kept[kept.length - 1] = point;
    } else if ((point.value - first.value) * (second.value - first.value) < 0) {
      kept.splice(-2, 2, second, point);
    }
    column = own;
  }
  if (kept.length === 0) return [];
  kept.push({ time: plot.end, value: edgeValue });
  return kept.map(({ time, value }) => ({ x: timeToX(plot, time), y: valueToY(plot, value) }));
}

function slope(from: Spot | undefined, to: Spot | undefined): number | undefined {
  'worklet';
  if (!from || !to) return undefined;
  return to.x > from.x ? (to.y - from.y) / (to.x - from.x) : 0;
}

/** Flat at a peak and never steeper than twice a neighbouring stretch, so the curve shows no value that never was. */
function tangentAt(spots: readonly Spot[], index: number): number {
  'worklet';
  const before = slope(spots[index - 1], spots[index]);
  const after = slope(spots[index], spots[index + 1]);
  if (before === undefined || after === undefined) return before ?? after ?? 0;
  return before * after <= 0 ? 0 : (2 * before * after) / (before + after);
}

export function linePath(spots: readonly Spot[], curve: ChartCurve): string {
  'worklet';
  let path = '';
  let tangent = 0;
  for (let index = 0; index < spots.length; index += 1) {
    const from = spots[index - 1];
    const to = spots[index] as Spot;
    const next = curve === 'monotone' ? tangentAt(spots, index) : 0;
    if (!from) path = `M${at(to.x, to.y)}`;
    else if (curve === 'linear' || to.x - from.x < COLUMN) path += `L${at(to.x, to.y)}`;
    else {
      const third = (to.x - from.x) / 3;
      path += `C${at(from.x + third, from.y + tangent * third)} ${at(to.x - third, to.y - next * third)} ${at(to.x, to.y)}`;
    }
    tangent = next;
  }
  return path || EMPTY_PATH;
}

/** The area between a line's path and the canvas y `bottom`. */
export function areaPath(line: string, right: number, bottom: number): string {
  'worklet';
  if (line === EMPTY_PATH) return line;
  return `${line}L${at(right, bottom)}L${at(Number.parseFloat(line.slice(1)), bottom)}Z`;
}
