import type { ChartPoint, Momentum } from '../chartData';

/** The buffer has so many slots, whatever the settings ask for. */
export const DEGEN_SLOTS = 80;
/** A slot's numbers, and where each stands in it. A life of 0 is a free slot. */
export const DEGEN_STRIDE = 8;
export const SLOT = { x: 0, y: 1, speedX: 2, speedY: 3, bornAt: 4, life: 5, size: 6, colorIndex: 7 };

export interface Burst {
  /** The origin. */
  ox: number;
  oy: number;
  /** The scale. */
  sc: number;
  /** How many particles. */
  burst: number;
  baseAngle: number;
  spread: number;
  /** The jitter of the origin. */
  jx: number;
  jy: number;
  /** The ranges of speed and size. */
  sMin: number;
  sMax: number;
  szMin: number;
  szMax: number;
  now: number;
  /** The slot to begin with. */
  baseRot: number;
  slots: number;
  colorIndex: number;
}

function between(least: number, most: number): number {
  'worklet';
  return least + Math.random() * (most - least);
}

/** Writes one burst over the oldest slots, and returns the slot that the next one begins with. */
export function spawnBurst(pack: Float64Array, spec: Burst): number {
  'worklet';
  if (spec.slots < 1) return 0;
  for (let count = 0; count < spec.burst; count += 1) {
    const slot = ((spec.baseRot + count) % spec.slots) * DEGEN_STRIDE;
    const angle = spec.baseAngle + between(-0.5, 0.5) * spec.spread;
    const speed = between(spec.sMin, spec.sMax) * spec.sc;
    pack[slot + SLOT.x] = spec.ox + between(-0.5, 0.5) * spec.jx * spec.sc;
    pack[slot + SLOT.y] = spec.oy + between(-0.5, 0.5) * spec.jy * spec.sc;
    pack[slot + SLOT.speedX] = Math.cos(angle) * speed;
    pack[slot + SLOT.speedY] = Math.sin(angle) * speed;
    pack[slot + SLOT.bornAt] = spec.now;
    pack[slot + SLOT.life] = 1;
    pack[slot + SLOT.size] = between(spec.szMin, spec.szMax) * spec.sc;
    pack[slot + SLOT.colorIndex] = spec.colorIndex;
  }
  return (spec.baseRot + spec.burst) % spec.slots;
}

export function readSlot(pack: Float64Array, index: number, field: number): number {
  'worklet';
  return pack[index * DEGEN_STRIDE + field] ?? 0;
}

/** Ages and moves the particles by one frame, and returns how many still live. `drag` is per sixtieth of a second. */
export function tickParticles(
  pack: Float64Array,
  slotCount: number,
  now: number,
  lifetime: number,
  drag: number,
  interval: number,
): number {
  'worklet';
  const damping = drag ** (interval * 60);
  let alive = 0;
  for (let index = 0; index < slotCount; index += 1) {
    if (readSlot(pack, index, SLOT.life) <= 0) continue;
    const slot = index * DEGEN_STRIDE;
    const life = 1 - (now - readSlot(pack, index, SLOT.bornAt)) / lifetime;
    pack[slot + SLOT.life] = Math.max(0, life);
    if (life <= 0) continue;
    const speedX = readSlot(pack, index, SLOT.speedX) * damping;
    const speedY = readSlot(pack, index, SLOT.speedY) * damping;
    pack[slot + SLOT.speedX] = speedX;
    pack[slot + SLOT.speedY] = speedY;
    pack[slot + SLOT.x] = readSlot(pack, index, SLOT.x) + speedX * interval;
    pack[slot + SLOT.y] = readSlot(pack, index, SLOT.y) + speedY * interval;
    alive += 1;
  }
  return alive;
}

/** A tremor that dies away. */
export function computeShake(elapsed: number, duration: number, scale: number, intensity: number) {
  'worklet';
  if (elapsed >= duration) return { x: 0, y: 0, active: false };
  const reach = 4 * scale * intensity * (1 - elapsed / duration) ** 2;
  return { x: Math.sin(elapsed * 90) * reach, y: Math.cos(elapsed * 70) * reach * 0.6, active: true };
}

const RECENT_POINTS = 5;
const COMPARED_POINTS = 20;
/** The share of the compared points' range that the recent ones must have moved. */
const LEAST_MOVE = 0.25;

export function detectMomentum(points: readonly ChartPoint[]): Momentum {
  'worklet';
  const last = points[points.length - 1];
  const earlier = points[Math.max(0, points.length - RECENT_POINTS)];
  if (!last || !earlier) return 'flat';
  let lowest = last.value;
  let highest = last.value;
  for (let index = Math.max(0, points.length - COMPARED_POINTS); index < points.length; index += 1) {
    const { value } = points[index] as ChartPoint;
    lowest = Math.min(lowest, value);
    highest = Math.max(highest, value);
  }
  const move = last.value - earlier.value;
  if (!(Math.abs(move) > (highest - lowest) * LEAST_MOVE)) return 'flat';
  return move > 0 ? 'up' : 'down';
}
