import { Easing, interpolate, ReduceMotion, withSpring, withTiming } from 'react-native-reanimated';
import { MOTION_DURATION } from '@/ui/motion/motionTokens';

const DECISIVE_TRANSLATION = 72;
const DECISIVE_VELOCITY = 500;
/** Seconds for which a fling counts as going on. */
const PROJECTION = 0.2;
const OPEN_SHARE = 0.5;
const REVEAL_OFFSET = 12;

/** Whether a drag that ends leaves the menu open. A long or quick one goes its way; any other, the shorter way. */
export function opensOnRelease(
  translation: number,
  velocity: number,
  offset: number,
  width: number,
): boolean {
  'worklet';
  const isDecisive = Math.abs(translation) > DECISIVE_TRANSLATION || Math.abs(velocity) > DECISIVE_VELOCITY;
  return isDecisive ? translation + velocity * PROJECTION > 0 : offset > width * OPEN_SHARE;
}

/** The way to open or closed. */
export function settleMenu(target: number, velocity: number, isMotionReduced: boolean) {
  'worklet';
  return isMotionReduced
    ? withTiming(target, { duration: 120, reduceMotion: ReduceMotion.Never })
    : withSpring(target, { dampingRatio: 0.8, duration: 300, overshootClamping: true, velocity });
}

export const closeBeforeNavigating = (isMotionReduced: boolean) => ({
  duration: isMotionReduced ? 0 : MOTION_DURATION.quick,
  easing: Easing.out(Easing.cubic),
});

/** The menu comes forward as the screen uncovers it. */
export function getMenuReveal(offset: number, width: number, isMotionReduced: boolean) {
  'worklet';
  const open = width > 0 ? offset / width : 0;
  const moved = isMotionReduced ? 1 : open;
  return {
    opacity: interpolate(open, [0.08, 0.5], [0, 1], 'clamp'),
    transform: [
      { translateY: interpolate(moved, [0, 1], [REVEAL_OFFSET, 0], 'clamp') },
      { scale: interpolate(moved, [0, 1], [0.975, 1], 'clamp') },
    ],
  };
}
