import { useEffect } from 'react';
import type { StyleProp, ViewProps, ViewStyle } from 'react-native';
import Animated, {
  type AnimatedStyle,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { EASE_TIMING_NORMAL, type EaseTransition, type EaseValues } from './easePresets';
import { useReducedMotionPreference } from './reducedMotion';

export interface EaseViewProps extends Omit<ViewProps, 'style'> {
  /** Where it starts when it first appears; without it, it appears at `animate`. */
  initialAnimate?: EaseValues;
  /** Where it is, or moves to whenever this changes. */
  animate?: EaseValues;
  transition?: EaseTransition;
  style?: StyleProp<AnimatedStyle<StyleProp<ViewStyle>>>;
}

/** A view that eases to the values it is given, on the UI thread. With reduced motion it is simply there. */
export function EaseView({
  initialAnimate,
  animate = {},
  transition = EASE_TIMING_NORMAL,
  style,
  ...rest
}: EaseViewProps) {
  const isStill = useReducedMotionPreference();
  const hasAppeared = useSharedValue(initialAnimate === undefined);
  useEffect(() => hasAppeared.set(true), [hasAppeared]);

  const easing = transition.type === 'timing' ? easingOf(transition) : undefined;
  const eased = useAnimatedStyle(() => {
    const from = hasAppeared.get() || isStill ? undefined : initialAnimate;
    const move = <Value extends string | number>(key: keyof EaseValues, target: Value): Value => {
      const start = from?.[key];
      if (start !== undefined) return start as Value;
      if (isStill || from) return target;
      if (transition.type === 'spring') return withSpring(target, transition);
      const run = withTiming(target, { duration: transition.duration, easing });
      if (!transition.loop) return run;
      const loop = withRepeat(run, -1, transition.loop === 'reverse');
      const first = initialAnimate?.[key];
      return first === undefined ? loop : withSequence(withTiming(first as Value, { duration: 0 }), loop);
    };
    const { opacity, translateX, translateY, scale, backgroundColor, borderColor } = animate;
    const transform = [
      ...(translateX === undefined ? [] : [{ translateX: move('translateX', translateX) }]),
      ...(translateY === undefined ? [] : [{ translateY: move('translateY', translateY) }]),
      ...(scale === undefined ? [] : [{ scale: move('scale', scale) }]),
    ];
    return {
      ...(opacity !== undefined && { opacity: move('opacity', opacity) }),
      ...(backgroundColor !== undefined && { backgroundColor: move('backgroundColor', backgroundColor) }),
      ...(borderColor !== undefined && { borderColor: move('borderColor', borderColor) }),
      ...(transform.length > 0 && { transform }),
    };
  });

  return <Animated.View {...rest} style={[style, eased]} />;
}

function easingOf({ easing }: Extract<EaseTransition, { type: 'timing' }>) {
  if (easing === 'linear') return Easing.linear;
  if (easing === 'easeInOut') return Easing.inOut(Easing.ease);
  return Easing.bezier(...easing);
}
