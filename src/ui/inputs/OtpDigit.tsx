import { memo, useEffect } from 'react';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useUnistyles } from 'react-native-unistyles';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import { VURED_IZID_AVODOR } from '@/ui/theme/tokens';

type DigitAnimation = Parameters<typeof Animated.Text>[0]['entering'];

export interface OtpDigitProps {
  digit?: string;
  /** The cell being typed into. */
  focused: boolean;
  error: boolean;
  editable: boolean;
  width: number;
  height: number;
  borderRadius: number;
  digitContainerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  focusedBackgroundColor: string;
  unfocusedBackgroundColor: string;
  focusedBorderColor: string;
  unfocusedBorderColor: string;
  errorBackgroundColor: string;
  errorBorderColor: string;
  enteringAnimated?: DigitAnimation;
  exitingAnimated?: DigitAnimation;
}

const pop = { damping: 18, stiffness: 180 };

/** One cell of a one-time code. It only draws; the field over the row takes the typing. */
export const OtpDigit = memo(function OtpDigit({
  digit,
  focused,
  error,
  editable,
  width,
  height,
  borderRadius,
  digitContainerStyle,
  textStyle,
  focusedBackgroundColor,
  unfocusedBackgroundColor,
  focusedBorderColor,
  unfocusedBorderColor,
  errorBackgroundColor,
  errorBorderColor,
  enteringAnimated,
  exitingAnimated,
}: OtpDigitProps) {
  const { theme } = useUnistyles();
  const isStill = useReducedMotionPreference();
  const focus = useSharedValue(focused ? 1 : 0);
  const fault = useSharedValue(error ? 1 : 0);
  const scale = useSharedValue(1);

  useEffect(() => focus.set(withTiming(focused ? 1 : 0, { duration: 180 })), [focused, focus]);
  useEffect(() => fault.set(withTiming(error ? 1 : 0, { duration: 160 })), [error, fault]);
  useEffect(() => {
    if (isStill) scale.set(1);
    else if (focused && editable) scale.set(withSequence(withSpring(1.04, pop), withSpring(1, pop)));
  }, [focused, editable, isStill, scale]);

  const cell = useAnimatedStyle(() => {
    const mix = (unfocused: string, whenFocused: string, faulty: string) =>
      interpolateColor(
        fault.get(),
        [0, 1],
        [interpolateColor(focus.get(), [0, 1], [unfocused, whenFocused]), faulty],
      );
    return {
      backgroundColor: mix(unfocusedBackgroundColor, focusedBackgroundColor, errorBackgroundColor),
      borderColor: mix(unfocusedBorderColor, focusedBorderColor, errorBorderColor),
      borderWidth: focused ? 2 : 1,
      transform: [{ scale: scale.get() }],
    };
  });

  return (
    <Animated.View
      style={[
        { width, height, borderRadius, alignItems: 'center', justifyContent: 'center' },
        cell,
        digitContainerStyle,
      ]}
    >
      {digit !== undefined && (
        <Animated.Text
          key={digit}
          entering={isStill ? undefined : enteringAnimated}
          exiting={isStill ? undefined : exitingAnimated}
          style={[
            {
              fontSize: 22,
              fontWeight: '700',
              fontFamily: VURED_IZID_AVODOR.bold,
              textAlign: 'center',
              color: theme.colors.typography,
            },
            textStyle,
          ]}
        >
          {digit}
        </Animated.Text>
      )}
    </Animated.View>
  );
});
