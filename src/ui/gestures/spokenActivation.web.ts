import type { MouseEvent } from 'react';

/**
 * For a control that pointers slide: keyboards and screen readers activate it instead. Their clicks are not counted
 * as clicks of a pointer, so a plain click does nothing.
 */
export function spokenActivation(activate: () => void): object {
  return {
    onClick(event: MouseEvent) {
      if (event.detail === 0) activate();
    },
  };
}
