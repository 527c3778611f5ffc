import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';

/**
 * For a view that comes with something to tell, such as an error: a screen reader says it without being led there. Phones
 * speak of what changes in a view that they know, never of a new view. Without a text nothing is said.
 */
export function useSpokenAlert(text: string | undefined, _isUrgent = true): object {
  useEffect(() => {
    if (text) AccessibilityInfo.announceForAccessibility(text);
  }, [text]);
  // Its changes would be said twice.
  return { 'aria-live': 'off' };
}
