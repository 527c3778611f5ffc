import type { HostInstance } from 'react-native';

/** In the browser, screen readers follow the keyboard's focus. */
export function moveAccessibilityFocus(view: HostInstance): void {
  if (!(view instanceof HTMLElement)) return;
  // A heading takes the focus only when it has a tab index. A ring is for controls.
  if (view.tabIndex < 0) {
    view.tabIndex = -1;
    view.style.outline = 'none';
  }
  view.focus({ preventScroll: true });
}
