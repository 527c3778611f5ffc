/** Chance as a function of time: the same moment always looks the same, in every run and from every side. */

/** A text as a whole number of 32 bits. */
export function hashText(text: string): number {
  let hash = 2166136261;
  for (let index = 0; index < text.length; index++) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16777619);
  }
  return hash >>> 0;
}

/** From 0 up to, not including, 1; fixed for each seed and position. */
export function chanceAt(seed: number, position: number): number {
  let mixed = (seed ^ Math.imul(position | 0, 0x9e3779b1)) | 0;
  mixed = Math.imul(mixed ^ (mixed >>> 16), 0x85ebca6b);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35);
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 4294967296;
}

/** A smooth wave between -1 and 1 that wanders once per unit. */
function wander(seed: number, position: number): number {
  const step = Math.floor(position);
  const part = position - step;
  const eased = part * part * (3 - 2 * part);
  const from = chanceAt(seed, step) * 2 - 1;
  const to = chanceAt(seed, step + 1) * 2 - 1;
  return from + (to - from) * eased;
}

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** How far opinion wanders over each span, from months down to seconds. */
const SPANS: readonly (readonly [span: number, reach: number])[] = [
  [47 * DAY, 1],
  [9 * DAY, 0.55],
  [31 * HOUR, 0.32],
  [5 * HOUR, 0.18],
  [37 * MINUTE, 0.09],
  [4 * MINUTE, 0.07],
  [17 * SECOND, 0.06],
];

/** A wandering value: slow moods with quick nerves on top. `nerves` strengthens the quick part. */
export function drift(seed: number, at: number, nerves = 1): number {
  let sum = 0;
  for (const [index, [span, reach]] of SPANS.entries()) {
    sum += wander(seed + index * 7919, at / span) * reach * (index > 3 ? nerves : 1);
  }
  return sum;
}

export const sigmoid = (value: number): number => 1 / (1 + Math.exp(-value));
export const logit = (chance: number): number => Math.log(chance / (1 - chance));
/** The chance that a normally distributed value stays below this many deviations. */
export const normalBelow = (deviations: number): number => sigmoid(1.702 * deviations);
