import { useEffect, useEffectEvent } from 'react';
import {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import type { RampStatus } from '@/features/ramp/status/providerWords';
import { breathing, turning, useEndless } from '@/ui/motion/endless';

const TRAVEL = 150;
const LEAVE_MS = 300;
const ENTRANCE = { stiffness: 266, damping: 31, mass: 1 };
const POP = { stiffness: 447, damping: 10, mass: 1 };
const POP_BACK = { stiffness: 266, damping: 16, mass: 1 };

/** Comes down from above the screen and leaves the same way. `onGone` is called when it is out of sight. */
export function useSlideFromTop(isThere: boolean, onGone: () => void) {
  const offset = useSharedValue(-TRAVEL);
  const opacity = useSharedValue(0);
  const tellGone = useEffectEvent(onGone);
  useEffect(() => {
    if (isThere) {
      offset.set(withSpring(0, ENTRANCE));
      opacity.set(withTiming(1, { duration: 400 }));
      return;
    }
    offset.set(withTiming(-TRAVEL, { duration: LEAVE_MS }));
    opacity.set(withTiming(0, { duration: 200 }));
    const timer = setTimeout(() => tellGone(), LEAVE_MS);
    return () => clearTimeout(timer);
  }, [isThere, offset, opacity]);
  return useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ translateY: offset.get() }],
  }));
}

const BREATHING = breathing(1.1);
const TURNING = turning(2000);

/** The icon breathes while an order is prepared, turns while it is processed and pops once when it is done. */
export function useIconMotion(status: RampStatus | undefined) {
  const scale = useSharedValue(1);
  const isDone = status === 'completed';
  useEffect(() => {
    if (!isDone) return;
    scale.set(withSequence(withSpring(1.2, POP), withSpring(1, POP_BACK)));
    return () => {
      cancelAnimation(scale);
      scale.set(1);
    };
  }, [isDone, scale]);
  const popping = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  const breath = useEndless(BREATHING, status === 'pending');
  const turn = useEndless(TURNING, status === 'processing');
  return breath ?? turn ?? popping;
}

/** The width of the bar's fill. An order that appears starts from nothing. */
export function useProgressFill(progress: number) {
  const fill = useSharedValue(0);
  useEffect(() => {
    fill.set(withTiming(progress, { duration: 500, easing: Easing.out(Easing.cubic) }));
  }, [progress, fill]);
  return useAnimatedStyle(() => ({ width: `${fill.get() * 100}%` }));
}
