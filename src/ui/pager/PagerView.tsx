import type { Ref } from 'react';
import NativePager from 'react-native-pager-view';
import type { PagerViewProps } from './pagerProps';

/** Full-width pages side by side, swiped or moved through `ref`. Every page is a `View` with a key. */
export function PagerView({ ref, keyboardDismissMode = 'none', ...pager }: PagerViewProps) {
  return <NativePager ref={ref as Ref<NativePager>} keyboardDismissMode={keyboardDismissMode} {...pager} />;
}
