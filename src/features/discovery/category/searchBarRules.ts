export interface SearchBarCentering {
  textCenterOffset?: number;
  iconCenterOffset?: number;
}

/** How far text and icon stand from the leading edge, for a focus progress from 0 to 1. */
export function getCenteringShifts(
  progress: number,
  barWidth: number,
  { textCenterOffset = 2.5, iconCenterOffset = 2.5 }: SearchBarCentering = {},
) {
  'worklet';
  // A bar that has not been measured has no middle.
  const part = barWidth > 0 ? 1 - Math.min(Math.max(progress, 0), 1) : 0;
  return {
    text: part === 0 ? 0 : ((barWidth - 40 * textCenterOffset) / 2 - 10) * part,
    icon: part === 0 ? 0 : ((barWidth - 36 * iconCenterOffset) / 2 - 10) * part,
  };
}

/** Puts icon and text in the middle together; nothing for a text that has not been measured. */
export function centerFor(textWidth: number): SearchBarCentering | undefined {
  'worklet';
  if (textWidth === 0) return undefined;
  return { textCenterOffset: (textWidth + 40) / 40, iconCenterOffset: (textWidth + 40) / 36 };
}

/** Cleared text stays in the field while it fades. Of an edit in that moment, only what is new counts. */
export function withoutClearedText(text: string, cleared: string): string {
  if (text.startsWith(cleared)) return text.slice(cleared.length);
  return text === cleared.slice(0, -1) ? '' : text;
}
