import type { ChartCandle, ChartPoint } from '../chartData';
import type { VolumeOptions } from '../chartProps';
import { EMPTY_PATH, rectPath } from '../engine/linePath';
import { hasRoom, type Plot, timeToX, valueToY } from '../engine/plot';

/** The forming candle replaces a finished one of its own bucket. */
export function withLiveCandle(
  candles: readonly ChartCandle[],
  live: ChartCandle | null,
): readonly ChartCandle[] {
  'worklet';
  return live ? [...candles.filter(({ time }) => time < live.time), live] : candles;
}

export function candlePoints(candles: readonly ChartCandle[], field: 'high' | 'low' | 'close'): ChartPoint[] {
  'worklet';
  return candles.map((candle) => ({ time: candle.time, value: candle[field] }));
}

/** The share of its bucket that a candle fills. */
const BODY_SHARE = 0.64;

/** The rising and the falling candles in the window as one path each, and their volume bars likewise. */
export function candlePaths(
  candles: readonly ChartCandle[],
  bucketSeconds: number,
  plot: Plot,
  volume: Required<VolumeOptions> | null,
) {
  'worklet';
  const paths = { up: EMPTY_PATH, down: EMPTY_PATH, upVolume: EMPTY_PATH, downVolume: EMPTY_PATH };
  if (!hasRoom(plot)) return paths;
  const shown = candles.filter(({ time }) => time + bucketSeconds > plot.start && time <= plot.end);
  const mostVolume = Math.max(0, ...shown.map((candle) => candle.volume ?? 0));
  const width = Math.max(1, (timeToX(plot, plot.start + bucketSeconds) - plot.left) * BODY_SHARE);
  for (const { time, open, high, low, close, volume: traded } of shown) {
    const x = Math.min(plot.right, timeToX(plot, time + bucketSeconds / 2));
    const isUp = close >= open;
    const wickTop = valueToY(plot, high);
    const bodyTop = valueToY(plot, Math.max(open, close));
    const bodyHeight = Math.max(1, valueToY(plot, Math.min(open, close)) - bodyTop);
    paths[isUp ? 'up' : 'down'] +=
      rectPath(x - 0.5, wickTop, 1, valueToY(plot, low) - wickTop, 0) +
      rectPath(x - width / 2, bodyTop, width, bodyHeight, 1);
    if (!volume || !traded) continue;
    const height = (traded / mostVolume) * volume.maxHeight;
    paths[isUp ? 'upVolume' : 'downVolume'] += rectPath(
      x - width / 2,
      plot.bottom - height,
      width,
      height,
      volume.radius,
    );
  }
  return paths;
}
