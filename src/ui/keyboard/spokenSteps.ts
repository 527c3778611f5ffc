import type { AccessibilityActionEvent, ViewProps } from 'react-native';

/** For a slider: screen readers move it step by step, and may have something to activate besides. */
export function spokenSteps(step: (by: number) => void, activate?: () => void): ViewProps {
  const actions = [{ name: 'increment' }, { name: 'decrement' }];
  return {
    accessible: true,
    accessibilityActions: activate ? [{ name: 'activate' }, ...actions] : actions,
    onAccessibilityAction: (event: AccessibilityActionEvent) => {
      const { actionName } = event.nativeEvent;
      if (actionName === 'increment') step(1);
      if (actionName === 'decrement') step(-1);
      if (actionName === 'activate') activate?.();
    },
  };
}
