/*
 * Resolves a chart's settings, starts its engine and gathers everything the layers read into one
 * model. The steps build on each other: the engine gives the shared values, the width of the value
 * labels gives the padding, the padding gives the plot, and crosshair, paths, particles and
 * markers all work from that plot. Settings are settled in render, whereas the plot and the
 * opacities are derived values that follow the engine on the UI thread.
 */
import { useDerivedValue } from 'react-native-reanimated';
import { useTranslation } from '@/ui/language';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import type { ChartPoint, ChartSeries, Live, ReferenceLine } from '../chartData';
import type { CommonChartProps } from '../chartProps';
import { DEGEN_DEFAULTS } from '../degen/degenSettings';
import { useMultiSeriesDegen } from '../degen/useMultiSeriesDegen';
import { createPlot } from '../engine/plot';
import { checkFormatter, defaultTimeFormatter, resolve, resolveDot, resolveScrub } from '../engine/settings';
import { hasLine } from '../engine/stepEngine';
import { usePadding, useValueWidth } from '../engine/usePadding';
import { useSeriesEngine } from '../engine/useSeriesEngine';
import { formatValue as defaultFormatValue } from '../formatters';
import { type SeriesMeta, seriesStyleSig, useSnapshot } from '../legend/seriesSnapshot';
import { useMarkers } from '../marks/useMarkers';
import { useChartPalette } from '../palette';
import { HOLD_MS, useCrosshairSeries } from '../scrub/useCrosshairSeries';
import type { Surface } from '../surface/surface';
import { drawable, getChartFonts } from './chartFonts';
import { useLinePaths } from './SeriesStrokes';

/** What a chart of one value adds. */
interface Extras {
  /** Further histories that the value range takes in. */
  bounds?: Live<readonly (readonly ChartPoint[])[]>;
  /**
   * Measures the values in the label font and keeps the badge's room at the right edge in place of
   * the axis'.
   */
  hasBadge?: boolean;
}

/**
 * Constants, so that an absent setting is the same array on every render and doesn't look like a
 * change.
 */
const NO_LINES: readonly ReferenceLine[] = [];
const NO_LEVELS: readonly number[] = [];
const NO_NAMES: readonly string[] = [];
const DEFAULT_WINDOW = 60;
const AXIS_GAP = 6;
const BADGE_ROOM = 22;
/** What stays of reference lines and markers under a scrubbing finger. */
const SCRUBBED_OPACITY = 0.45;

/**
 * Lines without a value drop out, as `flatMap` flattens the empty array away; a value of 0 stays.
 */
const levelsOf = (lines: readonly ReferenceLine[]) => lines.flatMap(({ value }) => value ?? []);
const namesOf = (series: readonly SeriesMeta[]) => series.map(({ id, label }) => label ?? id);
const colorsOf = (series: readonly SeriesMeta[], accent: string) =>
  series.map(({ color }) => color ?? accent);

/** Where the typeface lacks the letters of a level's name, its value stands for it. */
function nameLine(line: ReferenceLine, formatValue: (value: number) => string): ReferenceLine {
  // An undrawable label becomes the formatted value, or nothing if the line has no value or
  // already asks for it through `showValue`. A line without a label is returned as it is.
  const { label, value, showValue } = line;
  if (!label) return line;
  return { ...line, label: drawable(label, value === undefined || showValue ? '' : formatValue(value)) };
}

/**
 * Taken from what the hook returns, so a field added to the model reaches the layers' types by
 * itself.
 */
export type LiveChartSeriesModel = ReturnType<typeof useChartModel>['model'];

/**
 * All that a chart's layers draw from. The model changes with the chart's settings, and not with its data or its clock:
 * a new one builds the canvas anew. The gestures, which are new on every render, therefore stand beside it.
 */
export function useChartModel(
  chart: CommonChartProps,
  series: Live<readonly ChartSeries[]>,
  surface: Surface,
  { bounds, hasBadge = false }: Extras = {},
) {
  const { t } = useTranslation();
  const { nonNegative, maxValue, minSpan, exaggerate, referenceLines = NO_LINES, line } = chart;
  const { formatValue = defaultFormatValue, static: isStatic = false, testID = 'chart' } = chart;
  // Zero, negative and NaN windows all end up at the default of 60.
  const timeWindow = chart.timeWindow && chart.timeWindow > 0 ? chart.timeWindow : DEFAULT_WINDOW;
  checkFormatter('formatValue', formatValue);
  checkFormatter('formatTime', chart.formatTime);
  const palette = useChartPalette(chart.theme);
  // This throws unless `loadChartFonts` has finished, so a chart may be rendered only after that.
  const fonts = getChartFonts();
  // One switch for reduced motion and static charts: it governs the glides, the degen effects and
  // the loading wave's clock, and also goes into the dot's settings.
  const mayMove = !useReducedMotionPreference() && !isStatic;
  const accentColor = chart.accentColor ?? palette.line;

  // Reference lines widen the value range only with `fitReferenceLines`. A `nowOverride` that is
  // NaN or infinite is dropped, as it would spoil every time derived from it. Transitions are on
  // unless set to false.
  const engine = useSeriesEngine({
    series,
    bounds,
    levels: chart.fitReferenceLines ? levelsOf(referenceLines) : NO_LEVELS,
    rules: { nonNegative, maxValue, minSpan, exaggerate },
    timeWindow,
    nowOverride: Number.isFinite(chart.nowOverride) ? chart.nowOverride : undefined,
    windowBuffer: chart.windowBuffer ?? 0,
    isLoading: Boolean(chart.loading),
    isStatic,
    glides: mayMove && chart.transitions !== false,
    surface,
  });
  const { canvasWidth, canvasHeight, timestamp, displayWindow, displayMin, displayMax, morphT } = engine;

  // Styles are held in React, since they decide how many nodes are rendered and how wide the
  // padding is. Values are read from the live `series` instead, so they need no render.
  const lineStyles: SeriesMeta[] = useSnapshot(series, seriesStyleSig);
  const lineColors = colorsOf(lineStyles, accentColor);
  const strokeWidth = line?.width ?? 2;
  const dotCfg = resolveDot(chart.dot, chart.pulse, chart.valueLine, mayMove);
  // Both axes are on when the chart says nothing about them; only an explicit setting turns them
  // off.
  const yAxisCfg = resolve(chart.yAxis ?? true, { labelRightMargin: 0, gridEndGap: AXIS_GAP });
  const xAxisCfg = resolve(chart.xAxis ?? true, { relative: false });
  const scrubCfg = resolveScrub(chart.scrub);
  // Without motion `resolve` gets false, whatever the chart asks for.
  const degenCfg = resolve(mayMove && chart.degen, DEGEN_DEFAULTS);

  // A badge needs the width even without a y axis, and is measured in the font it is drawn with.
  // `maxValue` is left out for it.
  const valueWidth = useValueWidth(
    series,
    hasBadge ? undefined : maxValue,
    formatValue,
    hasBadge ? fonts.label : fonts.axis,
    hasBadge || yAxisCfg !== null,
  );
  // A value width of 40 with no margin gives the axis 46. With a badge the room is 40 + 22 = 62
  // instead, not the sum of both.
  const axisRoom = yAxisCfg ? valueWidth + yAxisCfg.labelRightMargin + AXIS_GAP : 0;
  const valueRoom = hasBadge ? valueWidth + BADGE_ROOM : axisRoom;
  // The right padding has to hold the dot, the names and the values, so all three must be known
  // before this call. Names take room only when they are shown.
  const effectivePadding = usePadding(chart.insets, {
    edge: Math.max(dotCfg.outerRadius, strokeWidth / 2),
    names: dotCfg.valueLabel ? namesOf(lineStyles) : NO_NAMES,
    valueRoom,
    hasXAxis: xAxisCfg !== null,
    font: fonts.label,
  });
  const plot = useDerivedValue(() => {
    'worklet';
    // The visible span ends at the engine's timestamp: an end of 1000 and a window of 60 show 940
    // to 1000. The plot is made anew whenever one of the shared values read here changes, and with
    // it everything derived from it.
    const end = timestamp.get();
    const shown = { start: end - displayWindow.get(), end, min: displayMin.get(), max: displayMax.get() };
    return createPlot(canvasWidth.get(), canvasHeight.get(), effectivePadding, shown);
  });

  const formatTime = chart.formatTime ?? defaultTimeFormatter(timeWindow);
  const tooltipConfig = scrubCfg?.tooltip;
  // The delay uses `||`, so a delay of 0 counts as unset: with `timeScroll` it becomes `HOLD_MS`,
  // which keeps a drag free for scrolling until the finger has rested. The tooltip's settings are
  // handed over only if there is a tooltip.
  const { crosshair, scrubGestures } = useCrosshairSeries(engine, plot, {
    enabled: scrubCfg !== null,
    clampToPlot: scrubCfg?.clampToPlot ?? true,
    panGestureDelay: scrubCfg?.panGestureDelay || (chart.timeScroll ? HOLD_MS : 0),
    scrollActive: scrubCfg?.scrollActive,
    tooltip: tooltipConfig
      ? { colors: lineColors, formatValue, formatTime, font: fonts.label, config: tooltipConfig }
      : undefined,
    onScrub: chart.onScrub,
    onGestureStart: chart.onGestureStart,
    onGestureEnd: chart.onGestureEnd,
    testID,
  });
  const { crosshairOpacity } = crosshair;
  const overlayScrubFade = useDerivedValue(() => {
    'worklet';
    // Fully revealed, this goes from 1 without a crosshair to 0.45 under a full one; at a
    // crosshair opacity of 0.5 it is 0.725. The factor `morphT` also hides these overlays until
    // the chart appears.
    return morphT.get() * (1 - (1 - SCRUBBED_OPACITY) * crosshairOpacity.get());
  });
  const dotOpacity = useDerivedValue(() => {
    'worklet';
    // Squared, so that the dots trail the lines: halfway through the reveal they have an opacity
    // of 0.25 against the lines' 0.5.
    return morphT.get() ** 2;
  });
  const isLoading = Boolean(chart.loading);
  const isEmpty = useDerivedValue(() => {
    'worklet';
    // Loading rules out empty, so a chart still waiting for its data doesn't claim to have none.
    return !isLoading && !hasLine(series.get());
  });

  // Some fields call hooks right here, so they must stay unconditional and in this order. Texts go
  // through `drawable`, as the canvas has a single typeface and can't fall back to another for
  // missing letters. `activeSeriesCount` comes from the style snapshot and sets how many slots the
  // dots, names and tooltip render.
  const model = {
    engine,
    plot,
    effectivePadding,
    palette,
    fonts,
    accentColor,
    mayMove,
    formatValue,
    formatTime,
    activeSeriesCount: lineStyles.length,
    lineColors,
    lineStyles,
    linePaths: useLinePaths(engine, plot, line?.curve ?? 'monotone'),
    strokeWidth,
    lineCap: line?.cap ?? 'round',
    lineJoin: line?.join ?? 'round',
    leftEdgeFade: chart.leftEdgeFade ?? !isStatic,
    overlayScrubFade,
    reveal: { yAxisOpacity: morphT, lineOpacity: morphT, dotOpacity, morphT, isEmpty },
    yAxisCfg,
    /** What the axis labels or the badge keep for themselves at the right edge. */
    valueRoom,
    hasBadge,
    gridStyleCfg: chart.gridStyle,
    xAxisCfg,
    xAxisFormat: chart.formatTime,
    relativeTexts: {
      now: drawable(t('charts.now', 'Now'), 'Now'),
      ago: drawable(t('charts.ago', '{{span}} ago', { span: '#' }), '# ago'),
    },
    allRefLines: referenceLines.map((one) => nameLine(one, formatValue)),
    refLineGrouping: chart.referenceLineGrouping ?? true,
    dotCfg,
    degenCfg,
    degen: useMultiSeriesDegen(engine, plot, degenCfg, chart.onDegenShake),
    markers: useMarkers(chart.markers, plot, chart.markerCluster, chart.renderMarker),
    emptyText: drawable(chart.emptyText ?? t('charts.empty', 'No history yet'), 'No history yet'),
    loadingCfg: resolve(chart.loading, { amplitude: 10, axisLabels: false }),
    canvasMode: chart.canvasMode ?? 'transparent',
    crosshair,
    scrubCfg,
    selectionDot: resolve(chart.selectionDot ?? true, { radius: 3.5 }),
  };
  return { model, scrubGestures };
}
