/** Whether a finger has rested long enough to scrub. A finger that arrived to stop a scroll has not. */
interface HoldGuard {
  fingerDown: boolean;
  downX: number;
  downY: number;
  downAtMs: number;
  /** The finger moved too far while it waited. */
  holdBroken: boolean;
}

export const NO_HOLD: HoldGuard = { fingerDown: false, downX: 0, downY: 0, downAtMs: 0, holdBroken: false };

const HOLD_TOLERANCE = 16;
/** The gesture's timer starts at the touch, which reaches us a frame or two later. */
const TIMER_SLACK_MS = 50;

export function delayedPanTouchDown(x: number, y: number, nowMs: number): HoldGuard {
  'worklet';
  return { fingerDown: true, downX: x, downY: y, downAtMs: nowMs, holdBroken: false };
}

export function delayedPanTouchMove(guard: HoldGuard, x: number, y: number): HoldGuard {
  'worklet';
  const hasLeft = Math.hypot(x - guard.downX, y - guard.downY) > HOLD_TOLERANCE;
  return hasLeft && !guard.holdBroken ? { ...guard, holdBroken: true } : guard;
}

export function shouldStartDelayedPan(
  delayMs: number,
  guard: HoldGuard,
  nowMs: number,
  isScrolling: boolean,
) {
  'worklet';
  if (delayMs <= 0) return true;
  const hasRested = nowMs - guard.downAtMs >= delayMs - TIMER_SLACK_MS;
  return guard.fingerDown && hasRested && !guard.holdBroken && !isScrolling;
}
