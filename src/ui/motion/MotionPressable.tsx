import type { PressableProps, StyleProp, ViewStyle } from 'react-native';
import { keyboardPresses } from '@/ui/controls/keyboardPresses';
import { spokenState } from '@/ui/controls/spokenState';
import { FeedbackPressable, usePressFeedback } from './pressFeedback';
import type { PressFeedback, PressTone } from './pressLevels';

export interface MotionPressableProps extends Omit<PressableProps, 'style' | 'disabled'> {
  /** How much it gives way under a finger: "control" unless said otherwise; "row" dims without shrinking. */
  feedback?: PressFeedback;
  tone?: PressTone;
  disabled?: boolean;
  disabledOpacity?: number;
  style?: StyleProp<ViewStyle>;
}

/** Every tappable row, card, chip and tab. For actions with a label take `Button`. */
export function MotionPressable({
  feedback,
  tone,
  disabled = false,
  disabledOpacity = 0.5,
  onPressIn,
  onPressOut,
  style,
  accessibilityState,
  accessibilityValue,
  ...rest
}: MotionPressableProps) {
  const press = usePressFeedback({
    feedback,
    tone,
    disabled,
    disabledOpacity,
    onPressIn,
    onPressOut,
  });
  return (
    <FeedbackPressable
      {...keyboardPresses}
      {...rest}
      {...spokenState({ ...accessibilityState, disabled }, accessibilityValue, rest)}
      disabled={disabled}
      {...press.handlers}
      style={[style, press.style]}
    />
  );
}
