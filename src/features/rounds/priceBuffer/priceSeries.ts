import type { SharedValue } from 'react-native-reanimated';
import type { ChartPoint } from '@/ui/charts/chartData';
import { appendChartPoint, mergeChartPoints } from './chartPoints';
import {
  createEmptyBufferWorklet,
  type PriceBuffer,
  pushToBuffer,
  shouldSamplePrice,
  updateOpenPrice,
} from './priceBuffer';

/** What a chart reads on the UI thread, which alone writes it. Each function here is one step of it. */
export interface PriceSeries {
  buffer: SharedValue<PriceBuffer>;
  /** Changes in place: a reader that hands it on makes a new value of it. */
  chartData: SharedValue<ChartPoint[]>;
  /** 0 while there is none. */
  currentPrice: SharedValue<number>;
  /** Whether a live price has arrived. */
  isReady: SharedValue<boolean>;
}

/** An hour of a lively price. */
const MAX_CHART_POINTS = 3600;

function addToChart({ chartData }: PriceSeries, price: number, timestamp: number): void {
  'worklet';
  // Unlike `set`, `modify` wakes the readers also when the list is still the same one.
  chartData.modify((points) => {
    'worklet';
    appendChartPoint(points, price, timestamp, MAX_CHART_POINTS);
    return points;
  });
}

export function takeLivePrice(series: PriceSeries, price: number, timestamp: number): void {
  'worklet';
  const { buffer, currentPrice, isReady } = series;
  currentPrice.set(price);
  addToChart(series, price, timestamp);
  if (shouldSamplePrice(buffer.get(), price, timestamp)) {
    buffer.set(pushToBuffer(buffer.get(), price, timestamp));
  }
  isReady.set(true);
}

export function takePushedPrice(series: PriceSeries, price: number, timestamp: number): void {
  'worklet';
  const { buffer, currentPrice } = series;
  buffer.set(pushToBuffer(buffer.get(), price, timestamp));
  addToChart(series, price, timestamp);
  currentPrice.set(price);
}

export function takeOpenPrice(
  series: PriceSeries,
  price: number,
  candleStartTime: number,
  drawnAt: number,
): void {
  'worklet';
  const { buffer, currentPrice } = series;
  buffer.set(updateOpenPrice(buffer.get(), price, candleStartTime));
  if (currentPrice.get() <= 0) currentPrice.set(price);
  addToChart(series, price, drawnAt);
}

export function takeHistory({ chartData }: PriceSeries, points: readonly ChartPoint[]): void {
  'worklet';
  chartData.set(mergeChartPoints(chartData.get(), points, MAX_CHART_POINTS));
}

export function clearSeries({ buffer, chartData, currentPrice, isReady }: PriceSeries): void {
  'worklet';
  buffer.set(createEmptyBufferWorklet());
  chartData.set([]);
  currentPrice.set(0);
  isReady.set(false);
}
