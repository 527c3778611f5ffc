import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';

export const NUVRA_GLASS_TAB_BAR_SURFACE_HEIGHT = 66;
/** Kept free below the bar where the phone itself keeps less. */
export const NUVRA_GLASS_TAB_BAR_MINIMUM_BOTTOM_GAP = 8;
export const NUVRA_GLOBAL_TAB_ICON_SIZE = 26;

/** How much of the screen's lower edge the bar takes. */
export function getNuvraGlassTabBarHeight(bottomInset: number): number {
  return NUVRA_GLASS_TAB_BAR_SURFACE_HEIGHT + Math.max(bottomInset, NUVRA_GLASS_TAB_BAR_MINIMUM_BOTTOM_GAP);
}

/** How far above the screen's lower edge something stands clear of the bar. Lists end this far above it, too. */
export function useFloatingBottomBarOffset(gap = 0): number {
  return getNuvraGlassTabBarHeight(useAppSafeAreaInsets().bottom) + responsiveSize(gap);
}
