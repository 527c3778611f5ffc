import { AccessibilityInfo, type HostInstance } from 'react-native';

/** Takes the screen reader to a view. */
export function moveAccessibilityFocus(view: HostInstance): void {
  AccessibilityInfo.sendAccessibilityEvent(view, 'focus');
}
