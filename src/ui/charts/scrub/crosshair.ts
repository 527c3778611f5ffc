import type { ChartSeries, ScrubSample } from '../chartData';
import { clampWorklet, OFF_CANVAS, type Plot, valueToY, xToTime } from '../engine/plot';
import { interpolateSeriesAtTime } from '../engine/sampling';

/** The time under the crosshair; negative while nobody scrubs. */
export function computeScrubTime(active: boolean, x: number, plot: Plot): number {
  'worklet';
  return active ? xToTime(plot, x) : -1;
}

export function computeScrubDotY(value: number | null, plot: Plot): number {
  'worklet';
  return value === null ? OFF_CANVAS : valueToY(plot, value);
}

/** 1 while scrubbing, falling to 0 over the last `distance` before the live edge. */
export function crosshairFade(active: boolean, x: number, plot: Plot, distance: number): number {
  'worklet';
  if (!active) return 0;
  return distance > 0 ? clampWorklet((plot.right - x) / distance, 0, 1) : 1;
}

const DIM_FADE_DISTANCE = 24;

/** How strongly the time after the crosshair is dimmed. The live dots come back as the finger nears them. */
export function computeCrosshairOpacity(active: boolean, x: number, plot: Plot): number {
  'worklet';
  return crosshairFade(active, x, plot, DIM_FADE_DISTANCE);
}

export const NO_LISTENER = '__idle__';
export const NOT_SCRUBBING = '__inactive__';
export const NO_VALUE = '__pending__';

/** The scrub as a text, so that one sample compares equal to the last. */
export function scrubSignature(
  active: boolean,
  x: number,
  series: readonly ChartSeries[],
  plot: Plot,
): string {
  'worklet';
  if (!active) return NOT_SCRUBBING;
  if (plot.right <= plot.left) return NO_VALUE;
  const time = xToTime(plot, x);
  const { primary, seriesValues } = interpolateSeriesAtTime(series, time);
  if (primary === null) return NO_VALUE;
  return JSON.stringify({ time, x, y: computeScrubDotY(primary, plot), primary, series: seriesValues });
}

export function readScrubSignature(signature: string): ScrubSample | null {
  if (signature === NOT_SCRUBBING) return null;
  const { time, x, y, primary, series } = JSON.parse(signature);
  return { time, value: primary, x, y, seriesValues: series };
}
