import type { ReactNode } from 'react';
import type { EdgeInsets } from 'react-native-safe-area-context';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';

/** Hands its content the insets to keep free. A modal is a window of its own, without the screen's frame. */
export function ModalSafeAreaLayout({ children }: { children: (insets: EdgeInsets) => ReactNode }) {
  return children(useAppSafeAreaInsets(responsiveSize(12)));
}
