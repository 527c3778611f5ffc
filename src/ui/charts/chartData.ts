/** What callers hand to a chart. Times are seconds; values are plain numbers. */

export interface ChartPoint {
  time: number;
  value: number;
}

export interface ChartCandle {
  /** The start of its bucket. */
  time: number;
  open: number;
  high: number;
  low: number;
  close: number;
  volume?: number;
}

export type ChartCurve = 'linear' | 'monotone';

export interface ChartSeries {
  id: string;
  /** `id` stands in for it. */
  label?: string;
  color?: string;
  /** In time order. */
  data: readonly ChartPoint[];
  /** The current value: where the line ends and its dot sits. */
  value: number;
  /** A short text after the name in the legend, such as "42%". */
  valueLabel?: string;
  strokeWidth?: number;
  glow?: boolean;
  curve?: ChartCurve;
  style?: 'solid' | 'dashed';
  /** Lengths of dash and gap. */
  intervals?: readonly number[];
  kind?: 'outcome' | 'derived';
  /** Only false hides. */
  visible?: boolean;
}

/** A level (`value`), a band of values (`valueFrom`, `valueTo`) or a band of time (`from`, `to`). */
export interface ReferenceLine {
  value?: number;
  valueFrom?: number;
  valueTo?: number;
  from?: number;
  to?: number;
  label?: string;
  color?: string;
  /** The tag also says the level's value. */
  showValue?: boolean;
  /** The line runs on under the axis labels. */
  fullWidth?: boolean;
  badge?: { icon?: string; position?: 'left' | 'right' };
  intervals?: readonly number[];
  strokeWidth?: number;
  fillOpacity?: number;
  /** The caller draws the tag through `renderOverlay`: always, or only while the level is off the axis. */
  customTag?: { width: number; onlyOffAxis?: boolean };
}

export interface ChartMarker {
  id: string;
  time: number;
  value: number;
  kind?: 'trade';
  /** A short text, such as "+" or "XP". */
  icon?: string;
  color?: string;
  pill?: boolean;
  side?: 'above' | 'below';
  size?: number;
  /** Handed back on a press. */
  data?: unknown;
}

export interface ChartTrade {
  side: 'buy' | 'sell';
  price: number;
  size: number;
  time: number;
  symbol?: string;
}

/** A stretch of time. An open end reaches the window's edge. */
export interface ChartSegment {
  from?: number;
  to?: number;
  /** The line's colour inside it. */
  mutedColor?: string;
  /** A divider at its start. */
  divider?: boolean;
  label?: string;
  /** False leaves the line's colour alone. */
  recolorLine?: boolean;
}

export interface ChartPadding {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

export type Momentum = 'up' | 'down' | 'flat';

/** What is under the crosshair. `value` and `y` are those of the first visible series. */
export interface ScrubSample {
  time: number;
  value: number;
  x: number;
  y: number;
  seriesValues: { id: string; label: string; value: number }[];
}

/** A UI-thread value that the chart only reads. */
export interface Live<Value> {
  readonly value: Value;
  get(): Value;
}
