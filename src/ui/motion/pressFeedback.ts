import { useEffect } from 'react';
import { type GestureResponderEvent, Pressable } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { motionTimings } from './motionTimings';
import { type PressFeedbackOptions, resolveMotionPressableFeedback } from './pressLevels';
import { useReducedMotionPreference } from './reducedMotion';

/** The platform's pressable, able to take the style of `usePressFeedback`. */
export const FeedbackPressable = Animated.createAnimatedComponent(Pressable);

/** The give of a pressed control, run on the UI thread: a press never draws the component again. */
export function usePressFeedback({
  feedback,
  tone,
  disabled,
  disabledOpacity = 1,
  onPressIn,
  onPressOut,
}: PressFeedbackOptions) {
  const reducedMotion = useReducedMotionPreference();
  const { pressedScale, pressedOpacity } = resolveMotionPressableFeedback({ feedback, tone, reducedMotion });
  const pressed = useSharedValue(0);

  useEffect(() => {
    if (disabled) pressed.set(0);
  }, [disabled, pressed]);

  const style = useAnimatedStyle(() => ({
    opacity: disabled ? disabledOpacity : 1 + (pressedOpacity - 1) * pressed.get(),
    transform: [{ scale: 1 + (pressedScale - 1) * pressed.get() }],
  }));

  return {
    /** Comes last in the pressable's style. */
    style,
    handlers: {
      onPressIn(event: GestureResponderEvent) {
        if (!disabled) pressed.set(withTiming(1, motionTimings.pressIn));
        onPressIn?.(event);
      },
      onPressOut(event: GestureResponderEvent) {
        pressed.set(withTiming(0, motionTimings.pressOut));
        onPressOut?.(event);
      },
    },
  };
}
