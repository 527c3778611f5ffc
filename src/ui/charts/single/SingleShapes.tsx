import { DashPathEffect, Group, LinearGradient, Path, select } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import { withAlpha } from '@/ui/theme/withAlpha';
import type { ChartCandle, ChartPoint, Live } from '../chartData';
import type { FillOptions, VolumeOptions } from '../chartProps';
import { areaPath, at, EMPTY_PATH, linePath, lineSpots } from '../engine/linePath';
import type { Plot } from '../engine/plot';
import { interpolateAtTime } from '../engine/sampling';
import type { LiveChartSeriesModel } from '../layers/useChartModel';
import { candlePaths } from './candleShapes';

interface ShapeProps {
  model: LiveChartSeriesModel;
}

const DOT_PITCH = 9;

function rowsPath({ left, right, top, bottom }: Plot): string {
  'worklet';
  let path = EMPTY_PATH;
  for (let y = bottom - DOT_PITCH / 2; y > top; y -= DOT_PITCH) path += `M${at(left, y)}L${at(right, y)}`;
  return path;
}

/** The area under the line: a fading fill, a field of dots, or both. */
export function Area({
  model,
  fill,
  dots,
}: ShapeProps & { fill: Required<FillOptions> | null; dots: boolean }) {
  const { plot, linePaths, accentColor } = model;
  const shape = useDerivedValue(() => {
    'worklet';
    const { top, right, bottom } = plot.get();
    return {
      area: areaPath(linePaths.get()[0] ?? EMPTY_PATH, right, bottom),
      rows: dots ? rowsPath(plot.get()) : EMPTY_PATH,
      top: { x: 0, y: top },
      bottom: { x: 0, y: bottom },
    };
  });
  const area = select(shape, 'area');
  return (
    <>
      {fill && (
        <Path path={area}>
          <LinearGradient
            start={select(shape, 'top')}
            end={select(shape, 'bottom')}
            colors={[withAlpha(accentColor, fill.topOpacity), withAlpha(accentColor, fill.bottomOpacity)]}
          />
        </Path>
      )}
      {dots && (
        <Group clip={area} opacity={0.35}>
          <Path path={select(shape, 'rows')} color={accentColor} style="stroke" strokeWidth={1.5}>
            <DashPathEffect intervals={[1.5, DOT_PITCH - 1.5]} />
          </Path>
        </Group>
      )}
    </>
  );
}

export function ThresholdLine({
  model: { plot, palette },
  points,
}: ShapeProps & { points: Live<readonly ChartPoint[]> }) {
  const path = useDerivedValue(() => {
    'worklet';
    const edgeValue = interpolateAtTime(points.get(), plot.get().end);
    return edgeValue === null
      ? EMPTY_PATH
      : linePath(lineSpots(points.get(), edgeValue, plot.get()), 'linear');
  });
  return (
    <Path path={path} color={palette.label} style="stroke" strokeWidth={1.25}>
      <DashPathEffect intervals={[5, 4]} />
    </Path>
  );
}

interface CandleBarsProps extends ShapeProps {
  candles: Live<readonly ChartCandle[]>;
  bucketSeconds: number;
  volume: Required<VolumeOptions> | null;
}

export function CandleBars({ model: { plot, palette }, candles, bucketSeconds, volume }: CandleBarsProps) {
  const paths = useDerivedValue(() => {
    'worklet';
    return candlePaths(candles.get(), bucketSeconds, plot.get(), volume);
  });
  return (
    <>
      {volume && (
        <Group opacity={volume.opacity}>
          <Path path={select(paths, 'upVolume')} color={palette.up} />
          <Path path={select(paths, 'downVolume')} color={palette.down} />
        </Group>
      )}
      <Path path={select(paths, 'up')} color={palette.up} />
      <Path path={select(paths, 'down')} color={palette.down} />
    </>
  );
}
