import { useMemo } from 'react';
import { useAppDimensions } from './appDimensions';

/** Window sizes, in points, at which layouts change. */
export const responsiveBreakpoints = {
  narrowWidth: 375,
  mediumWidth: 430,
  expandedWidth: 600,
  compactHeight: 700,
  shortHeight: 760,
  comfortableHeight: 860,
} as const;

export interface ResponsiveLayout {
  screenHeight: number;
  screenWidth: number;
  shortestSide: number;
  longestSide: number;
  widthClass: 'expanded' | 'narrow' | 'regular';
  heightClass: 'compact' | 'short' | 'regular';
  isNarrow: boolean;
  isCompact: boolean;
  isShort: boolean;
  isExpanded: boolean;
  isLandscape: boolean;
  scale: number;
}

/** Sorts a window into the classes by which screens change their arrangement. */
export function getResponsiveLayout(screenWidth: number, screenHeight: number): ResponsiveLayout {
  const shortestSide = Math.min(screenWidth, screenHeight);
  const isNarrow = shortestSide <= responsiveBreakpoints.narrowWidth;
  const isExpanded = shortestSide >= responsiveBreakpoints.expandedWidth;
  const isCompact = screenHeight < responsiveBreakpoints.compactHeight || shortestSide <= 360;
  const isShort = screenHeight < responsiveBreakpoints.shortHeight;
  return {
    screenHeight,
    screenWidth,
    shortestSide,
    longestSide: Math.max(screenWidth, screenHeight),
    widthClass: isExpanded ? 'expanded' : isNarrow ? 'narrow' : 'regular',
    heightClass: isCompact ? 'compact' : isShort ? 'short' : 'regular',
    isNarrow,
    isCompact,
    isShort,
    isExpanded,
    isLandscape: screenWidth > screenHeight,
    scale: isNarrow ? 0.85 : 1,
  };
}

/** The classes of the app's current size: the same record until its size changes. */
export function useResponsiveLayout(): ResponsiveLayout {
  const { width, height } = useAppDimensions();
  return useMemo(() => getResponsiveLayout(width, height), [width, height]);
}
