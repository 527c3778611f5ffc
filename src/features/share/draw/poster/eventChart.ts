import type { PricePoint } from '@/core/markets/priceHistory';

/** What a poster's chart is drawn from: plain numbers, because its picture is never touched or moved. */

const isProbability = (price: number): boolean => price >= 0 && price <= 1;

/** Histories come from outside: what can't be drawn is left out, and the last price of a moment counts. */
export function getEventChartPoints(points: readonly PricePoint[] = []): PricePoint[] {
  const valid = points.filter(({ t, p }) => Number.isFinite(t) && t > 0 && isProbability(p));
  const byTime = new Map(valid.map((point) => [point.t, point]));
  return [...byTime.values()].sort((one, other) => one.t - other.t);
}

/** "Jan 5", where the phone is. */
export const posterDateLabel = (seconds: number): string =>
  new Date(seconds * 1000).toLocaleDateString('en-US', { month: 'short', day: 'numeric' });

/** In points, from the top left of the plot. */
interface PlotBox {
  right: number;
  top: number;
  bottom: number;
}

export interface EventPlot {
  line: string;
  /** Below the line. */
  area: string;
  end: { x: number; y: number };
  /** The price that was paid, from that moment on. Without a moment it holds for the whole chart. */
  entry?: { x: number; y: number; isTimed: boolean };
  /** In percent, the highest first. */
  levels: [high: number, middle: number, low: number];
  dates: string[];
  /** "23 days". */
  span: string;
}

/** Nothing can be said about a course from fewer than two prices. */
export function getEventPlot(
  points: readonly PricePoint[],
  entry: { price: number; timestamp?: number } | undefined,
  { right, top, bottom }: PlotBox,
): EventPlot | undefined {
  const first = points[0];
  const last = points.at(-1);
  if (!first || !last || first === last) return undefined;
  const prices = [...points.map(({ p }) => p), ...(entry ? [entry.price] : [])].map((price) => price * 100);
  const levels = chooseLevels(Math.min(...prices), Math.max(...prices));
  const [high, , low] = levels;
  const toX = (t: number) => ((t - first.t) / (last.t - first.t)) * right;
  const toY = (p: number) => top + ((high - p * 100) / (high - low)) * (bottom - top);
  const line = `M${points.map(({ t, p }) => `${toX(t).toFixed(1)},${toY(p).toFixed(1)}`).join(' L')}`;
  const isTimed = entry?.timestamp !== undefined && entry.timestamp >= first.t && entry.timestamp <= last.t;
  return {
    line,
    area: `${line} L${right},${bottom} L0,${bottom} Z`,
    end: { x: right, y: toY(last.p) },
    entry: entry && { x: isTimed ? toX(entry.timestamp ?? 0) : 0, y: toY(entry.price), isTimed },
    levels,
    dates: chooseDates(first.t, last.t),
    span: formatSpan(last.t - first.t),
  };
}

/** Round figures with the course between them. A quiet market stays quiet: they are never closer than 5 %. */
function chooseLevels(lowest: number, highest: number): EventPlot['levels'] {
  for (const step of [5, 10, 15, 20, 25]) {
    const nearest = Math.round((lowest + highest) / 2 / step) * step;
    const middle = Math.min(100 - step, Math.max(step, nearest));
    if (middle - step <= lowest && middle + step >= highest) return [middle + step, middle, middle - step];
  }
  return [100, 50, 0];
}

/** As many as say something new. */
function chooseDates(from: number, to: number): string[] {
  for (const count of [4, 3, 2]) {
    const dates = Array.from({ length: count }, (_, index) =>
      posterDateLabel(from + ((to - from) * index) / (count - 1)),
    );
    if (new Set(dates).size === count) return dates;
  }
  return [posterDateLabel(to)];
}

const UNITS = [
  ['year', 365 * 24, 2],
  ['month', 30 * 24, 3],
  ['day', 24, 2],
  ['hour', 1, 0],
] as const;

function formatSpan(seconds: number): string {
  const hours = seconds / 3600;
  const [unit, size] = UNITS.find(([, length, least]) => hours >= length * least) ?? UNITS[3];
  const count = Math.max(1, Math.round(hours / size));
  return `${count} ${unit}${count === 1 ? '' : 's'}`;
}
