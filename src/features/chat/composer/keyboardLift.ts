import { useEffect, useEffectEvent } from 'react';
import { Keyboard, type KeyboardEvent } from 'react-native';
import {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useAppDimensions } from '@/ui/layout/appDimensions';

const DEFAULT_DURATION_MS = 160;

/** How much of the window the keyboard covers. Some phones don't say where it begins, only how tall it is. */
export function keyboardOverlap(
  { screenY, height }: Pick<KeyboardEvent['endCoordinates'], 'screenY' | 'height'>,
  windowHeight: number,
): number {
  return Math.max(0, screenY > 0 && screenY < windowHeight ? windowHeight - screenY : height);
}

/** The room that is kept free below already counts. */
export const liftOver = (overlap: number, bottomInset: number): number =>
  Math.max(0, Math.ceil(overlap - bottomInset));

interface KeyboardLiftOptions {
  avoidKeyboard: boolean;
  bottomInset: number;
  /** Hears of every lift before it begins. */
  onKeyboardOffset?: (lift: number) => void;
}

/** Moves a dock up together with the phone's keyboard. Returns its animated style. */
export function useKeyboardLift({ avoidKeyboard, bottomInset, onKeyboardOffset }: KeyboardLiftOptions) {
  const { height: windowHeight } = useAppDimensions();
  const offset = useSharedValue(0);
  const tell = useEffectEvent((lift: number) => onKeyboardOffset?.(lift));

  useEffect(() => {
    if (!avoidKeyboard) {
      cancelAnimation(offset);
      offset.set(0);
      tell(0);
      return;
    }
    function liftTo(overlap: number, event: KeyboardEvent | undefined) {
      const lift = liftOver(overlap, bottomInset);
      // What else gives way moves in the same time.
      if (event?.duration) Keyboard.scheduleLayoutAnimation(event);
      tell(lift);
      const duration = Math.max(1, event?.duration ?? DEFAULT_DURATION_MS);
      offset.set(withTiming(-lift, { duration, easing: Easing.out(Easing.cubic) }));
    }
    const listeners = [
      Keyboard.addListener('keyboardDidShow', (event) =>
        liftTo(keyboardOverlap(event.endCoordinates, windowHeight), event),
      ),
      Keyboard.addListener('keyboardDidHide', (event) => liftTo(0, event)),
    ];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, [avoidKeyboard, bottomInset, windowHeight, offset]);

  return useAnimatedStyle(() => ({ transform: [{ translateY: offset.get() }] }));
}
