/*
 * Draws the live end of each series: a dot with optional pulse, glow and ring, and separately the
 * series' name beside it. A fixed number of slots is rendered, and each slot reads its own entry
 * from the engine's shared arrays by index, so arrays and colours must keep the same order. Dots
 * are independent of one another, but the names' heights are worked out together, because moving
 * them apart needs all of them at once.
 */
import { BlurMask, Circle, Group, type SkFont, select, Text } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { ChartSeries, Live } from '../chartData';
import type { PulseOptions } from '../chartProps';
import { OFF_CANVAS, type Plot, valueToY } from '../engine/plot';
import type { DotConfig } from '../engine/settings';
import { centredBaseline, fitText } from '../engine/textMetrics';
import { LABEL_GAP } from '../engine/usePadding';
import type { SeriesEngine } from '../engine/useSeriesEngine';
import { pulsePhase, pulseRing, spreadNames } from './liveDots';
import { useSeriesOpacity, useSeriesY } from './SeriesStrokes';
import { slots } from './slots';

interface SeriesEndsProps {
  engine: SeriesEngine;
  plot: Live<Plot>;
  colors: readonly string[];
  seriesCount: number;
}

const NO_COLOR = '#ffffff';

/**
 * An x at the plot's right edge plus `offset`. While the canvas still has no width it is
 * `OFF_CANVAS`, so nothing flashes up at a wrong place.
 */
function useLiveEdgeX(plot: Live<Plot>, offset: number): Live<number> {
  return useDerivedValue(() => {
    'worklet';
    return plot.get().canvasWidth === 0 ? OFF_CANVAS : plot.get().right + offset;
  });
}

interface DotsProps extends SeriesEndsProps {
  dot: DotConfig;
  /** For a ring without a colour of its own. */
  ringColor: string;
}

/** The dot in which each line ends. */
export function MultiSeriesDots(props: DotsProps) {
  return slots(props.seriesCount).map((index) => <SeriesDot key={index} index={index} {...props} />);
}

function SeriesDot({ index, engine, plot, colors, dot, ringColor }: DotsProps & { index: number }) {
  const { radius, ring, glow, pulse } = dot;
  // A colour in the dot's settings goes before the series' own, and then holds for all dots.
  const color = dot.color ?? colors[index] ?? NO_COLOR;
  // All circles of a dot share these two values, so pulse, glow, ring and core move as one.
  const centre = { cx: useLiveEdgeX(plot, 0), cy: useSeriesY(engine, plot, index) };
  // Later nodes cover earlier ones. The ring is a full, larger circle under the core, of which
  // only the rim stays visible: a radius of 4 with a ring width of 2 draws a circle of 6 and
  // leaves a rim of 2.
  return (
    <Group opacity={useSeriesOpacity(engine, index)}>
      {pulse && <PulseRing {...centre} index={index} engine={engine} pulse={pulse} color={color} />}
      {glow && (
        <Circle {...centre} r={glow.radius} color={glow.color ?? color} opacity={glow.opacity}>
          <BlurMask blur={glow.blur} style="normal" />
        </Circle>
      )}
      {ring && <Circle {...centre} r={radius + ring.width} color={ring.color ?? ringColor} />}
      <Circle {...centre} r={radius} color={color} />
    </Group>
  );
}

interface PulseRingProps {
  index: number;
  engine: SeriesEngine;
  pulse: Required<PulseOptions>;
  cx: Live<number>;
  cy: Live<number>;
  color: string;
}

function PulseRing({ index, engine: { frameClock, viewEnd, morphT }, pulse, ...circle }: PulseRingProps) {
  // A plain number first, so that nothing is drawn anew between two rings.
  const phase = useDerivedValue(() => {
    'worklet';
    // A phase of 1 means no ring, which is also the answer while `viewEnd` is set or before the
    // chart begins to appear. Otherwise, with an interval of 1500 and a duration of 900, series 1
    // at 0.25 seconds is at (250 + 200) / 900 = 0.5.
    return viewEnd.get() === null && morphT.get() > 0 ? pulsePhase(frameClock.get(), index, pulse) : 1;
  });
  const ring = useDerivedValue(() => {
    'worklet';
    return pulseRing(phase.get(), pulse);
  });
  return (
    <Circle
      {...circle}
      r={select(ring, 'radius')}
      opacity={select(ring, 'opacity')}
      style="stroke"
      strokeWidth={pulse.strokeWidth}
    />
  );
}

interface ValueLabelsProps extends SeriesEndsProps {
  font: SkFont;
  /** The dots' outer radius. */
  dotRadius: number;
  /** The width that a name may take. */
  room: number;
  spreads: boolean;
}

function valueMiddles(series: readonly ChartSeries[], values: readonly number[], plot: Plot): number[] {
  'worklet';
  // A series without a displayed value yet takes its own current one.
  return series.map((one, index) => valueToY(plot, values[index] ?? one.value));
}

/** Each series' name beside its dot. */
export function MultiSeriesValueLabels(props: ValueLabelsProps) {
  const { engine, plot, spreads, seriesCount } = props;
  const { series, displaySeriesValues, seriesOpacities } = engine;
  const middles = useDerivedValue(() => {
    'worklet';
    // Names count as 14 high, so wished middles of 100 and 104 would overlap. Series with an
    // opacity of 0 keep their wished place and take no room from the visible ones.
    const wished = valueMiddles(series.get(), displaySeriesValues.get(), plot.get());
    return spreads ? spreadNames(wished, seriesOpacities.get(), plot.get()) : wished;
  });
  return slots(seriesCount).map((index) => (
    <SeriesName key={index} index={index} middles={middles} {...props} />
  ));
}

function SeriesName({
  index,
  middles,
  engine,
  plot,
  colors,
  font,
  dotRadius,
  room,
}: ValueLabelsProps & { index: number; middles: Live<number[]> }) {
  const { series } = engine;
  // The name is a value of its own so that the fitting below, which depends on the font, runs
  // again only when the string changes and not on every update of the series.
  const name = useDerivedValue(() => {
    'worklet';
    const one = series.get()[index];
    return one ? (one.label ?? one.id) : '';
  });
  const text = useDerivedValue(() => {
    'worklet';
    return fitText(font, name.get(), room);
  });
  const baseline = useDerivedValue(() => {
    'worklet';
    // A slot may briefly have no series behind it; its name then goes off the canvas.
    return centredBaseline(font, middles.get()[index] ?? OFF_CANVAS);
  });
  return (
    <Text
      text={text}
      x={useLiveEdgeX(plot, dotRadius + LABEL_GAP)}
      y={baseline}
      font={font}
      color={colors[index] ?? NO_COLOR}
      opacity={useSeriesOpacity(engine, index)}
    />
  );
}
