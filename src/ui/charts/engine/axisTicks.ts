import type { ChartFormatter } from '../chartProps';
import { formatDayWorklet, formatMinute, formatTime } from '../formatters';
import { hasRoom, type Plot, timeToX, valueToY } from './plot';

export interface AxisEntry {
  /** The canvas y of a value, the canvas x of a time. */
  position: number;
  text: string;
}

/** An axis has so many labels at most. */
export const AXIS_SLOTS = 7;
const LEAST_ROW_GAP = 34;

/** Round values (1, 2 or 5 times a power of ten) that have room for their labels. */
export function valueTicks(plot: Plot, format: ChartFormatter): AxisEntry[] {
  'worklet';
  if (!hasRoom(plot) || !(plot.max > plot.min)) return [];
  const rows = Math.min(AXIS_SLOTS - 1, Math.max(1, (plot.bottom - plot.top) / LEAST_ROW_GAP));
  const least = (plot.max - plot.min) / rows;
  const power = 10 ** Math.floor(Math.log10(least));
  const step = power * ([1, 2, 5].find((factor) => factor * power >= least) ?? 10);
  const entries: AxisEntry[] = [];
  const first = Math.ceil(plot.min / step - 1e-9);
  for (let row = 0; row < AXIS_SLOTS && first + row <= plot.max / step + 1e-9; row += 1) {
    const value = (first + row) * step;
    const text = format(value);
    // A formatter that is coarser than the step would repeat itself.
    if (text !== entries[entries.length - 1]?.text) entries.push({ position: valueToY(plot, value), text });
  }
  return entries;
}

const MINUTE = 60;
const HOUR = 3600;
const DAY = 86_400;
const MONTH = 30 * DAY;
const TIME_STEPS = [
  ...[1, 2, 5, 10, 15, 30].flatMap((count) => [count, count * MINUTE]),
  ...[1, 2, 3, 6, 12].map((count) => count * HOUR),
  ...[1, 2, 3, 7, 14].map((count) => count * DAY),
  ...[1, 2, 3, 6, 12, 24, 60].map((count) => count * MONTH),
].sort((one, other) => one - other);

/** The texts of an axis that counts back from now. `ago` has "#" where the span goes. */
interface RelativeTexts {
  now: string;
  ago: string;
}

function formatAgo(seconds: number, step: number, texts: RelativeTexts): string {
  'worklet';
  if (seconds === 0) return texts.now;
  let span = `${seconds}s`;
  if (step >= MONTH) span = `${seconds / MONTH}mo`;
  else if (step >= DAY) span = `${seconds / DAY}d`;
  else if (step >= HOUR) span = `${seconds / HOUR}h`;
  else if (step >= MINUTE) span = `${seconds / MINUTE}m`;
  return texts.ago.replace('#', span);
}

function formatByStep(time: number, step: number): string {
  'worklet';
  if (step >= DAY) return formatDayWorklet(time);
  return step >= MINUTE ? formatMinute(time) : formatTime(time);
}

interface TimeAxis {
  /** The room that a label needs along the axis. */
  spacing: number;
  format?: ChartFormatter;
  relative?: RelativeTexts;
}

/** Round times of the device's time zone, or round spans back from the live edge. Latest first. */
export function timeTicks(
  plot: Plot,
  liveEdge: number,
  { spacing, format, relative }: TimeAxis,
): AxisEntry[] {
  'worklet';
  if (!hasRoom(plot)) return [];
  const columns = Math.min(AXIS_SLOTS - 1, Math.max(1, (plot.right - plot.left) / spacing));
  const least = (plot.end - plot.start) / columns;
  const step = TIME_STEPS.find((seconds) => seconds >= least) ?? Math.ceil(least / MONTH) * MONTH;
  const origin = relative ? liveEdge : new Date(plot.end * 1000).getTimezoneOffset() * MINUTE;
  const entries: AxisEntry[] = [];
  // While the edge glides to the latest time, "Now" stays with it.
  const latest = Math.floor((plot.end - origin) / step + (relative ? 0.1 : 0));
  for (let count = latest; count > latest - AXIS_SLOTS; count -= 1) {
    const time = origin + count * step;
    if (time < plot.start) break;
    const text = relative
      ? formatAgo(-count * step, step, relative)
      : (format?.(time) ?? formatByStep(time, step));
    entries.push({ position: Math.min(plot.right, timeToX(plot, time)), text });
  }
  return entries;
}
