import type { ChartSeries } from '../chartData';
import type { ChartFormatter } from '../chartProps';
import { clampWorklet, hasRoom, type Plot, valueToY } from '../engine/plot';
import { estimateSeriesBucketSeconds, interpolateAtTime } from '../engine/sampling';
import { stackBoxes } from '../engine/stacking';
import type { TextMeasurer } from '../engine/textMetrics';
import type { TooltipConfig } from './tooltipConfig';

export const TOOLTIP_EDGE_INSET = 2;
export const PILL_ANCHOR_GAP = 10;
export const TIME_PILL_TOP_OFFSET = 0;
export const PILL_STACK_GAP = 4;
export const MAX_MULTI_SERIES = 12;

interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface TimePillLayout extends Box {
  text: string;
  textX: number;
  baselineY: number;
}

export interface SeriesPillLayout extends Box {
  id: string;
  color: string;
  /** The point of the series that the pill belongs to. */
  anchorX: number;
  anchorY: number;
  dotX: number;
  dotY: number;
  label: string;
  labelX: number;
  value: string;
  valueX: number;
  baselineY: number;
}

/** The box is that of the time pill, or of the first series pill where there is none. */
export interface TooltipLayout extends Box {
  perSeries?: { pinned: boolean; timePill?: TimePillLayout; pills: SeriesPillLayout[] };
}

export const HIDDEN_TOOLTIP: TooltipLayout = { x: -400, y: 0, w: 0, h: 0 };

/** What the pills are written with. */
export interface TooltipSettings {
  colors: readonly (string | undefined)[];
  formatValue: ChartFormatter;
  formatTime: ChartFormatter;
  font: TextMeasurer;
  config: TooltipConfig;
}

/** What they show. */
export interface TooltipScene {
  scrubActive: boolean;
  scrubX: number;
  /** Negative for none. */
  scrubTime: number;
  /** The latest time that a pill may show. */
  maxTime: number;
  series: readonly ChartSeries[];
  displayValues: readonly number[];
  plot: Plot;
}

function widestPill(plot: Plot): number {
  'worklet';
  return Math.max(1, plot.right - plot.left - 2 * TOOLTIP_EDGE_INSET);
}

function keepInside(plot: Plot, x: number, width: number): number {
  'worklet';
  return clampWorklet(x, plot.left + TOOLTIP_EDGE_INSET, plot.right - TOOLTIP_EDGE_INSET - width);
}

function shorten(label: string, mostChars: number): string {
  'worklet';
  return label.length > mostChars ? `${label.slice(0, Math.max(1, mostChars - 1))}…` : label;
}

function timeText({ series, maxTime }: TooltipScene, { config, formatTime }: TooltipSettings, time: number) {
  'worklet';
  const bucket = config.bucketSeconds ?? estimateSeriesBucketSeconds(series);
  const end = Math.max(time, Math.min(time + bucket, maxTime));
  if (config.formatTimeRange) return config.formatTimeRange(time, end);
  return bucket > 0 ? `${formatTime(time)} – ${formatTime(end)}` : formatTime(time);
}

/** Where the time pill and one pill for each visible series go, and what they say. */
export function computePerSeriesTooltipLayout(scene: TooltipScene, settings: TooltipSettings): TooltipLayout {
  'worklet';
  const { scrubActive, series, plot } = scene;
  const { config, font } = settings;
  const pinned = !scrubActive && config.alwaysShow;
  const time = Math.min(scene.scrubTime, scene.maxTime);
  if (!hasRoom(plot) || (!pinned && (!scrubActive || time < 0))) return HIDDEN_TOOLTIP;

  const anchorX = pinned ? plot.right : clampWorklet(scene.scrubX, plot.left, plot.right);
  const { ascent, descent } = font.getMetrics();
  const textHeight = Math.max(1, descent - ascent);
  const h = textHeight + 2 * config.seriesPillPaddingY;

  const placed: Omit<SeriesPillLayout, 'y' | 'dotY' | 'baselineY'>[] = [];
  series.slice(0, MAX_MULTI_SERIES).forEach((one, index) => {
    if (one.visible === false || one.data.length === 0) return;
    const number = pinned ? (scene.displayValues[index] ?? one.value) : interpolateAtTime(one.data, time);
    if (number === null || !Number.isFinite(number)) return;
    const label = shorten(one.label ?? one.id, config.maxLabelChars);
    const value = config.formatSeriesValue?.(number, one.id) ?? settings.formatValue(number);
    const labelOffset = config.seriesPillPaddingX + config.seriesPillDotSize + config.seriesPillDotGap;
    const valueOffset =
      labelOffset + (label ? font.measureText(label).width + config.seriesPillLabelValueGap : 0);
    const w = Math.min(
      valueOffset + font.measureText(value).width + config.seriesPillPaddingX,
      widestPill(plot),
    );
    const fitsRight = anchorX + PILL_ANCHOR_GAP + w <= plot.right - TOOLTIP_EDGE_INSET;
    const x = keepInside(plot, fitsRight ? anchorX + PILL_ANCHOR_GAP : anchorX - w - PILL_ANCHOR_GAP, w);
    placed.push({
      id: one.id,
      color: settings.colors[index] ?? one.color ?? '#ffffff',
      anchorX,
      anchorY: clampWorklet(valueToY(plot, number), plot.top, plot.bottom),
      x,
      w,
      h,
      dotX: x + config.seriesPillPaddingX + config.seriesPillDotSize / 2,
      label,
      labelX: x + labelOffset,
      value,
      valueX: x + valueOffset,
    });
  });
  if (placed.length === 0) return HIDDEN_TOOLTIP;

  let timePill: TimePillLayout | undefined;
  if (!pinned) {
    const text = timeText(scene, settings, time);
    const w = Math.min(font.measureText(text).width + 2 * config.timePillPaddingX, widestPill(plot));
    const x = keepInside(plot, anchorX - w / 2, w);
    const y = plot.top + TIME_PILL_TOP_OFFSET;
    timePill = {
      x,
      y,
      w,
      h: textHeight + 2 * config.timePillPaddingY,
      text,
      textX: x + config.timePillPaddingX,
      baselineY: y + config.timePillPaddingY - ascent,
    };
  }

  const belowTimePill = timePill ? Math.max(plot.top, timePill.y + timePill.h + PILL_STACK_GAP) : plot.top;
  const tops = stackBoxes(
    placed.map(({ anchorY }) => anchorY - h / 2),
    { top: Math.min(plot.bottom - h, belowTimePill), bottom: plot.bottom, height: h, gap: PILL_STACK_GAP },
  );
  const pills = placed.map((pill, index) => {
    const y = tops[index] as number;
    return { ...pill, y, dotY: y + h / 2, baselineY: y + config.seriesPillPaddingY - ascent };
  });
  const box = timePill ?? (pills[0] as SeriesPillLayout);
  return { x: box.x, y: box.y, w: box.w, h: box.h, perSeries: { pinned, timePill, pills } };
}
