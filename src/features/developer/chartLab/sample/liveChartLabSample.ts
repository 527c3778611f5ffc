import type {
  ChartCandle,
  ChartMarker,
  ChartPoint,
  ChartSegment,
  ChartSeries,
  ChartTrade,
  ReferenceLine,
} from '@/ui/charts/chartData';
import {
  buildLiveChartLabMarkers,
  buildLiveChartLabReferenceLines,
  buildLiveChartLabSegments,
  buildLiveChartLabTrades,
} from './sampleMarks';
import {
  buildLiveChartLabCandles,
  buildLiveChartLabPoints,
  buildLiveChartLabSeries,
  buildLiveChartLabStream,
  buildLiveChartLabThreshold,
} from './samplePoints';

export interface LiveChartLabSample {
  readonly points: readonly ChartPoint[];
  readonly candles: readonly ChartCandle[];
  /** The one that still forms. */
  readonly liveCandle: ChartCandle | null;
  readonly threshold: readonly ChartPoint[];
  readonly series: readonly ChartSeries[];
  readonly markers: readonly ChartMarker[];
  readonly trades: readonly ChartTrade[];
  readonly referenceLines: readonly ReferenceLine[];
  readonly segments: readonly ChartSegment[];
  /** What a feed adds after the last point. */
  readonly stream: readonly ChartPoint[];
  /** The seconds from the first point to the last. */
  readonly timeWindow: number;
  readonly latestTime: number;
  readonly latestValue: number;
}

export function createLiveChartLabSample(): LiveChartLabSample {
  const points = buildLiveChartLabPoints();
  const candles = buildLiveChartLabCandles(points);
  const latest = points.at(-1) ?? { time: 0, value: 0 };
  return {
    points,
    candles,
    liveCandle: candles.at(-1) ?? null,
    threshold: buildLiveChartLabThreshold(points),
    series: buildLiveChartLabSeries(points),
    markers: buildLiveChartLabMarkers(points),
    trades: buildLiveChartLabTrades(points),
    referenceLines: buildLiveChartLabReferenceLines(points),
    segments: buildLiveChartLabSegments(points),
    stream: buildLiveChartLabStream(points),
    timeWindow: latest.time - (points[0]?.time ?? latest.time),
    latestTime: latest.time,
    latestValue: latest.value,
  };
}

/** The same market on every start. All share it, so whoever changes anything works on copies. */
export const LIVECHART_LAB_SAMPLE = createLiveChartLabSample();
