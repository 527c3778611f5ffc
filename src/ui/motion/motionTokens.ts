import { Easing, ReduceMotion } from 'react-native-reanimated';

/** Durations in milliseconds. */
export const MOTION_DURATION = {
  pressIn: 100,
  pressOut: 140,
  quick: 140,
  standard: 200,
  deliberate: 260,
  feedback: 260,
  skeletonLoop: 1200,
} as const;

/** The curves of `MOTION_EASING` that CSS needs, too. */
export const MOTION_CURVES = { enterExit: [0.23, 1, 0.32, 1] } as const;

export const MOTION_EASING = {
  /** Things that appear, disappear or are pressed. */
  enterExit: Easing.bezier(...MOTION_CURVES.enterExit),
  /** Things that move from one place to another. */
  movement: Easing.bezier(0.77, 0, 0.175, 1),
  /** Drawers and panels that slide in. */
  drawer: Easing.bezier(0.32, 0.72, 0, 1),
} as const;

/** For the style of an animated view whose selection recolours it. */
export const MOTION_CSS_CHIP = {
  transitionProperty: ['backgroundColor', 'borderColor'],
  transitionDuration: MOTION_DURATION.quick,
  transitionTimingFunction: 'ease-out',
} as const;

/** For the style of an animated view that comes and goes by its opacity. */
export const MOTION_CSS_FADE = {
  transitionProperty: ['opacity'],
  transitionDuration: MOTION_DURATION.quick,
  transitionTimingFunction: 'ease-out',
} as const;

export const MOTION_STAGGER = { delay: 40, maxItems: 4, maxDelay: 160 } as const;
export const MAX_STAGGER_ITEMS = MOTION_STAGGER.maxItems;

/** When the item at `index` of a list starts to appear. From the fifth on they come together. */
export function staggerDelay(index: number): number {
  return Math.min(index * MOTION_STAGGER.delay, MOTION_STAGGER.maxDelay);
}

/** For what a finger let go of: it settles without ever passing its target. */
export const GESTURE_SETTLE_SPRING = {
  damping: 22,
  stiffness: 320,
  mass: 0.65,
  overshootClamping: true,
  reduceMotion: ReduceMotion.System,
} as const;
export const SPRING_SNAPPY = { damping: 18, stiffness: 320, mass: 0.7 } as const;
export const SPRING_BOUNCY = { damping: 14, stiffness: 200, mass: 0.8 } as const;

/** An entrance that passes its target slightly before it settles. */
export const TIMING_ENTRANCE = { duration: 400, easing: Easing.bezier(0.34, 1.56, 0.64, 1) } as const;
