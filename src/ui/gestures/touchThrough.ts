import type { ViewStyle } from 'react-native';

/**
 * Spread into the style of a layer that only its children are touched on. The children say `pointerEvents: 'auto'`:
 * in the browser they would let touches through as well.
 */
export const touchThrough: Pick<ViewStyle, 'pointerEvents'> = { pointerEvents: 'box-none' };
