import { useEffect } from 'react';
import Animated, {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { useUnistyles } from 'react-native-unistyles';
import { NUVRA_RADIUS } from '@/ui/theme/tokens';

const blink = {
  duration: 460,
  easing: Easing.inOut(Easing.quad),
  reduceMotion: ReduceMotion.System,
} as const;

/** The blinking bar beside an amount that is being typed. */
export function AmountCaret({
  height = 34,
  width = 3,
  color,
}: {
  height?: number;
  width?: number;
  color?: string;
}) {
  const { theme } = useUnistyles();
  const opacity = useSharedValue(1);
  useEffect(() => {
    const once = withSequence(withTiming(0.12, blink), withTiming(1, blink));
    opacity.set(withRepeat(once, -1, false, undefined, ReduceMotion.System));
    return () => cancelAnimation(opacity);
  }, [opacity]);
  const style = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View
      aria-hidden
      style={[
        { height, width, borderRadius: NUVRA_RADIUS.full, backgroundColor: color ?? theme.colors.primary },
        style,
      ]}
    />
  );
}
