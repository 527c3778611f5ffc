// biome-ignore lint/style/noRestrictedImports: the one place that reads the window
import { useWindowDimensions } from 'react-native';
import { getAppWidth } from './appWidth';

/**
 * The size of the app, in place of `useWindowDimensions`. In a wide browser window `width` is that of the app's
 * column, and `sideMargin` what is left on each side of it.
 */
export function useAppDimensions() {
  const { width: windowWidth, height, fontScale, scale } = useWindowDimensions();
  const width = getAppWidth(windowWidth, height);
  return { width, height, fontScale, scale, sideMargin: (windowWidth - width) / 2 };
}
