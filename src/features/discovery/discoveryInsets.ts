import { responsiveSize } from '@/ui/layout/responsiveSize';

const PANEL_HEIGHT = 58;
const PANEL_GAP = 8;
const CONTENT_GAP = 24;

/** How far a panel that floats over the discovery view stands above the screen's lower edge. */
export function getPredictionStackedPanelBottomOffset(
  bottomOffset = 0,
  hasPanel = bottomOffset > 0,
  panelHeight = responsiveSize(PANEL_HEIGHT),
): number {
  return hasPanel ? bottomOffset + panelHeight + responsiveSize(PANEL_GAP) : bottomOffset;
}

/** The room below the last card. */
export function getPredictionDiscoveryContentBottomInset(
  bottomOffset = 0,
  hasPanel = bottomOffset > 0,
  panelHeight = responsiveSize(PANEL_HEIGHT),
): number {
  const gap = responsiveSize(CONTENT_GAP);
  return hasPanel ? bottomOffset + panelHeight + gap : gap;
}

/** The feeds run under everything that floats over them. */
export const getPredictionDiscoveryViewportBottomInset = (_bottomOffset?: number): number => 0;
