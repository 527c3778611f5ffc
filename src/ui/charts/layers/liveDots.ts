import type { PulseOptions } from '../chartProps';
import type { Plot } from '../engine/plot';
import { stackBoxes } from '../engine/stacking';

export const MIN_PULSE_RADIUS = 6;
/** Each series' beat runs this much ahead of the one before. */
export const PULSE_STAGGER_MS = 200;

/** How far a series' ring has spread, from 0 to just under 1; 1 between two rings. */
export function pulsePhase(seconds: number, index: number, pulse: Required<PulseOptions>): number {
  'worklet';
  return Math.min(1, ((seconds * 1000 + index * PULSE_STAGGER_MS) % pulse.interval) / pulse.duration);
}

export function pulseRing(phase: number, pulse: Required<PulseOptions>) {
  'worklet';
  if (phase >= 1) return { radius: 0, opacity: 0 };
  return {
    radius: MIN_PULSE_RADIUS + phase * (pulse.maxRadius - MIN_PULSE_RADIUS),
    opacity: pulse.opacity * (1 - phase),
  };
}

const NAME_HEIGHT = 14;

/** The middles of the names, with the visible ones moved apart. */
export function spreadNames(middles: readonly number[], opacities: readonly number[], plot: Plot): number[] {
  'worklet';
  const isShown = middles.map((_, index) => (opacities[index] ?? 0) > 0);
  const tops = stackBoxes(
    middles.filter((_, index) => isShown[index]).map((y) => y - NAME_HEIGHT / 2),
    { top: 0, bottom: plot.bottom + NAME_HEIGHT / 2, height: NAME_HEIGHT, gap: 0 },
  );
  return middles.map((y, index) => (isShown[index] ? (tops.shift() as number) + NAME_HEIGHT / 2 : y));
}
