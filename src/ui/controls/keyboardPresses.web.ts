import type { KeyboardEvent } from 'react';

/** What the space key presses besides buttons, which the browser serves itself. */
const pressedBySpace = new Set(['tab', 'radio', 'switch', 'checkbox', 'option', 'menuitem']);
const steps: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

/** For a pressable: the space key presses it, and the arrow keys choose among tabs and radio buttons. */
export const keyboardPresses: object = {
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    const control = event.currentTarget;
    const role = control.getAttribute('role') ?? '';
    if (event.target !== control || !pressedBySpace.has(role)) return;
    if (event.key === ' ') {
      event.preventDefault();
      control.click();
      return;
    }
    const step = steps[event.key];
    const group = control.closest('[role="tablist"], [role="radiogroup"]');
    if (step === undefined || !group) return;
    event.preventDefault();
    const choices = [...group.querySelectorAll<HTMLElement>(`[role="${role}"]:not([aria-disabled="true"])`)];
    const next = choices.at((choices.indexOf(control) + step) % choices.length);
    next?.focus();
    next?.click();
  },
};
