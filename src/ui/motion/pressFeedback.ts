import { useEffect } from 'react';
import { type GestureResponderEvent, Pressable, type PressableProps } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { motionTimings } from './motionTimings';
import { useReducedMotionPreference } from './reducedMotion';

export type PressFeedback = 'compact' | 'control' | 'card' | 'row' | 'none';
export type PressTone = 'quiet' | 'lift' | 'squish';

interface ResolvedPressFeedback {
  feedback: PressFeedback;
  /** Scale and opacity at full press. */
  pressedScale: number;
  pressedOpacity: number;
}

const feedbackByTone: Record<PressTone, PressFeedback> = {
  quiet: 'compact',
  lift: 'card',
  squish: 'control',
};
const scales: Partial<Record<PressFeedback, number>> = { compact: 0.985, control: 0.975, card: 0.975 };

/** How much a control gives way under a finger. Reduced motion keeps the dimming and drops the shrinking. */
export function resolveMotionPressableFeedback({
  feedback,
  tone,
  reducedMotion,
}: {
  feedback?: PressFeedback;
  tone?: PressTone;
  reducedMotion: boolean;
}): ResolvedPressFeedback {
  const preset = feedback ?? (tone && feedbackByTone[tone]) ?? 'control';
  return {
    feedback: preset,
    pressedScale: reducedMotion ? 1 : (scales[preset] ?? 1),
    pressedOpacity: preset === 'none' ? 1 : 0.92,
  };
}

/** The platform's pressable, able to take the style of `usePressFeedback`. */
export const AnimatedPressable = Animated.createAnimatedComponent(Pressable);

/** The give of a pressed control, run on the UI thread: a press never draws the component again. */
export function usePressFeedback({
  feedback,
  tone,
  disabled,
  disabledOpacity = 1,
  onPressIn,
  onPressOut,
}: {
  feedback?: PressFeedback;
  tone?: PressTone;
  disabled: boolean;
  /** For controls that have no disabled look of their own. */
  disabledOpacity?: number;
  onPressIn?: PressableProps['onPressIn'];
  onPressOut?: PressableProps['onPressOut'];
}) {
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
