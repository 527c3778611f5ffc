import type { ChartSeries } from './chartData';
import type { Plot } from './engine/plot';
import type { TextMeasurer } from './engine/textMetrics';

/** A second is 3 wide, a unit of value 2 high. */
export const PLOT: Plot = {
  canvasWidth: 400,
  canvasHeight: 200,
  left: 0,
  right: 300,
  top: 0,
  bottom: 200,
  start: 0,
  end: 100,
  min: 0,
  max: 100,
};

/** Letters are 6 wide and 12 high. */
export const FONT: TextMeasurer = {
  measureText: (text) => ({ width: text.length * 6 }),
  getMetrics: () => ({ ascent: -9, descent: 3 }),
};

/** A straight line across the plot. */
export function seriesOf(id: string, first: number, last: number): ChartSeries {
  const data = [
    { time: 0, value: first },
    { time: 100, value: last },
  ];
  return { id, data, value: last };
}
