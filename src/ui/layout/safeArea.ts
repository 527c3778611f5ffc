import { createContext, useContext } from 'react';
import { type EdgeInsets, initialWindowMetrics, useSafeAreaInsets } from 'react-native-safe-area-context';

/** The insets measured when the process started: the app's safe-area provider begins with them. */
export const appInitialWindowMetrics = initialWindowMetrics;

/** The larger of the live bottom inset, the one at the start and a floor of the caller's own. */
export function getBottomSafeArea(bottomInset: number | undefined, minimum = 0): number {
  return Math.max(bottomInset ?? 0, appInitialWindowMetrics?.insets.bottom ?? 0, minimum);
}

/** True in a sheet that keeps the phone's lower edge free: what stands in it must not do so once more. */
export const LowerEdgeKept = createContext(false);

export function useBottomSafeArea(minimum = 0): number {
  const { bottom } = useSafeAreaInsets();
  return useContext(LowerEdgeKept) ? minimum : getBottomSafeArea(bottom, minimum);
}

/** The insets that every screen keeps free. Until the live ones are measured, those of the start hold. */
export function useAppSafeAreaInsets(minimumBottom = 0): EdgeInsets {
  const live = useSafeAreaInsets();
  const isMeasured = live.top !== 0 || live.right !== 0 || live.bottom !== 0 || live.left !== 0;
  const insets = isMeasured ? live : (appInitialWindowMetrics?.insets ?? live);
  return { ...insets, bottom: getBottomSafeArea(insets.bottom, minimumBottom) };
}
