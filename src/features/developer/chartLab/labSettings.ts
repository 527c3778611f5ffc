import type { CommonChartProps, LiveChartProps } from '@/ui/charts/chartProps';
import { formatMinute } from '@/ui/charts/formatters';
import { SemanticColors, type ThemeMode } from '@/ui/theme/palette';
import { NUVRA_RADIUS } from '@/ui/theme/tokens';
import { renderLabMarker } from './LiveChartCustomMarker';
import { LIVECHART_LAB_SAMPLE as SAMPLE } from './sample/liveChartLabSample';
import type { LabFeed } from './useLabFeed';

export const LAB_DEFAULTS = {
  showValue: true,
  badge: true,
  dot: true,
  pulse: true,
  valueLine: false,
  gradient: true,
  areaDots: false,
  boldLine: false,
  threshold: true,
  segments: false,
  yAxis: true,
  xAxis: true,
  strongGrid: false,
  wideInsets: false,
  extremes: false,
  closeUp: false,
  referenceLines: false,
  referenceLineGrouping: true,
  markers: true,
  markerCluster: true,
  customMarkers: true,
  tradeStream: false,
  scrub: true,
  selectionDot: true,
  timeScroll: false,
  returnToLive: true,
  zoom: false,
  isStatic: false,
  transitions: true,
  degen: false,
  isLoading: false,
};

export type LabSettings = typeof LAB_DEFAULTS;

export const LAB_SECTIONS: readonly {
  title: string;
  switches: Partial<Record<keyof LabSettings, string>>;
}[] = [
  {
    title: 'Current value',
    switches: {
      showValue: 'Show value',
      badge: 'Badge',
      dot: 'Live dot',
      pulse: 'Pulse',
      valueLine: 'Value line',
    },
  },
  {
    title: 'Line',
    switches: {
      gradient: 'Gradient',
      areaDots: 'Dotted area',
      boldLine: 'Bold line',
      threshold: 'Threshold',
      segments: 'Segments',
    },
  },
  {
    title: 'Plot',
    switches: {
      yAxis: 'Values',
      xAxis: 'Times',
      strongGrid: 'Strong grid',
      wideInsets: 'Wide insets',
      extremes: 'Highest and lowest',
      closeUp: 'Last hour only',
    },
  },
  {
    title: 'Marks',
    switches: {
      referenceLines: 'Reference lines',
      referenceLineGrouping: 'Group their tags',
      markers: 'Markers',
      markerCluster: 'Cluster markers',
      customMarkers: 'Custom markers',
      tradeStream: 'Trade stream',
    },
  },
  {
    title: 'Touch',
    switches: {
      scrub: 'Scrub',
      selectionDot: 'Selection dot',
      timeScroll: 'Scroll through time',
      returnToLive: 'Return to live',
      zoom: 'Zoom',
    },
  },
  {
    title: 'Motion',
    switches: {
      isStatic: 'Static mode',
      transitions: 'Glide to new values',
      degen: 'Particles',
      isLoading: 'Loading',
    },
  },
];

/** "$104.25". */
export function formatLabValue(value: number): string {
  'worklet';
  return `$${value.toFixed(2)}`;
}

const HOUR = 3600;
const STRONG_GRID = { opacity: 1, strokeWidth: 1.5 };
const WIDE_INSETS = { top: 32, right: 72, bottom: 36, left: 32 };
const BOLD_LINE = { width: 4 };
const SHAKING = { shake: true, downMomentum: true };

export const labAccent = (theme: ThemeMode): string => SemanticColors[theme].status.info;

/** A chart fills its place, on its own theme's ground. */
export const labChartStyle = (theme: ThemeMode) => ({
  flex: 1,
  overflow: 'hidden' as const,
  borderRadius: NUVRA_RADIUS.md,
  backgroundColor: SemanticColors[theme].surface.canvas,
});

/** What the settings mean to every chart of the main area. */
export function commonLabProps(settings: LabSettings, theme: ThemeMode, feed: LabFeed): CommonChartProps {
  const { yAxis, xAxis, scrub, selectionDot, dot, pulse, valueLine, referenceLineGrouping } = settings;
  const { markerCluster, timeScroll, returnToLive, zoom, transitions } = settings;
  return {
    theme,
    accentColor: labAccent(theme),
    formatValue: formatLabValue,
    formatTime: formatMinute,
    timeWindow: settings.closeUp ? HOUR : SAMPLE.timeWindow,
    nowOverride: feed.now,
    windowBuffer: 0.04,
    yAxis,
    xAxis,
    gridStyle: settings.strongGrid ? STRONG_GRID : undefined,
    insets: settings.wideInsets ? WIDE_INSETS : undefined,
    scrub,
    selectionDot,
    dot,
    pulse,
    valueLine,
    line: settings.boldLine ? BOLD_LINE : undefined,
    referenceLines: settings.referenceLines ? SAMPLE.referenceLines : undefined,
    referenceLineGrouping,
    markers: settings.markers ? feed.markers : undefined,
    markerCluster,
    markerHitRadius: 22,
    renderMarker: settings.customMarkers ? renderLabMarker : undefined,
    timeScroll,
    returnToLive,
    zoom,
    static: settings.isStatic,
    loading: settings.isLoading,
    degen: settings.degen && SHAKING,
    transitions,
    emptyText: 'No sample points',
    accessibilityLabel: 'LiveChart lab chart',
    accessibilityRole: 'image',
    style: labChartStyle(theme),
  };
}

/** What a chart of one value takes besides. */
export function singleLabProps(settings: LabSettings, feed: LabFeed) {
  const { badge, gradient, areaDots, extremes, showValue } = settings;
  return {
    data: feed.points,
    value: feed.latest,
    badge,
    gradient,
    areaDots,
    threshold: settings.threshold ? feed.threshold : undefined,
    segments: settings.segments ? SAMPLE.segments : undefined,
    tradeStream: settings.tradeStream ? feed.trades : undefined,
    topLabel: extremes,
    bottomLabel: extremes,
    showValue,
    valueMomentumColor: showValue,
  } satisfies LiveChartProps;
}
