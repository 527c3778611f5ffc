import type { LiveChartProps } from './chartProps';
import { ChartFrame } from './surface/ChartFrame';

/** One value's history as a line or as candles. Writing to `data` or `value` moves it, without a render. */
export function LiveChart(props: LiveChartProps) {
  return (
    <ChartFrame chart={props}>
      {({ SingleDrawing }, surface) => <SingleDrawing chart={props} surface={surface} />}
    </ChartFrame>
  );
}
