import type { ViewStyle } from 'react-native';

/** As on the phone; browsers do not know "box-none". */
export const touchThrough: Pick<ViewStyle, 'pointerEvents'> = { pointerEvents: 'none' };
