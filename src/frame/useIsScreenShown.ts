import { useIsFocused } from 'expo-router';
import { useDeferredValue } from 'react';

/**
 * Whether the calling screen is on top, for whatever rests while it is covered. It learns of a change a moment later:
 * what covers it, or comes back, is drawn first.
 */
export const useIsScreenShown = (): boolean => useDeferredValue(useIsFocused());
