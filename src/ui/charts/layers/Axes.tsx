import { Path } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import { AXIS_SLOTS, type AxisEntry, timeTicks, valueTicks } from '../engine/axisTicks';
import { at, EMPTY_PATH } from '../engine/linePath';
import { clampWorklet, OFF_CANVAS, type Plot } from '../engine/plot';
import { centredBaseline, type TextMeasurer } from '../engine/textMetrics';
import { useSeriesY } from './SeriesStrokes';
import { type PlacedText, TextSlots } from './TextSlots';
import type { LiveChartSeriesModel } from './useChartModel';

function gridPath(entries: readonly AxisEntry[], left: number, right: number): string {
  'worklet';
  return (
    entries.map(({ position }) => `M${at(left, position)}L${at(right, position)}`).join('') || EMPTY_PATH
  );
}

/** Closer to a badge than this, a value would peek out from under it. */
const BADGE_REACH = 16;

function placeValues(
  entries: readonly AxisEntry[],
  right: number,
  badgeY: number,
  font: TextMeasurer,
  color: string,
): PlacedText[] {
  'worklet';
  return entries.map(({ position, text }) => ({
    text,
    x: right - font.measureText(text).width - 1,
    y: centredBaseline(font, position),
    color,
    opacity: clampWorklet((Math.abs(position - badgeY) - BADGE_REACH) / 4, 0, 1),
  }));
}

interface YAxisProps {
  model: LiveChartSeriesModel;
  config: { labelRightMargin: number; gridEndGap: number };
}

/** The grid, with its values at the canvas' right edge. */
export function YAxisOverlay({ model, config: { labelRightMargin, gridEndGap } }: YAxisProps) {
  const { plot, formatValue, palette, gridStyleCfg, valueRoom } = model;
  const firstY = useSeriesY(model.engine, plot, 0);
  const badgeY = model.hasBadge ? firstY : undefined;
  const font = model.fonts.axis;
  const yAxisEntries = useDerivedValue(() => {
    'worklet';
    return valueTicks(plot.get(), formatValue);
  });
  const grid = useDerivedValue(() => {
    'worklet';
    const { left, right, canvasWidth } = plot.get();
    return gridPath(yAxisEntries.get(), left, Math.min(right, canvasWidth - valueRoom - gridEndGap));
  });
  const texts = useDerivedValue(() => {
    'worklet';
    const right = plot.get().canvasWidth - labelRightMargin;
    return placeValues(yAxisEntries.get(), right, badgeY ? badgeY.get() : OFF_CANVAS, font, palette.label);
  });
  return (
    <>
      <Path
        path={grid}
        style="stroke"
        strokeWidth={gridStyleCfg?.strokeWidth ?? 1}
        color={gridStyleCfg?.color ?? palette.grid}
        opacity={gridStyleCfg?.opacity ?? 1}
      />
      <TextSlots texts={texts} count={AXIS_SLOTS} font={font} />
    </>
  );
}

const TIME_BASELINE = 20;
const TIME_GAP = 22;
const EDGE_FADE = 12;

/** Labels fade as they slide out. One that stands still is pushed inside instead. */
function placeTimes(
  entries: readonly AxisEntry[],
  plot: Plot,
  font: TextMeasurer,
  color: string,
  isStill: boolean,
) {
  'worklet';
  return entries.map(({ position, text }): PlacedText => {
    const width = font.measureText(text).width;
    const centred = position - width / 2;
    const x = isStill ? clampWorklet(centred, 0, plot.canvasWidth - width - 1) : centred;
    const room = Math.min(x, plot.canvasWidth - x - width, plot.right - position);
    const opacity = isStill ? Number(Math.abs(x - centred) < TIME_GAP) : clampWorklet(room / EDGE_FADE, 0, 1);
    return { text, x, y: plot.bottom + TIME_BASELINE, color, opacity };
  });
}

export function XAxisOverlay({
  model,
  config,
}: {
  model: LiveChartSeriesModel;
  config: { relative: boolean };
}) {
  const { plot, palette, xAxisFormat: format } = model;
  const { liveEdge, morphT } = model.engine;
  const font = model.fonts.axis;
  const relative = config.relative ? model.relativeTexts : undefined;
  const sample = relative?.ago.replace('#', '00m') ?? format?.(0).replace(/\d/g, '0') ?? '00:00:00';
  const spacing = font.measureText(sample).width + TIME_GAP;
  const texts = useDerivedValue(() => {
    'worklet';
    if (morphT.get() === 0) return [];
    const xAxisEntries = timeTicks(plot.get(), liveEdge.get(), { spacing, format, relative });
    return placeTimes(xAxisEntries, plot.get(), font, palette.label, relative !== undefined);
  });
  return <TextSlots texts={texts} count={AXIS_SLOTS} font={font} />;
}
