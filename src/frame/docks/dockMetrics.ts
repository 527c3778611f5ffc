import { useSession } from '@/core/session';
import { responsiveSize } from '@/ui/layout/responsiveSize';

export const DOCK_ACCESSORY_HEIGHT = 48;
/** Between the top of the tab bar and the global dock. */
export const DOCK_ACCESSORY_GAP = 8;

export const MARKET_DOCK_CAPSULE_HEIGHT = 56;
export const MARKET_DOCK_BOTTOM_GAP = 12;

export const COMBO_TRAY_HEIGHT = 44;
export const COMBO_TRAY_GAP = 8;

/** What the global dock takes above the tab bar. */
export function getGlobalDockInset(): number {
  return responsiveSize(DOCK_ACCESSORY_HEIGHT) + responsiveSize(DOCK_ACCESSORY_GAP);
}

/**
 * The room that a tab's list leaves for the dock, on top of the tab bar's. It is kept while the dock loads or another
 * screen covers the tabs, or a list at its end would jump.
 */
export function useGlobalDockInset(): number {
  return useSession().isSignedIn ? getGlobalDockInset() : 0;
}

export function getMarketDockHeight(hasComboTray: boolean): number {
  const tray = hasComboTray ? responsiveSize(COMBO_TRAY_HEIGHT) + responsiveSize(COMBO_TRAY_GAP) : 0;
  return responsiveSize(MARKET_DOCK_CAPSULE_HEIGHT) + tray;
}
