import { GESTURE_SETTLE_SPRING, MOTION_DURATION, MOTION_EASING } from './motionTokens';

const enterExit = (duration: number) => ({ duration, easing: MOTION_EASING.enterExit });

/** The timings of pressed, changed and revealed things, for `withTiming`. */
export const motionTimings = {
  pressIn: enterExit(MOTION_DURATION.pressIn),
  pressOut: enterExit(MOTION_DURATION.pressOut),
  quick: enterExit(MOTION_DURATION.quick),
  settle: enterExit(MOTION_DURATION.standard),
  reveal: enterExit(MOTION_DURATION.deliberate),
};

/** One spring under three names: what a finger let go of settles without overshooting. */
export const motionSprings = {
  press: GESTURE_SETTLE_SPRING,
  soft: GESTURE_SETTLE_SPRING,
  snap: GESTURE_SETTLE_SPRING,
};
