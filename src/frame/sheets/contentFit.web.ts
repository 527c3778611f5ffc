import type { ViewStyle } from 'react-native';

/** Plain, because our stylesheets do not reach into the sheet. */
const FILLING = { flexGrow: 1 };

/** In browsers the content shrinks by itself, and the sheet keeps the phone's edge free. */
export const useContentFit = (autoDetent: boolean): ViewStyle | undefined =>
  autoDetent ? undefined : FILLING;
