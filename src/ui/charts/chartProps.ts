import type { ReactNode } from 'react';
import type { AccessibilityRole, StyleProp, ViewStyle } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import type { ThemeMode } from '@/ui/theme/palette';
import type {
  ChartCandle,
  ChartCurve,
  ChartMarker,
  ChartPadding,
  ChartPoint,
  ChartSegment,
  ChartSeries,
  ChartTrade,
  Live,
  ReferenceLine,
  ScrubSample,
} from './chartData';
import type { DegenSettings } from './degen/degenSettings';
import type { ChartOverlayContext } from './overlayContext';
import type { TooltipConfig } from './scrub/tooltipConfig';

/** Runs on the UI thread: a function at the top of its file that begins with 'worklet', and calls only such. */
export type ChartFormatter = (value: number) => string;

export interface PulseOptions {
  /** Milliseconds from one ring to the next. */
  interval?: number;
  duration?: number;
  maxRadius?: number;
  opacity?: number;
  strokeWidth?: number;
}

export interface DotOptions {
  radius?: number;
  /** One colour for all dots. */
  color?: string;
  ring?: boolean | { width?: number; color?: string };
  glow?: boolean | { radius?: number; color?: string; opacity?: number; blur?: number };
  /** A pulse redraws the chart on every frame; without one, a chart at rest costs nothing. */
  pulse?: boolean | PulseOptions;
  /** A dashed line across the plot at each current value. */
  valueLine?: boolean;
  /** Each series' name beside its dot. */
  valueLabel?: boolean;
  /** Names that would cover each other move apart. */
  spreadLabels?: boolean;
}

export interface CrosshairOptions {
  /** How much stays visible to the right of the crosshair; 1 dims nothing. */
  dimOpacity?: number;
  crosshairLineColor?: string;
  crosshairStrokeWidth?: number;
  crosshairOvershoot?: number;
  /** The crosshair fades out over its last `crosshairFadeDistance` before the live edge. */
  crosshairFade?: boolean;
  crosshairFadeDistance?: number;
  crosshairLineCap?: 'butt' | 'round' | 'square';
  crosshairDash?: number[];
  /** Tints what is right of the crosshair instead of fading it. */
  crosshairDimColor?: string;
}

export interface ScrubOptions extends CrosshairOptions {
  tooltip?: boolean | Partial<TooltipConfig>;
  tooltipBackground?: string;
  tooltipColor?: string;
  tooltipBorderColor?: string;
  /** Milliseconds that a finger must rest before it scrubs. Without it, a sideways drag scrubs at once. */
  panGestureDelay?: number;
  clampToPlot?: boolean;
  /** Set while a scroll view around the chart moves: no held finger scrubs then. */
  scrollActive?: Live<boolean>;
}

export interface LegendOptions {
  position?: 'top';
  compact?: boolean;
  style?: {
    activeBackground?: string;
    hiddenBackground?: string;
    activeColor?: string;
    hiddenColor?: string;
    dotSize?: number;
    borderRadius?: number;
    fontSize?: number;
  };
}

export interface FillOptions {
  topOpacity?: number;
  bottomOpacity?: number;
}

export interface MarkerContext {
  isGrouped: boolean;
  groupCount: number;
}

/** What every chart takes. */
export interface CommonChartProps {
  /** The app's own theme unless given. */
  theme?: ThemeMode;
  accentColor?: string;
  formatValue?: ChartFormatter;
  formatTime?: ChartFormatter;
  /** The seconds that are shown. */
  timeWindow?: number;
  /** The time at the right edge, in place of the clock. */
  nowOverride?: number;
  /** Room after now, as a share of the window. */
  windowBuffer?: number;
  nonNegative?: boolean;
  maxValue?: number;
  /** The least that the value range spans, so that a calm line looks calm. */
  minSpan?: number;
  /** The line fills the plot's height, however little it moves. */
  exaggerate?: boolean;
  yAxis?: boolean | { labelRightMargin?: number; gridEndGap?: number };
  /** `relative` counts back from the right edge: "6h ago", "Now". */
  xAxis?: boolean | { relative?: boolean };
  gridStyle?: { opacity?: number; color?: string; strokeWidth?: number };
  /** A side that is left out gets the room that its labels need. */
  insets?: Partial<ChartPadding>;
  line?: { width?: number; curve?: ChartCurve; cap?: 'butt' | 'round'; join?: 'miter' | 'round' };
  dot?: boolean | DotOptions;
  /** These two stand in where `dot` does not say. */
  pulse?: boolean | PulseOptions;
  valueLine?: boolean;
  leftEdgeFade?: boolean;
  scrub?: boolean | ScrubOptions;
  selectionDot?: boolean | { radius?: number };
  /** Hears every sample, and null when the finger lifts. */
  onScrub?(sample: ScrubSample | null): void;
  onGestureStart?(): void;
  onGestureEnd?(): void;
  referenceLines?: readonly ReferenceLine[];
  /** Tags that would cover each other stand side by side. */
  referenceLineGrouping?: boolean;
  /** The value range takes in every level. Otherwise the tag of a far one waits at the plot's edge. */
  fitReferenceLines?: boolean;
  onReferenceLinePress?(line: ReferenceLine, index: number): void;
  markers?: Live<readonly ChartMarker[]>;
  markerCluster?: boolean | { distance?: number };
  markerHitRadius?: number;
  /** A view in place of the built-in marker, or nothing to keep that. */
  renderMarker?(marker: ChartMarker, context: MarkerContext): ReactNode;
  onMarkerPress?(marker: ChartMarker, context: MarkerContext): void;
  /** A drag moves through time; scrubbing then takes a held finger. */
  timeScroll?: boolean;
  returnToLive?: boolean;
  zoom?: boolean;
  onVisibleRangeChange?(range: { from: number; to: number }): void;
  onReachStart?(): void;
  /** Bursts of particles when the momentum turns. */
  degen?: boolean | Partial<DegenSettings>;
  /** Needs `degen.shake`. */
  onDegenShake?(shake: { direction: 'up' | 'down' }): void;
  /** No clock and no motion: drawn once for each change of its inputs. */
  static?: boolean;
  /** False jumps to new values instead of gliding. */
  transitions?: boolean;
  loading?: boolean | { color?: string; amplitude?: number; axisLabels?: boolean };
  /** Stands in place of the line while no series has two points. */
  emptyText?: string;
  /** "opaque" paints the theme's background. */
  canvasMode?: 'transparent' | 'opaque';
  renderOverlay?(context: ChartOverlayContext): ReactNode;
  accessibilityLabel?: string;
  accessibilityRole?: AccessibilityRole;
  /** The size, legend included. Without a height the plot is 200 high. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export interface LiveChartSeriesProps extends CommonChartProps {
  /**
   * A UI-thread value, whose writers keep each series' `visible`; or a plain list, for which the chart remembers what
   * the legend has switched.
   */
  series: SharedValue<ChartSeries[]> | readonly ChartSeries[];
  legend?: boolean | LegendOptions;
  onSeriesToggle?(id: string, visible: boolean): void;
}

export interface ScrubActionOptions {
  icon?: string;
  /** The price step. */
  snap?: number;
  timeBadge?: boolean;
  background?: string;
  dismissOnAction?: boolean;
}

export interface VolumeOptions {
  maxHeight?: number;
  opacity?: number;
  radius?: number;
}

export interface LiveChartProps extends CommonChartProps {
  data: Live<readonly ChartPoint[]>;
  value: Live<number>;
  mode?: 'line' | 'candle';
  candles?: Live<readonly ChartCandle[]>;
  liveCandle?: Live<ChartCandle | null>;
  /** The seconds of one candle. */
  candleWidth?: number;
  volume?: boolean | VolumeOptions;
  /** The current value in a pill at the right edge. */
  badge?: boolean;
  gradient?: boolean | FillOptions;
  areaDots?: boolean;
  tradeStream?: Live<readonly ChartTrade[]>;
  threshold?: Live<readonly ChartPoint[]>;
  segments?: readonly ChartSegment[];
  /** Write out the highest and the lowest value in the window. */
  topLabel?: boolean;
  bottomLabel?: boolean;
  showValue?: boolean;
  valueMomentumColor?: boolean;
  /** A scrub leaves a reticle behind, with a button at its price. */
  scrubAction?: boolean | ScrubActionOptions;
  onScrubAction?(reticle: { price: number; time: number }): void;
}
