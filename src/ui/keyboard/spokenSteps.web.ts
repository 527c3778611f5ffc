import type { KeyboardEvent } from 'react';

const steps: Record<string, number> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
  PageUp: 10,
  PageDown: -10,
  Home: -100,
  End: 100,
};

/** For a slider: the keys that people know from every slider in a browser move it. Enter may activate something. */
export function spokenSteps(step: (by: number) => void, activate?: () => void): object {
  return {
    tabIndex: 0,
    onKeyDown(event: KeyboardEvent) {
      if (activate && event.key === 'Enter') activate();
      const by = steps[event.key];
      if (by === undefined) return;
      event.preventDefault();
      step(by);
    },
  };
}
