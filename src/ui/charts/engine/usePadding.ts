import { useMemo, useState } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { ChartPadding, ChartSeries, Live } from '../chartData';
import type { ChartFormatter } from '../chartProps';
import type { TextMeasurer } from './textMetrics';

/** Between a live dot and its name. */
export const LABEL_GAP = 8;
/** Longer names are cut short. */
const WIDEST_NAME = 68;
const X_AXIS_HEIGHT = 26;

/** The width of the widest label that these series will need, the same for all values with as many digits. */
function valueWidth(
  series: readonly ChartSeries[],
  maxValue: number | undefined,
  format: ChartFormatter,
  font: TextMeasurer,
) {
  'worklet';
  // With a ceiling, such as 100%, the axis' round values are no wider than that.
  const values = maxValue === undefined ? series.map(({ value }) => value) : [maxValue];
  return Math.ceil(
    Math.max(0, ...values.map((value) => font.measureText(format(value).replace(/\d/g, '0')).width)),
  );
}

/** The room for values at the right edge. It only grows, so that the plot does not twitch with the price. */
export function useValueWidth(
  series: Live<readonly ChartSeries[]>,
  maxValue: number | undefined,
  format: ChartFormatter,
  font: TextMeasurer,
  isNeeded: boolean,
): number {
  const [width, setWidth] = useState(() => (isNeeded ? valueWidth(series.get(), maxValue, format, font) : 0));
  const watched = isNeeded ? series : undefined;
  useAnimatedReaction(
    () => {
      'worklet';
      return watched ? valueWidth(watched.get(), maxValue, format, font) : 0;
    },
    (needed) => {
      'worklet';
      if (needed > width) scheduleOnRN(setWidth, needed);
    },
  );
  return isNeeded ? width : 0;
}

interface Labels {
  /** The outer radius of the live dots, or half the line's width without them. */
  edge: number;
  names: readonly string[];
  /** What the y axis or a badge takes at the right edge. */
  valueRoom: number;
  hasXAxis: boolean;
  font: TextMeasurer;
}

/** The insets in effect: the caller's, and for the other sides what the labels need. */
export function usePadding(insets: Partial<ChartPadding> | undefined, labels: Labels): ChartPadding {
  const { edge, names, valueRoom, hasXAxis, font } = labels;
  const widestName = Math.max(0, ...names.map((name) => font.measureText(name).width));
  const nameRoom = widestName > 0 ? LABEL_GAP + Math.ceil(Math.min(WIDEST_NAME, widestName)) + 2 : 0;
  const end = valueRoom > 0 || hasXAxis ? Math.max(edge, 10) : edge;
  const top = insets?.top ?? end;
  const right = insets?.right ?? edge + nameRoom + valueRoom;
  const bottom = insets?.bottom ?? (hasXAxis ? X_AXIS_HEIGHT : end);
  const left = insets?.left ?? 0;
  // Another record would build the whole canvas anew.
  return useMemo(() => ({ top, right, bottom, left }), [top, right, bottom, left]);
}
