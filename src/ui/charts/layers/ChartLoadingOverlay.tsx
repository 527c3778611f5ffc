/*
 * Draws what a chart shows before it has lines: a moving wave with optional axis bars, or a
 * centred text. The whole group's opacity is 1 − `morphT`, so it fades out exactly as the lines
 * fade in. Paths and text are worked out in worklets from the shared plot, while React only
 * decides which nodes are mounted.
 */
import { Group, Path } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import { EMPTY_PATH, linePath, rectPath, type Spot } from '../engine/linePath';
import { hasRoom, type Plot } from '../engine/plot';
import { centredBaseline } from '../engine/textMetrics';
import { TextSlots } from './TextSlots';
import type { LiveChartSeriesModel } from './useChartModel';

const WAVE_STEPS = 32;
/** Radians a second. */
const WAVE_SPEED = 2;

/**
 * The wave's height is scaled by 0.3 at both ends and by 1 in the middle, so it stays within
 * `amplitude` of the plot's mid-height. Halfway along at 0 seconds, sin(6) is about −0.28, which
 * with an amplitude of 10 puts the spot 2.8 above the middle.
 */
function wavePath(plot: Plot, amplitude: number, seconds: number): string {
  'worklet';
  if (!hasRoom(plot)) return EMPTY_PATH;
  const spots: Spot[] = [];
  for (let step = 0; step <= WAVE_STEPS; step += 1) {
    const along = step / WAVE_STEPS;
    const swell = Math.sin(along * 12 - seconds * WAVE_SPEED) * (0.3 + 0.7 * Math.sin(along * Math.PI));
    spots.push({
      x: plot.left + 2 + along * (plot.right - plot.left - 2),
      y: (plot.top + plot.bottom) / 2 + swell * amplitude,
    });
  }
  return linePath(spots, 'monotone');
}

/** Bars where the axis' values will stand. */
function labelBars({ canvasWidth, top, bottom }: Plot): string {
  'worklet';
  // The shares are the bars' centres, and 4 is half their height: with a top of 0 and a bottom of
  // 200 they start at 26, 96 and 166. Joined into one string, they need a single path node.
  return [0.15, 0.5, 0.85]
    .map((share) => rectPath(canvasWidth - 26, top + (bottom - top) * share - 4, 26, 8, 4))
    .join('');
}

/** What stands in for the lines: a wave while they load, a text when there are none. */
export function ChartLoadingOverlay({ model }: { model: LiveChartSeriesModel }) {
  const { plot, palette, emptyText, loadingCfg } = model;
  const { morphT, isEmpty } = model.reveal;
  const font = model.fonts.label;
  const opacity = useDerivedValue(() => {
    'worklet';
    return 1 - morphT.get();
  });
  const texts = useDerivedValue(() => {
    'worklet';
    // The model keeps `isEmpty` false while loading, so text and wave don't show together. With an
    // empty list, the text slot falls back to its invisible text.
    if (!isEmpty.get()) return [];
    const { canvasWidth, canvasHeight } = plot.get();
    const x = (canvasWidth - font.measureText(emptyText).width) / 2;
    return [
      { text: emptyText, x, y: centredBaseline(font, canvasHeight / 2), color: palette.label, opacity: 1 },
    ];
  });
  return (
    <Group opacity={opacity}>
      {loadingCfg && <LoadingWave model={model} {...loadingCfg} />}
      <TextSlots texts={texts} count={1} font={font} />
    </Group>
  );
}

interface LoadingWaveProps {
  model: LiveChartSeriesModel;
  color?: string;
  amplitude: number;
  axisLabels: boolean;
}

function LoadingWave({
  model: { plot, palette, engine, mayMove, strokeWidth },
  color,
  amplitude,
  axisLabels,
}: LoadingWaveProps) {
  // Without a clock the wave stands still at 0 seconds and is worked out again only when the plot
  // changes, not on every frame.
  const clock = mayMove ? engine.frameClock : undefined;
  const wave = useDerivedValue(() => {
    'worklet';
    return wavePath(plot.get(), amplitude, clock ? clock.get() : 0);
  });
  const bars = useDerivedValue(() => {
    'worklet';
    return labelBars(plot.get());
  });
  return (
    <>
      <Path
        path={wave}
        style="stroke"
        strokeCap="round"
        strokeWidth={strokeWidth}
        color={color ?? palette.crosshairLine}
      />
      {axisLabels && <Path path={bars} color={palette.grid} />}
    </>
  );
}
