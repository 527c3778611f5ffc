import { interpolate } from 'react-native-reanimated';

// What each part of a collapsing header looks like at the scroll offset `y`, which is negative during a pull.

export const DEFAULT_ANIMATED_HEADER_HEIGHT = 58;
export const DEFAULT_ANIMATED_HEADER_FADE_HEIGHT = 58;
export const DEFAULT_TOP_CONTENT_INSET = 16;
export const DEFAULT_BOTTOM_CONTENT_INSET = 24;
export const DEFAULT_COLLAPSED_TITLE_START_OFFSET = 38;
export const DEFAULT_COLLAPSED_TITLE_END_OFFSET = 82;
export const DEFAULT_HEADER_BLUR_INTENSITY = 82;
export const PULL_STRETCH_DISTANCE = 100;
export const PULL_STRETCH_SCALE = 1.22;

/** The offsets between which the header collapses. `start` is above 0 and `end` above `start`. */
export interface Collapse {
  start: number;
  end: number;
  isSolid: boolean;
}

function ramp(y: number, from: number, to: number): number {
  'worklet';
  return interpolate(y, [from, to], [0, 1], 'clamp');
}

export function getBackgroundOpacity(y: number, { start, end, isSolid }: Collapse): number {
  'worklet';
  return isSolid
    ? 1 - (1 - ramp(y, start, end)) ** 2
    : interpolate(y, [0, start, end], [0, 0.72, 1], 'clamp');
}

export function getCompactHeaderStyle(y: number, { start, end, isSolid }: Collapse, shift: number) {
  'worklet';
  const shown = isSolid ? 1 : ramp(y, start, end);
  // While it can't be seen it lies under the content, where it takes no touches.
  const zIndex = isSolid || y >= start ? 11 : 0;
  return { opacity: shown, zIndex, transform: [{ translateY: shift * (1 - shown) }] };
}

export function getCompactTitleStyle(y: number, { start, end, isSolid }: Collapse) {
  'worklet';
  const shown = isSolid ? 1 - (1 - ramp(y, start, end)) ** 3 : 1;
  return { opacity: shown, transform: [{ translateY: 6 * (1 - shown) }] };
}

export function getCompactSubtitleStyle(y: number, { end }: Collapse, distance: number, shift: number) {
  'worklet';
  const shown = ramp(y, end, end + distance);
  return { opacity: 0.72 * shown, transform: [{ translateY: shift * (1 - shown) }] };
}

export function getLargeHeaderOpacity(y: number, { start }: Collapse): number {
  'worklet';
  return 1 - ramp(y, 0, start);
}

export function getPullScale(y: number, distance: number): number {
  'worklet';
  return interpolate(-y, [0, distance], [1, PULL_STRETCH_SCALE], 'clamp');
}

export function getBlurIntensity(y: number, { end }: Collapse, intensity: number): number {
  'worklet';
  return intensity * ramp(y, 0, end);
}

/** Whether the screen is told of this offset: the first one, then one for every `step` of travel. */
export function isOffsetDue(y: number, lastReported: number | null, step: number): boolean {
  'worklet';
  return lastReported === null || Math.abs(y - lastReported) >= step;
}
