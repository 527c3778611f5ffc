import { MOTION_DURATION } from './motionTokens';

/** What `EaseView` can animate. Translations in points, positive y downwards. */
export interface EaseValues {
  opacity?: number;
  translateX?: number;
  translateY?: number;
  scale?: number;
  backgroundColor?: string;
  borderColor?: string;
}

export type EaseTransition =
  | { type: 'spring'; damping: number; stiffness: number; mass: number }
  | {
      type: 'timing';
      duration: number;
      easing: 'linear' | 'easeInOut' | readonly [number, number, number, number];
      /** `repeat` starts again from the beginning, `reverse` runs back and forth. */
      loop?: 'repeat' | 'reverse';
    };

/** Spread into an `EaseView`. */
export interface EasePreset {
  initialAnimate?: EaseValues;
  animate?: EaseValues;
  transition: EaseTransition;
}

export const EASE_SPRING_SNAPPY: EaseTransition = { type: 'spring', damping: 12, stiffness: 280, mass: 0.6 };
export const EASE_SPRING_BOUNCY: EaseTransition = { type: 'spring', damping: 9, stiffness: 160, mass: 0.7 };
export const EASE_SPRING_ELASTIC: EaseTransition = { type: 'spring', damping: 7, stiffness: 120, mass: 0.9 };
export const EASE_SPRING_GENTLE: EaseTransition = { type: 'spring', damping: 16, stiffness: 100, mass: 0.9 };
export const EASE_SPRING_ENTRANCE: EaseTransition = {
  type: 'spring',
  damping: 10,
  stiffness: 140,
  mass: 0.8,
};
export const EASE_TIMING_NORMAL: EaseTransition = {
  type: 'timing',
  duration: MOTION_DURATION.deliberate,
  easing: [0.16, 1, 0.3, 1],
};

export const PRESET_FADE_IN: EasePreset = {
  initialAnimate: { opacity: 0 },
  animate: { opacity: 1 },
  transition: EASE_SPRING_GENTLE,
};
export const PRESET_FADE_IN_UP: EasePreset = {
  initialAnimate: { opacity: 0, translateY: 20 },
  animate: { opacity: 1, translateY: 0 },
  transition: EASE_SPRING_ENTRANCE,
};
export const PRESET_FADE_IN_DOWN: EasePreset = {
  initialAnimate: { opacity: 0, translateY: -20 },
  animate: { opacity: 1, translateY: 0 },
  transition: EASE_SPRING_ENTRANCE,
};
export const PRESET_TAB_SWITCH: EasePreset = {
  initialAnimate: { translateY: 12 },
  animate: { translateY: 0 },
  transition: EASE_SPRING_BOUNCY,
};
export const PRESET_SLIDE_IN_RIGHT: EasePreset = {
  initialAnimate: { opacity: 0, translateX: 40 },
  animate: { opacity: 1, translateX: 0 },
  transition: EASE_SPRING_BOUNCY,
};
export const PRESET_ZOOM_IN: EasePreset = {
  initialAnimate: { scale: 0, opacity: 0 },
  animate: { scale: 1, opacity: 1 },
  transition: EASE_SPRING_ELASTIC,
};
/** Only the transition: what shimmers, and from where to where, is the skeleton's own. */
export const PRESET_SHIMMER: EasePreset = {
  transition: { type: 'timing', duration: MOTION_DURATION.skeletonLoop, easing: 'linear', loop: 'repeat' },
};
export const PRESET_PULSE: EasePreset = {
  initialAnimate: { opacity: 0.4 },
  animate: { opacity: 1 },
  transition: { type: 'timing', duration: 1000, easing: 'easeInOut', loop: 'reverse' },
};
