import type { PnlPoint } from './headerRecords';

export interface PnlPaths {
  line: string;
  /** The region under the line, down to the lower edge. */
  area: string;
  /** Where the line ends. */
  end: { x: number; y: number };
}

/** The profit curve as vector paths; undefined when there is nothing to draw. `inset` is the room for the dot at its end. */
export function buildPnlPaths(
  points: readonly PnlPoint[],
  width: number,
  height: number,
  inset = 4,
): PnlPaths | undefined {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last || points.length < 2 || width <= 0) return undefined;
  const timeSpan = Math.max(last.time - first.time, 1);
  const values = points.map(({ value }) => value);
  const smallest = Math.min(...values);
  // A still profit is a flat line at the bottom.
  const valueSpan = Math.max(Math.max(...values) - smallest, 0.0001);
  const innerHeight = height - 2 * inset;
  const place = ({ time, value }: PnlPoint) => ({
    x: ((time - first.time) / timeSpan) * (width - inset),
    y: inset + innerHeight - ((value - smallest) / valueSpan) * innerHeight,
  });
  const line = points
    .map(place)
    .map(({ x, y }, index) => `${index === 0 ? 'M' : 'L'}${x.toFixed(1)},${y.toFixed(1)}`)
    .join(' ');
  const end = place(last);
  return { line, area: `${line} L${end.x.toFixed(1)},${height} L0,${height} Z`, end };
}
