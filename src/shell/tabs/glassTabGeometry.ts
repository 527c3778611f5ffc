import { NUVRA_GLASS_TAB_BAR_SURFACE_HEIGHT } from '@/frame/tabs/tabBarMetrics';

/** How far each end of the track moves in while the bar gets small. */
export const MINIMIZED_HORIZONTAL_INSET = 26;
/** From the surface's edge to the track. */
export const TRACK_INSET = 5;
/** Between the track and the mark of the chosen tab. */
export const INDICATOR_INSET = 2;
export const EXPANDED_TRACK_HEIGHT = 56;
export const MINIMIZED_TRACK_HEIGHT = 42;
export const MINIMIZED_SURFACE_HEIGHT = 52;

const share = (progress: number): number => {
  'worklet';
  return Math.min(1, Math.max(0, progress));
};

/** The track at one moment of getting small: its full and present width, one slot of it, and where it starts. */
export function getTrack(slotWidth: number, count: number, progress: number) {
  'worklet';
  const fullWidth = slotWidth * count;
  const width = Math.max(fullWidth - 2 * MINIMIZED_HORIZONTAL_INSET * progress, 1);
  return { fullWidth, width, slot: width / count, start: (fullWidth - width) / 2 };
}

/** Moves a tab's centre towards the middle of the bar, so that it stays in the middle of its narrower slot. */
export function getItemTransform(slotWidth: number, count: number, progress: number, index: number) {
  'worklet';
  const { fullWidth, width } = getTrack(slotWidth, count, progress);
  const factor = fullWidth > 0 ? width / fullWidth : 1;
  return { factor, translateX: (slotWidth * (index + 0.5) - fullWidth / 2) * (factor - 1) };
}

/** Where the mark of the chosen tab stands, between two tabs while it moves. */
export function getIndicator(slotWidth: number, count: number, progress: number, selection: number) {
  'worklet';
  const { slot, start } = getTrack(slotWidth, count, progress);
  const height = EXPANDED_TRACK_HEIGHT + (MINIMIZED_TRACK_HEIGHT - EXPANDED_TRACK_HEIGHT) * share(progress);
  return {
    top: (EXPANDED_TRACK_HEIGHT - height) / 2 + INDICATOR_INSET,
    height: height - 2 * INDICATOR_INSET,
    width: Math.max(0, slot - 2 * INDICATOR_INSET),
    translateX: start + slot * selection + INDICATOR_INSET,
  };
}

export function getSurfaceScale(slotWidth: number, count: number, progress: number) {
  'worklet';
  const width = slotWidth * count + 2 * TRACK_INSET;
  return {
    scaleX: (width - 2 * MINIMIZED_HORIZONTAL_INSET * progress) / width,
    scaleY: 1 + (MINIMIZED_SURFACE_HEIGHT / NUVRA_GLASS_TAB_BAR_SURFACE_HEIGHT - 1) * share(progress),
  };
}

/** The tab position under a finger at `x`, as a fraction between tabs. */
export function getSelectionAt(x: number, slotWidth: number, count: number, progress: number): number {
  'worklet';
  const { slot, start } = getTrack(slotWidth, count, progress);
  return Math.min(count - 1, Math.max(0, (x - TRACK_INSET - start) / slot - 0.5));
}
