/** The stations of a slide, as distances of the handle from its start. */
interface SwipeTravel {
  maxOffset: number;
  /** From here on the slide is armed: letting go commits. */
  completionOffset: number;
  /** Back to here it is disarmed again. It lies lower, so that a trembling finger does not flicker. */
  disarmOffset: number;
  /** From here on a fast fling commits, too. */
  velocityAssistOffset: number;
}

export function getSwipeTravel(trackWidth: number, handleWidth: number, inset: number): SwipeTravel {
  const maxOffset = trackWidth > 0 ? Math.max(0, trackWidth - handleWidth - 2 * inset) : 0;
  return {
    maxOffset,
    completionOffset: maxOffset * 0.86,
    disarmOffset: maxOffset * 0.72,
    velocityAssistOffset: maxOffset * 0.55,
  };
}

/** Whether letting go here commits. A fling counts by its speed in points per second. */
export function isSwipeCommitted(
  { offset, isArmed, velocity }: { offset: number; isArmed: boolean; velocity: number },
  travel: SwipeTravel,
): boolean {
  'worklet';
  if (isArmed && offset >= travel.disarmOffset) return true;
  return velocity > 900 && offset >= travel.velocityAssistOffset;
}

/** Armed from the completion offset on, until the slide is back at the disarm offset. */
export function isSwipeArmed(offset: number, wasArmed: boolean, travel: SwipeTravel): boolean {
  'worklet';
  return wasArmed ? offset > travel.disarmOffset : offset >= travel.completionOffset;
}
