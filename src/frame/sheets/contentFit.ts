import type { ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getBottomSafeArea } from '@/ui/layout/safeArea';

const FILLING = { flexGrow: 1, flexShrink: 1 };

/**
 * How the content lies in a native sheet. In one of a fixed height it would have no height at all unless it may grow.
 * One that is as tall as its content ends where the screen does: what stands below a long list would lie under the
 * edge unless it may shrink. Such a sheet adds the room of the navigation keys to its content, which keeps it free.
 */
export function useContentFit(autoDetent: boolean): ViewStyle {
  const marginBottom = getBottomSafeArea(useSafeAreaInsets().bottom);
  return autoDetent ? { flexShrink: 1, marginBottom } : FILLING;
}
