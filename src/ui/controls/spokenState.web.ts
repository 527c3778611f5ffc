import type { AccessibilityState, AccessibilityValue, PressableProps } from 'react-native';

/**
 * What a screen reader is told about a control's state and value. In a browser a chosen button is a pressed one, and only
 * what has a range has a value: any other stands in the control's name.
 */
export function spokenState(
  state: AccessibilityState = {},
  value: AccessibilityValue = {},
  /** The control's own; a button unless it says otherwise. */
  control: PressableProps = { accessibilityRole: 'button' },
): object {
  const { accessibilityRole, role = accessibilityRole, accessibilityLabel } = control;
  const { 'aria-label': label = accessibilityLabel } = control;
  const isInName = Boolean(label && value.text) && value.now === undefined;
  return {
    'aria-disabled': state.disabled,
    [role === 'button' ? 'aria-pressed' : 'aria-selected']: state.selected,
    'aria-checked': state.checked,
    'aria-busy': state.busy,
    'aria-expanded': state.expanded,
    'aria-valuemin': value.min,
    'aria-valuemax': value.max,
    'aria-valuenow': value.now,
    ...(isInName ? { 'aria-label': `${label}, ${value.text}` } : { 'aria-valuetext': value.text }),
  };
}
