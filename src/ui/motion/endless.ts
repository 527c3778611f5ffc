import { useReducedMotionPreference } from './reducedMotion';

const endless = <Frames extends object>(
  animationName: Frames,
  ms: number,
  easing: 'ease-in-out' | 'linear',
) =>
  ({
    animationName,
    animationDuration: ms,
    animationIterationCount: 'infinite',
    animationTimingFunction: easing,
  }) as const;

const thereAndBack = <Look extends object>(from: Look, to: Look, ms: number) =>
  endless({ '0%': from, '50%': to, '100%': from }, ms, 'ease-in-out');

export const breathing = (scale: number) =>
  thereAndBack({ transform: [{ scale: 1 }] }, { transform: [{ scale }] }, 2000);
export const blinking = (opacity: number, ms: number) => thereAndBack({ opacity: 1 }, { opacity }, ms);
export const bobbing = (translateY: number, ms: number) =>
  thereAndBack({ transform: [{ translateY: 0 }] }, { transform: [{ translateY }] }, ms);
export const turning = (ms: number) =>
  endless(
    { from: { transform: [{ rotate: '0deg' }] }, to: { transform: [{ rotate: '360deg' }] } },
    ms,
    'linear',
  );

/**
 * A motion without an end, for the style of an animated view; none for people who want less of it. The system plays it
 * by itself. Driven from code, it would have the whole screen drawn anew sixty times a second for as long as it stands.
 */
export function useEndless<Motion extends object>(motion: Motion, isOn: boolean): Motion | undefined {
  const isStill = useReducedMotionPreference();
  return isOn && !isStill ? motion : undefined;
}
