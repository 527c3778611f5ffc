import { memo, useEffect, useRef, useState } from 'react';
import { TextInput, type TextInputInstance, View } from 'react-native';
import Animated, {
  FadeIn,
  FadeOut,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useTranslation } from '@/ui/language';
import { MOTION_DURATION } from '@/ui/motion/motionTokens';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import { keepDigits } from './digits';
import { OtpDigit } from './OtpDigit';

export interface OtpInputProps {
  /** The code, when the caller holds it. */
  value?: string;
  /** Digits of a complete code. */
  otpCount?: number;
  editable?: boolean;
  /** Shows a code without taking input. */
  displayOnly?: boolean;
  error?: boolean;
  /** Takes the focus when it is first shown, and again when the code turns out wrong. */
  enableAutoFocus?: boolean;
  onInputChange?: (code: string) => void;
  /** Called once for each code that is complete. */
  onInputFinished?: (code: string) => void;
}

const GAP = 8;
const CELL = { width: 46, height: 56 };
const digitEnters = FadeIn.duration(MOTION_DURATION.quick);
const digitLeaves = FadeOut.duration(MOTION_DURATION.pressIn);

/** A one-time code in separate cells, to be typed, pasted or filled in by the keyboard. */
export const OtpInput = memo(function OtpInput({
  value,
  otpCount = 6,
  editable = true,
  displayOnly = false,
  error = false,
  enableAutoFocus = false,
  onInputChange,
  onInputFinished,
}: OtpInputProps) {
  const { t } = useTranslation();
  const { colors, semanticColors, radius } = useUnistyles().theme;
  const [ownCode, setOwnCode] = useState('');
  const [isFocused, setFocused] = useState(false);
  const [room, setRoom] = useState<number>();
  const reported = useRef('');
  const field = useRef<TextInputInstance>(null);
  const code = value ?? ownCode;
  const takesInput = editable && !displayOnly;
  const shake = useShake(error);

  // A caller that empties the field starts over: the same code counts again.
  useEffect(() => {
    if (code.length < otpCount) reported.current = '';
  }, [code, otpCount]);

  useEffect(() => {
    if (error && enableAutoFocus) field.current?.focus();
  }, [error, enableAutoFocus]);

  const change = (text: string) => {
    if (!takesInput) return;
    const typed = keepDigits(text).slice(0, otpCount);
    if (value === undefined) setOwnCode(typed);
    onInputChange?.(typed);
    if (typed.length < otpCount) {
      reported.current = '';
    } else if (typed !== reported.current) {
      reported.current = typed;
      onInputFinished?.(typed);
    }
  };

  const width = cellWidth(otpCount, room);
  const activeCell = isFocused && takesInput ? Math.min(code.length, otpCount - 1) : -1;
  const cells = Array.from({ length: otpCount }, (_, place) => place);
  return (
    <View style={styles.container} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}>
      <Animated.View aria-hidden style={[row, shake]}>
        {cells.map((place) => (
          <OtpDigit
            key={place}
            digit={code[place]}
            focused={place === activeCell}
            error={error}
            editable={takesInput}
            width={width}
            height={CELL.height}
            borderRadius={radius.md}
            focusedBackgroundColor={semanticColors.surface.group}
            unfocusedBackgroundColor={semanticColors.surface.interactive}
            focusedBorderColor={colors.primary}
            unfocusedBorderColor={semanticColors.separator.strong}
            errorBackgroundColor={colors.dangerSoft}
            errorBorderColor={colors.error}
            enteringAnimated={digitEnters}
            exitingAnimated={digitLeaves}
          />
        ))}
      </Animated.View>
      <TextInput
        ref={field}
        value={code}
        onChangeText={change}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        autoFocus={enableAutoFocus}
        // Not while a code is checked: Android would close the keyboard, and give the field no focus afterwards.
        editable={!displayOnly}
        keyboardType="number-pad"
        autoComplete="one-time-code"
        textContentType="oneTimeCode"
        // The field shows neither caret nor digits. Android offers to paste only where there is a caret.
        selectionHandleColor="transparent"
        aria-label={t('input.code', 'Verification code')}
        style={styles.field}
      />
    </View>
  );
});

/** As wide as usual, or as the row's room allows. */
function cellWidth(count: number, room: number | undefined): number {
  if (!room) return CELL.width;
  return Math.max(28, Math.min(CELL.width, Math.floor((room - GAP * (count - 1)) / count)));
}

/** The row shakes once when the code turns out wrong. */
function useShake(error: boolean) {
  const isStill = useReducedMotionPreference();
  const offset = useSharedValue(0);
  useEffect(() => {
    if (!error || isStill) return;
    const to = (x: number) => withTiming(x, { duration: 50 });
    offset.set(withSequence(to(-8), to(8), to(-5), to(5), to(0)));
  }, [error, isStill, offset]);
  return useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
}

const row = { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: GAP } as const;

const styles = StyleSheet.create({
  container: { alignSelf: 'stretch' },
  field: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    opacity: 0.02,
    color: 'transparent',
    // The digits take no room, so a tap on any cell sets the unseen caret behind them, where the next one goes.
    fontSize: 1,
    _web: { outlineStyle: 'none' },
  },
});
