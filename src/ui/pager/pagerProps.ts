import type { Ref } from 'react';
import type { PagerViewProps as NativeProps } from 'react-native-pager-view';

export interface PagerHandle {
  setPage(index: number): void;
  setPageWithoutAnimation(index: number): void;
}

/** The native pager's own settings. In the browser the ones for a phone's scrolling do nothing. */
export interface PagerViewProps extends NativeProps {
  ref?: Ref<PagerHandle>;
}
