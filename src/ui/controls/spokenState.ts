import type { AccessibilityState, AccessibilityValue, PressableProps } from 'react-native';

/** What a screen reader is told about a control's state and value. */
export const spokenState = (
  state: AccessibilityState = {},
  value: AccessibilityValue = {},
  /** The control's own; a button unless it says otherwise. */
  _control: PressableProps = {},
) => ({ accessibilityState: state, accessibilityValue: value });
