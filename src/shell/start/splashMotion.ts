import { Easing } from 'react-native-reanimated';

/** When things happen in the splash's intro, in milliseconds. */
export const SPLASH_TIMELINE = {
  holdEnd: 100,
  drainEnd: 300,
  leftTraceStart: 280,
  inkStart: 320,
  rightTraceEnd: 460,
  inkEnd: 600,
  lightsOnStart: 560,
  lightsOnEnd: 840,
  settleEnd: 860,
  total: 900,
} as const;

/** How faint the mark becomes before it is inked again. */
export const GHOST_OPACITY = 0.16;

const T = SPLASH_TIMELINE;
const smooth = Easing.bezierFn(0.23, 1, 0.32, 1);
const easeInOut = Easing.inOut(Easing.cubic);
const easeBack = Easing.out(Easing.back(1.6));

function linear(value: number): number {
  'worklet';
  return value;
}

function ramp(progress: number, from: number, to: number, shape: (value: number) => number): number {
  'worklet';
  return shape(Math.min(1, Math.max(0, (progress - from) / (to - from))));
}

function mix(from: number, to: number, share: number): number {
  'worklet';
  return from + (to - from) * share;
}

interface SplashMoment {
  /** Milliseconds of the intro. */
  progress: number;
  /** The idle breathing, 0 to 1. */
  pulse: number;
  /** The way out, 0 to 1. */
  exit: number;
  /** A multiplier of the glow. */
  dim: number;
  isDark: boolean;
}

/** What the splash looks like at one moment. Runs on the UI thread, once per frame. */
export function splashLook({ progress, pulse, exit, dim, isDark }: SplashMoment) {
  'worklet';
  const drained = ramp(progress, T.holdEnd, T.drainEnd, smooth);
  const shrunk = mix(1, 0.955, drained);
  const settled = mix(0.5, 0.14, ramp(progress, T.inkEnd, T.settleEnd, smooth));
  const glow = settled * ramp(progress, T.inkStart, T.inkEnd, smooth);
  const traceIn = ramp(progress, T.leftTraceStart - 40, T.leftTraceStart + 40, linear);
  const traceOut = ramp(progress, T.rightTraceEnd, T.rightTraceEnd + 300, smooth);
  const lightsOut = ramp(progress, T.holdEnd, T.drainEnd, easeInOut);
  const lightsOn = ramp(progress, T.lightsOnStart, T.lightsOnEnd, easeInOut);
  return {
    ghost: mix(mix(1, GHOST_OPACITY, drained), 1, ramp(progress, T.inkStart, T.inkEnd, easeInOut)),
    scale: mix(shrunk, 1, ramp(progress, T.inkStart, T.settleEnd, easeBack)) + 0.08 * exit,
    trace: traceIn * (1 - traceOut),
    lights: isDark ? 1 : lightsOut * (1 - lightsOn),
    glow: (glow + 0.2 * pulse) * dim * (1 - exit),
  };
}
