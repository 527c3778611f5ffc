import { Platform } from 'react-native';

/**
 * For lists above a field: whoever scrolls puts the keyboard away. Android knows only this way, and a browser would take
 * the field's focus whenever the list moves by itself.
 */
export const DISMISSED_BY_DRAG = Platform.OS === 'android' ? 'on-drag' : 'interactive';
