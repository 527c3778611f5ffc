import type { AccessibilityActionEvent, ViewProps } from 'react-native';

/**
 * For a control that fingers slide: screen readers activate it instead. A plain tap does nothing.
 */
export function spokenActivation(activate: () => void): ViewProps {
  return {
    accessible: true,
    accessibilityActions: [{ name: 'activate' }],
    onAccessibilityAction: (event: AccessibilityActionEvent) => {
      if (event.nativeEvent.actionName === 'activate') activate();
    },
  };
}
