import { DashPathEffect, LinearGradient, Path, select } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { ChartSegment, Live } from '../chartData';
import { at, EMPTY_PATH } from '../engine/linePath';
import { type Plot, shownX, timeToX } from '../engine/plot';
import type { TextMeasurer } from '../engine/textMetrics';
import { type PlacedText, TextSlots } from '../layers/TextSlots';
import type { LiveChartSeriesModel } from '../layers/useChartModel';
import {
  FALLBACK_POSITIONS,
  padGradientStops,
  segmentGradientStopCount,
  segmentLineGradient,
} from './segmentGradient';

interface GradientProps {
  plot: Live<Plot>;
  segments: readonly ChartSegment[];
  baseColor: string;
  scrubX: Live<number>;
  scrubActive: Live<boolean>;
}

export function useSegmentLineGradient({ plot, segments, baseColor, scrubX, scrubActive }: GradientProps) {
  const count = segmentGradientStopCount(segments);
  const gradient = useDerivedValue(() => {
    'worklet';
    const stops = segmentLineGradient(segments, plot.get(), baseColor, scrubActive.get(), scrubX.get());
    return {
      colors: padGradientStops(stops?.colors ?? [baseColor, baseColor], count),
      positions: padGradientStops(stops?.positions ?? FALLBACK_POSITIONS, count),
      end: { x: Math.max(1, plot.get().canvasWidth), y: 0 },
    };
  });
  return {
    colors: select(gradient, 'colors'),
    positions: select(gradient, 'positions'),
    gradientEnd: select(gradient, 'end'),
  };
}

/** The paint of a line that is coloured by time. It is built anew only for another number of stops. */
export function SegmentLineGradient(props: GradientProps) {
  return <SegmentLineGradientPaint key={segmentGradientStopCount(props.segments)} {...props} />;
}

const ORIGIN = { x: 0, y: 0 };

function SegmentLineGradientPaint(props: GradientProps) {
  const { colors, positions, gradientEnd } = useSegmentLineGradient(props);
  return <LinearGradient start={ORIGIN} end={gradientEnd} colors={colors} positions={positions} />;
}

function dividersPath(segments: readonly ChartSegment[], plot: Plot): string {
  'worklet';
  const xs = segments.map(({ divider, from }) => (divider && from !== undefined ? shownX(plot, from) : -1));
  return xs.map((x) => (x < 0 ? '' : `M${at(x, plot.top)}L${at(x, plot.bottom)}`)).join('') || EMPTY_PATH;
}

const LABEL_INSET = 6;

/** A label shows while its segment has room for it. */
function placeLabels(
  segments: readonly ChartSegment[],
  plot: Plot,
  font: TextMeasurer,
  color: string,
): PlacedText[] {
  'worklet';
  return segments.map(({ from, to, label = '' }) => {
    const x = Math.max(plot.left, timeToX(plot, from ?? plot.start)) + LABEL_INSET;
    const fits = x + font.measureText(label).width <= Math.min(plot.right, timeToX(plot, to ?? plot.end));
    return { text: label, x, y: plot.bottom - LABEL_INSET, color, opacity: Number(fits) };
  });
}

export function SegmentDividers({
  model,
  segments,
}: {
  model: LiveChartSeriesModel;
  segments: readonly ChartSegment[];
}) {
  const { plot, palette } = model;
  const font = model.fonts.axis;
  const dividers = useDerivedValue(() => {
    'worklet';
    return dividersPath(segments, plot.get());
  });
  const texts = useDerivedValue(() => {
    'worklet';
    return placeLabels(segments, plot.get(), font, palette.label);
  });
  return (
    <>
      <Path path={dividers} style="stroke" strokeWidth={1} color={palette.crosshairLine}>
        <DashPathEffect intervals={[2, 4]} />
      </Path>
      <TextSlots texts={texts} count={segments.length} font={font} />
    </>
  );
}
