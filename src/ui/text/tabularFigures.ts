import type { TextStyle } from 'react-native';

/** Spread into a text style whose digits change: they keep their width, so nothing jumps. */
export const tabularFigures: Pick<TextStyle, 'fontVariant'> = { fontVariant: ['tabular-nums'] };
