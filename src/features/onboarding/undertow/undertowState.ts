import { clampWorklet } from '@/ui/charts/engine/plot';

/** Standing waves on the surface. The second and the third carry the idle swell. */
export const UNDERTOW_MODE_COUNT = 7;
export const UNDERTOW_RING_COUNT = 2;
const RING_SLOTS = 3;

/** Where each value stands in the state: one flat array that is changed in place, so that no frame allocates. */
export const SIM = {
  /** The mean surface, in canvas points from the top. */
  level: 0,
  levelVelocity: 1,
  /** How far the idle swell has come back after a drag, 0 to 1. */
  calm: 2,
  /** The height of the dent under the finger. */
  bump: 3,
  /** The light of a crossing of the middle, 0 to 1. */
  flash: 4,
  /** How far the drag chip is there, 0 to 1. */
  chip: 5,
  /** The tenth of the range that the surface was in; -1 when no drag is followed. */
  bucket: 6,
  /** 1 in the upper half, 0 in the lower; -1 when no drag is followed. */
  side: 7,
  /** Which ring comes next. */
  ringCursor: 8,
  /** For each ring x, y and its age from 0 to 1. */
  rings: 9,
  /** The height of every wave, then the velocity of every wave. */
  modes: 9 + RING_SLOTS * UNDERTOW_RING_COUNT,
} as const;

const SLOT_COUNT = SIM.modes + 2 * UNDERTOW_MODE_COUNT;

export type UndertowState = number[];

/** The slot at which a ring's record begins. */
export function ringSlot(index: number): number {
  'worklet';
  return SIM.rings + RING_SLOTS * index;
}

/** A surface at rest at this level. */
export function createUndertowState(level: number): UndertowState {
  const state: UndertowState = new Array(SLOT_COUNT).fill(0);
  state[SIM.level] = level;
  state[SIM.bucket] = -1;
  state[SIM.side] = -1;
  for (let ring = 0; ring < UNDERTOW_RING_COUNT; ring += 1) state[ringSlot(ring) + 2] = 1;
  return state;
}

/** A view of one's own stays between these: nothing that is still open is certain. */
export const UNDERTOW_MIN = 0.01;
export const UNDERTOW_MAX = 0.99;

/** So much of the field lies under the dock's rounded edge. */
export const UNDERTOW_DOCK_OVERLAP = 28;
const UNDERTOW_BOTTOM_CLEARANCE = UNDERTOW_DOCK_OVERLAP;

export interface UndertowGeometry {
  width: number;
  height: number;
  /** The levels of the probabilities 1 and 0. */
  top: number;
  bottom: number;
  /** Where the touch area begins on the canvas. */
  fieldY: number;
  /** The type size of the big percentage. */
  numberSize: number;
}

export function undertowGeometry(
  { width, height }: { width: number; height: number },
  field: { y: number },
): UndertowGeometry {
  const bottom = height - UNDERTOW_BOTTOM_CLEARANCE - 24;
  const top = Math.min(field.y + 12, bottom - 120);
  const numberSize = Math.round(clampWorklet(Math.min(0.3 * width, 0.42 * (bottom - top)), 64, 124));
  return { width, height, top, bottom, fieldY: field.y, numberSize };
}

export function levelForProbability(probability: number, { top, bottom }: UndertowGeometry): number {
  'worklet';
  return bottom - clampWorklet(probability, 0, 1) * (bottom - top);
}

export function probabilityForLevel(level: number, { top, bottom }: UndertowGeometry): number {
  'worklet';
  const span = bottom - top;
  return span > 0 ? clampWorklet((bottom - level) / span, 0, 1) : 0;
}

/** The part of the type size that a digit is high. */
export const DIGIT_HEIGHT = 0.74;
const ABOVE_LINE = 18;
/** Above the digits there is a label. */
const LABEL_ROOM = 30;

/** The big percentage stands on the market's line; near the top of the range it sinks in. */
export function numberBaselineFor(level: number, { top, bottom, numberSize }: UndertowGeometry): number {
  'worklet';
  return clampWorklet(level - ABOVE_LINE, top + LABEL_ROOM + DIGIT_HEIGHT * numberSize, bottom);
}
