/** Upward travel is negative. From here on letting go confirms. */
export const SWIPE_THRESHOLD = -88;
/** Where the surface flies to when it is confirmed. */
export const MAX_DRAG = -120;
/** Steps that tick between rest and the threshold. */
export const TICK_COUNT = 6;

/** Where the surface is for a finger's travel: it follows upwards and gives way only a little downwards. */
export function getConfirmOffset(translation: number): number {
  'worklet';
  return translation > 0 ? translation * 0.2 : Math.max(translation, 1.2 * MAX_DRAG);
}

export function getConfirmProgress(offset: number): number {
  'worklet';
  return Math.min(1, Math.max(0, offset / SWIPE_THRESHOLD));
}

/** Whether letting go confirms: at the threshold, or by a fast flick most of the way up. */
export function isPushConfirmed(offset: number, velocity: number): boolean {
  'worklet';
  return offset <= SWIPE_THRESHOLD || (velocity < -900 && offset <= SWIPE_THRESHOLD * 0.75);
}
