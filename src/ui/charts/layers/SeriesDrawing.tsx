/*
 * Builds the model for a chart of several series and hands it to the canvas with the series'
 * strokes as its lines; the scrub gestures are passed separately, so that they can change without
 * touching the model.
 */
import type { ChartSeries, Live } from '../chartData';
import type { CommonChartProps } from '../chartProps';
import type { Surface } from '../surface/surface';
import { ChartCanvas } from './ChartCanvas';
import { SeriesLines } from './SeriesLayers';
import { useChartModel } from './useChartModel';

interface SeriesDrawingProps {
  chart: CommonChartProps;
  series: Live<readonly ChartSeries[]>;
  surface: Surface;
}

export function SeriesDrawing({ chart, series, surface }: SeriesDrawingProps) {
  const { model, scrubGestures } = useChartModel(chart, series, surface);
  return (
    <ChartCanvas
      chart={chart}
      model={model}
      scrubGestures={scrubGestures}
      surface={surface}
      lines={<SeriesLines model={model} />}
    />
  );
}
