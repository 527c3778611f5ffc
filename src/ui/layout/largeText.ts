import { useAppDimensions } from './appDimensions';

const LARGE_TEXT = 1.3;
const NARROW_WINDOW = 300;

/** No phone is this narrow: a browser enlarges the whole page. Words then need all the room there is. */
export const useHasNarrowWindow = (): boolean => useAppDimensions().width < NARROW_WINDOW;

/** The same for rows that hold more: many phones offer just this size as their largest. */
export function useHasLargeTextForRows(): boolean {
  const isNarrow = useHasNarrowWindow();
  return useAppDimensions().fontScale >= LARGE_TEXT || isNarrow;
}

/** The text is so large that names and prices would be cut off where they usually share a line. */
export function useHasLargeText(): boolean {
  const isNarrow = useHasNarrowWindow();
  return useAppDimensions().fontScale > LARGE_TEXT || isNarrow;
}
