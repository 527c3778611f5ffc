/** The share of the strip's width that a slow drag must cover, and the bounds of that distance in points. */
export const SWIPE_DISTANCE_RATIO = 0.18;
export const SWIPE_MIN_DISTANCE = 36;
export const SWIPE_MAX_DISTANCE = 96;
/** Points per second from which a swipe is a fling. */
export const SWIPE_VELOCITY_THRESHOLD = 550;

interface TabSwipe {
  translationX: number;
  velocityX: number;
}

/** The direction in which a swipe changes the tab, 0 when it is too short. */
export function readTabSwipe(
  { translationX, velocityX }: TabSwipe,
  viewportWidth: number,
  isRtl: boolean,
): -1 | 0 | 1 {
  'worklet';
  const wanted = viewportWidth * SWIPE_DISTANCE_RATIO;
  const distance = Math.min(SWIPE_MAX_DISTANCE, Math.max(SWIPE_MIN_DISTANCE, wanted));
  const isFling = Math.abs(velocityX) >= SWIPE_VELOCITY_THRESHOLD;
  if (!isFling && Math.abs(translationX) < distance) return 0;
  const isForward = (isFling ? velocityX : translationX) < 0;
  return isForward === isRtl ? -1 : 1;
}
