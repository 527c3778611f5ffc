import { clampWorklet } from '@/ui/charts/engine/plot';
import {
  levelForProbability,
  probabilityForLevel,
  ringSlot,
  SIM,
  UNDERTOW_MAX,
  UNDERTOW_MIN,
  UNDERTOW_MODE_COUNT,
  UNDERTOW_RING_COUNT,
  type UndertowGeometry,
  type UndertowState,
} from './undertowState';

const LONGEST_STEP = 0.05;
/** The waves are computed forwards, and would grow by themselves over longer steps. */
const UNDERTOW_MAX_SUBSTEP = 1 / 120;
const UNDERTOW_RING_SECONDS = 0.9;
/** Of the canvas' width. */
const DENT_WIDTH = 0.14;

export interface UndertowStep {
  /** The probability that the liquid rests at. */
  market: number;
  /** A finger drags the surface to `targetLevel`. */
  active: boolean;
  touchX: number;
  targetLevel: number;
  /** Seconds. */
  time: number;
  /** Nothing moves by itself. */
  still: boolean;
}

function read(state: UndertowState, slot: number): number {
  'worklet';
  return state[slot] as number;
}

function waveNumber(mode: number, width: number): number {
  'worklet';
  return (mode * Math.PI) / width;
}

/** How much of a wave there is in a dent of height 1 at x. */
function dentShare(mode: number, x: number, width: number): number {
  'worklet';
  const spread = DENT_WIDTH * width;
  const k = waveNumber(mode, width);
  return (2 / width) * spread * Math.sqrt(Math.PI) * Math.exp(-((k * spread) ** 2) / 4) * Math.cos(k * x);
}

/** How far the surface is from its mean level at x. */
export function surfaceOffset(state: UndertowState, x: number, width: number): number {
  'worklet';
  let offset = 0;
  for (let mode = 1; mode <= UNDERTOW_MODE_COUNT; mode += 1) {
    offset += read(state, SIM.modes + mode - 1) * Math.cos(waveNumber(mode, width) * x);
  }
  return offset;
}

function stepLevel(state: UndertowState, step: UndertowStep, rest: number, aim: number, h: number): void {
  'worklet';
  const level = read(state, SIM.level);
  if (step.active) {
    const next = level + (aim - level) * (1 - Math.exp(-h * (step.still ? 40 : 24)));
    state[SIM.levelVelocity] = (next - level) / h;
    state[SIM.level] = next;
    state[SIM.calm] = 0;
    return;
  }
  const calm = read(state, SIM.calm);
  const swell = step.still ? 0 : 3 * calm * Math.sin(1.05 * step.time);
  const omega = step.still ? 18 : 10.5;
  const damping = step.still ? 1 : 0.42;
  const before = read(state, SIM.levelVelocity);
  const velocity = before + (omega ** 2 * (rest + swell - level) - 2 * damping * omega * before) * h;
  state[SIM.levelVelocity] = velocity;
  state[SIM.level] = level + velocity * h;
  state[SIM.calm] = Math.min(1, calm + 0.6 * h);
}

function stepEffects(state: UndertowState, active: boolean, h: number): void {
  'worklet';
  const dent = active ? clampWorklet(16 + 0.012 * read(state, SIM.levelVelocity), -10, 32) : 0;
  const bump = read(state, SIM.bump);
  state[SIM.bump] = bump + (dent - bump) * (1 - Math.exp(-10 * h));
  state[SIM.flash] = Math.max(0, read(state, SIM.flash) - 3.5 * h);
  const chip = read(state, SIM.chip);
  const nextChip = chip + ((active ? 1 : 0) - chip) * (1 - Math.exp(-16 * h));
  state[SIM.chip] = !active && nextChip < 0.001 ? 0 : nextChip;
}

/** What keeps the second and the third wave going while nobody touches the surface. */
function idleDrive(mode: number, time: number, calm: number): number {
  'worklet';
  if (mode === 2) return 2.2 * Math.sin(1.3 * time) * calm;
  return mode === 3 ? 1.5 * Math.sin(1.9 * time + 1.1) * calm : 0;
}

function stepWaves(state: UndertowState, step: UndertowStep, width: number, h: number): void {
  'worklet';
  for (let mode = 1; mode <= UNDERTOW_MODE_COUNT; mode += 1) {
    const slot = SIM.modes + mode - 1;
    const velocitySlot = slot + UNDERTOW_MODE_COUNT;
    if (step.still) {
      state[slot] = 0;
      state[velocitySlot] = 0;
      continue;
    }
    const goal = step.active
      ? read(state, SIM.bump) * dentShare(mode, step.touchX, width)
      : idleDrive(mode, step.time, read(state, SIM.calm));
    const omega = 5.4 * mode ** 0.8;
    const damping = 0.14 + 0.012 * mode;
    const height = read(state, slot);
    const before = read(state, velocitySlot);
    const velocity = before + (omega ** 2 * (goal - height) - 2 * damping * omega * before) * h;
    state[velocitySlot] = velocity;
    state[slot] = height + velocity * h;
  }
}

/** Moves everything on by `dt` seconds. */
export function stepUndertow(
  state: UndertowState,
  step: UndertowStep,
  geometry: UndertowGeometry,
  dt: number,
): void {
  'worklet';
  const seconds = clampWorklet(dt, 0, LONGEST_STEP);
  const count = Math.max(1, Math.ceil(seconds / UNDERTOW_MAX_SUBSTEP));
  const h = seconds / count;
  const rest = levelForProbability(step.market, geometry);
  const highest = levelForProbability(UNDERTOW_MAX, geometry);
  const lowest = levelForProbability(UNDERTOW_MIN, geometry);
  const aim = clampWorklet(step.targetLevel, highest, lowest);
  // A frame of no length moves nothing, and has no velocity.
  for (let done = 0; done < count && h > 0; done += 1) {
    stepLevel(state, step, rest, aim, h);
    stepEffects(state, step.active, h);
    stepWaves(state, step, geometry.width, h);
  }
  for (let ring = 0; ring < UNDERTOW_RING_COUNT; ring += 1) {
    const age = ringSlot(ring) + 2;
    state[age] = Math.min(1, read(state, age) + seconds / UNDERTOW_RING_SECONDS);
  }
}

/** What a drag has just crossed: nothing, a tenth of the range, or its middle. */
type UndertowCrossing = 0 | 1 | 2;

/** Call it after every step of a drag. */
export function trackUndertowDetent(
  state: UndertowState,
  geometry: UndertowGeometry,
  touchX: number,
  still: boolean,
): UndertowCrossing {
  'worklet';
  const level = read(state, SIM.level);
  const fraction = probabilityForLevel(level, geometry);
  const bucket = Math.min(Math.floor(10 * fraction), 9);
  const side = fraction >= 0.5 ? 1 : 0;
  const previousBucket = read(state, SIM.bucket);
  const previousSide = read(state, SIM.side);
  state[SIM.bucket] = bucket;
  state[SIM.side] = side;
  if (previousBucket < 0 || bucket === previousBucket) return 0;
  if (!still) {
    const cursor = read(state, SIM.ringCursor);
    const ring = ringSlot(cursor);
    state[ring] = touchX;
    state[ring + 1] = level;
    state[ring + 2] = 0;
    state[SIM.ringCursor] = (cursor + 1) % UNDERTOW_RING_COUNT;
  }
  if (side === previousSide) return 1;
  if (!still) state[SIM.flash] = 1;
  return 2;
}

function pushWaves(state: UndertowState, impulse: number, x: number, width: number): void {
  'worklet';
  for (let mode = 1; mode <= UNDERTOW_MODE_COUNT; mode += 1) {
    const slot = SIM.modes + UNDERTOW_MODE_COUNT + mode - 1;
    state[slot] = read(state, slot) + impulse * dentShare(mode, x, width);
  }
}

/** Lets the surface go, with the finger's vertical velocity in points per second. */
export function releaseUndertow(
  state: UndertowState,
  touchX: number,
  velocityY: number,
  width: number,
  still: boolean,
): void {
  'worklet';
  state[SIM.bucket] = -1;
  state[SIM.side] = -1;
  if (still) {
    state[SIM.levelVelocity] = 0;
    return;
  }
  state[SIM.levelVelocity] = 0.45 * clampWorklet(velocityY, -1800, 1800);
  pushWaves(state, -(140 + 0.05 * Math.min(Math.abs(velocityY), 2400)), touchX, width);
}

/** The surface tilts and swings when its rest level jumps by `delta` points. */
export function sloshUndertow(state: UndertowState, delta: number): void {
  'worklet';
  const push = clampWorklet(delta, -240, 240);
  const first = SIM.modes + UNDERTOW_MODE_COUNT;
  state[first] = read(state, first) + 0.9 * push;
  state[first + 1] = read(state, first + 1) - 0.5 * push;
}

/** Whether there is nothing left to draw anew. */
export function isUndertowSettled(state: UndertowState, geometry: UndertowGeometry, market: number): boolean {
  'worklet';
  const distance = read(state, SIM.level) - levelForProbability(market, geometry);
  if (Math.abs(distance) > 0.1 || Math.abs(read(state, SIM.levelVelocity)) > 0.5) return false;
  if (read(state, SIM.chip) > 0 || read(state, SIM.flash) > 0) return false;
  for (let ring = 0; ring < UNDERTOW_RING_COUNT; ring += 1) {
    if (read(state, ringSlot(ring) + 2) < 1) return false;
  }
  for (let slot = SIM.modes; slot < SIM.modes + 2 * UNDERTOW_MODE_COUNT; slot += 1) {
    if (Math.abs(read(state, slot)) > 0.05) return false;
  }
  return true;
}
