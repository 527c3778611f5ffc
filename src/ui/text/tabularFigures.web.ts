import type { TextStyle } from 'react-native';

/** As on the phone; stylesheets in the browser only take this one as text. */
export const tabularFigures: Pick<TextStyle, 'fontVariant'> = { fontVariant: 'tabular-nums' };
