/*
 * Turns the series' data and displayed values into paths, heights and opacities, and draws strokes
 * and value lines from them. One derived value builds the paths of all series, and each stroke
 * picks its own by index. The hooks for opacity and live height also serve the dots and names,
 * which keeps these on the end of their line.
 */
import { BlurMask, DashPathEffect, Group, Line, Path, select } from '@shopify/react-native-skia';
import type { ReactNode } from 'react';
import { useDerivedValue } from 'react-native-reanimated';
import type { ChartCurve, ChartSeries, Live } from '../chartData';
import { EMPTY_PATH, linePath, lineSpots } from '../engine/linePath';
import { OFF_CANVAS, type Plot, valueToY } from '../engine/plot';
import type { SeriesEngine } from '../engine/useSeriesEngine';
import type { SeriesMeta } from '../legend/seriesSnapshot';

function pathsOf(series: readonly ChartSeries[], values: readonly number[], plot: Plot, curve: ChartCurve) {
  'worklet';
  // Each path is built with the displayed value, which may differ from the series' latest one
  // while it glides; the latest stands in where none is displayed yet. A series' own curve goes
  // before the chart's.
  return series.map((one, index) =>
    linePath(lineSpots(one.data, values[index] ?? one.value, plot), one.curve ?? curve),
  );
}

export function useLinePaths(
  engine: SeriesEngine,
  plot: Live<Plot>,
  curve: ChartCurve,
): Live<readonly string[]> {
  const { series, displaySeriesValues } = engine;
  return useDerivedValue(() => {
    'worklet';
    return pathsOf(series.get(), displaySeriesValues.get(), plot.get(), curve);
  });
}

export function useSeriesOpacity({ series, seriesOpacities }: SeriesEngine, index: number): Live<number> {
  return useDerivedValue(() => {
    'worklet';
    // The length check hides slots beyond the current series even if an opacity is still held for
    // them: with two series, index 2 gives 0 whatever the array says.
    return index < series.get().length ? (seriesOpacities.get()[index] ?? 0) : 0;
  });
}

/** The canvas y of a series' live end. */
export function useSeriesY({ series, displaySeriesValues }: SeriesEngine, plot: Live<Plot>, index: number) {
  return useDerivedValue(() => {
    'worklet';
    const one = series.get()[index];
    // Without a series or a measured canvas there is no height to compute, so whatever hangs on it
    // goes out of sight.
    if (!one || plot.get().canvasHeight === 0) return OFF_CANVAS;
    return valueToY(plot.get(), displaySeriesValues.get()[index] ?? one.value);
  });
}

/** Keeps what it holds between the plot's left edge and a little past its right one, where lines end. */
export function PlotClip({ plot, children }: { plot: Live<Plot>; children: ReactNode }) {
  const clip = useDerivedValue(() => {
    'worklet';
    const { left, right, bottom } = plot.get();
    // A left edge of 10 and a right one of 300 give a width of 294, so the clip ends at 304. The
    // lower bound of 0 keeps the size from turning negative when the plot has no room. The top is
    // the canvas', not the plot's.
    return { x: left, y: 0, width: Math.max(0, right + 4 - left), height: Math.max(0, bottom + 4) };
  });
  return <Group clip={clip}>{children}</Group>;
}

interface SeriesStrokeProps {
  index: number;
  engine: SeriesEngine;
  linePaths: Live<readonly string[]>;
  lineStyle: SeriesMeta;
  color: string | undefined;
  strokeWidth: number;
  cap: 'butt' | 'round';
  join: 'miter' | 'round';
  /** A shader in place of the colour. */
  children?: ReactNode;
}

/**
 * For dashed series that bring no intervals: 6 drawn, 4 left out.
 */
const DASHES = [6, 4];

export function SeriesStroke({
  index,
  engine,
  linePaths,
  lineStyle,
  color,
  children,
  ...line
}: SeriesStrokeProps) {
  const opacity = useSeriesOpacity(engine, index);
  const path = useDerivedValue(() => {
    'worklet';
    // A hidden series gets the empty path, so its stroke and glow have nothing to rasterise.
    return opacity.get() > 0 ? (linePaths.get()[index] ?? EMPTY_PATH) : EMPTY_PATH;
  });
  // A series' own width goes before the chart's. The glow is twice as wide: 4 under a stroke of 2.
  const width = lineStyle.strokeWidth ?? line.strokeWidth;
  // Shared by glow and stroke, so both follow the same path. `as const` keeps the literal types
  // that the path's props ask for.
  const stroke = { path, color, style: 'stroke', strokeCap: line.cap, strokeJoin: line.join } as const;
  return (
    <Group opacity={opacity}>
      {lineStyle.glow && (
        <Path {...stroke} strokeWidth={width * 2} opacity={0.4}>
          <BlurMask blur={4} style="normal" />
        </Path>
      )}
      <Path {...stroke} strokeWidth={width}>
        {children}
        {lineStyle.style === 'dashed' && <DashPathEffect intervals={[...(lineStyle.intervals ?? DASHES)]} />}
      </Path>
    </Group>
  );
}

interface ValueLineProps {
  index: number;
  engine: SeriesEngine;
  plot: Live<Plot>;
  color: string | undefined;
}

/** A dashed line across the plot at a series' current value. */
export function ValueLine({ index, engine, plot, color }: ValueLineProps) {
  const y = useSeriesY(engine, plot, index);
  const ends = useDerivedValue(() => {
    'worklet';
    // Both ends take the same y, which keeps the line level. When that y is `OFF_CANVAS`, the
    // whole line leaves the canvas.
    return { from: { x: plot.get().left, y: y.get() }, to: { x: plot.get().right, y: y.get() } };
  });
  return (
    <Group opacity={useSeriesOpacity(engine, index)}>
      <Line p1={select(ends, 'from')} p2={select(ends, 'to')} color={color} strokeWidth={1} opacity={0.4}>
        <DashPathEffect intervals={[3, 4]} />
      </Line>
    </Group>
  );
}
