import type { ChartSegment } from '../chartData';
import { clampWorklet, hasRoom, type Plot, timeToX } from '../engine/plot';

export const FALLBACK_POSITIONS: readonly number[] = [0, 1];

/** Both ends, and two stops for the hard edge at each end of every segment. It depends on nothing that moves. */
export function segmentGradientStopCount(segments: readonly ChartSegment[]): number {
  return 2 + 4 * segments.length;
}

/** Repeats the last entry, which leaves the gradient as it is. */
export function padGradientStops<Stop>(list: readonly Stop[], count: number): Stop[] {
  'worklet';
  const padded = list.slice(0, count);
  while (padded.length < count) padded.push(list[list.length - 1] as Stop);
  return padded;
}

/**
 * The stops of a line that is muted inside its segments, as shares of the canvas' width; null where none is in view.
 * The segment under a scrubbing finger takes the line's own colour. Of overlapping segments the earlier wins.
 */
export function segmentLineGradient(
  segments: readonly ChartSegment[],
  plot: Plot,
  baseColor: string,
  scrubActive: boolean,
  scrubX: number,
) {
  'worklet';
  if (!hasRoom(plot)) return null;
  const stretches = segments
    .filter(({ recolorLine, mutedColor }) => recolorLine !== false && mutedColor !== undefined)
    .map(({ from, to, mutedColor }) => ({
      left: clampWorklet(timeToX(plot, from ?? plot.start), plot.left, plot.right),
      right: clampWorklet(timeToX(plot, to ?? plot.end), plot.left, plot.right),
      color: mutedColor as string,
    }))
    .sort((one, other) => one.left - other.left);

  const colors = [baseColor];
  const positions = [0];
  let reached = 0;
  for (const stretch of stretches) {
    const left = Math.max(reached, stretch.left);
    if (stretch.right <= left) continue;
    reached = stretch.right;
    if (scrubActive && scrubX >= left && scrubX <= reached) continue;
    colors.push(baseColor, stretch.color, stretch.color, baseColor);
    positions.push(...[left, left, reached, reached].map((x) => x / plot.canvasWidth));
  }
  return colors.length === 1 ? null : { colors: [...colors, baseColor], positions: [...positions, 1] };
}
