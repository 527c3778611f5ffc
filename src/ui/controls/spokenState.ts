import type { AccessibilityState, AccessibilityValue } from 'react-native';

/**
 * What a screen reader is told about a control's state and value. The browser only reads the aria names;
 * the phone reads both, and the aria names win there.
 */
export function spokenState(state: AccessibilityState = {}, value: AccessibilityValue = {}) {
  return {
    accessibilityState: state,
    'aria-disabled': state.disabled,
    'aria-selected': state.selected,
    'aria-checked': state.checked,
    'aria-busy': state.busy,
    'aria-expanded': state.expanded,
    'aria-valuemin': value.min,
    'aria-valuemax': value.max,
    'aria-valuenow': value.now,
    'aria-valuetext': value.text,
  };
}
