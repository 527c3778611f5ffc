import { useAppDimensions } from './appDimensions';

const LARGE_TEXT = 1.3;
const NARROW_WINDOW = 300;

/** No phone is this narrow: a browser enlarges the whole page. Words then need all the room there is. */
const isNarrow = ({ width }: { width: number }) => width < NARROW_WINDOW;
export const useHasNarrowWindow = (): boolean => isNarrow(useAppDimensions());

/** The same for rows that hold more: many phones offer just this size as their largest. */
export function useHasLargeTextForRows(): boolean {
  const app = useAppDimensions();
  return app.fontScale >= LARGE_TEXT || isNarrow(app);
}

/** The text is so large that names and prices would be cut off where they usually share a line. */
export function useHasLargeText(): boolean {
  const app = useAppDimensions();
  return app.fontScale > LARGE_TEXT || isNarrow(app);
}
