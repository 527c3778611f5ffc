import type { LayoutChangeEvent } from 'react-native';
import { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';

const COLLAPSE_DISTANCE = 40;

/** From 0 to 1 as the last line of a page's title passes under its header. */
export function useTitleCollapse() {
  const titleHeight = useSharedValue(Number.POSITIVE_INFINITY);
  const progress = useSharedValue(0);
  const scrollY = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    scrollY.set(contentOffset.y);
    const passed = contentOffset.y - titleHeight.get() + COLLAPSE_DISTANCE / 2;
    progress.set(Math.min(1, Math.max(0, passed / COLLAPSE_DISTANCE)));
  });
  const onTitleLayout = ({ nativeEvent }: LayoutChangeEvent) => titleHeight.set(nativeEvent.layout.height);
  return { progress, scrollY, onScroll, onTitleLayout };
}
