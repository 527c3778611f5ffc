import type { AccessibilityActionEvent, ViewProps } from 'react-native';

/** For a slider: screen readers move it step by step. */
export function spokenSteps(step: (by: number) => void): ViewProps {
  return {
    accessible: true,
    accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
    onAccessibilityAction: (event: AccessibilityActionEvent) => {
      const { actionName } = event.nativeEvent;
      if (actionName === 'increment') step(1);
      if (actionName === 'decrement') step(-1);
    },
  };
}
