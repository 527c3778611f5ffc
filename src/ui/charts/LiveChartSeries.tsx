import type { LiveChartSeriesProps } from './chartProps';
import { SeriesToggleChips } from './legend/SeriesToggleChips';
import { useSeriesValue } from './legend/useSeriesValue';
import { useChartPalette } from './palette';
import { ChartFrame } from './surface/ChartFrame';

/** Several histories on one time axis, each with its colour and its live dot. */
export function LiveChartSeries({
  series: given,
  legend = true,
  onSeriesToggle,
  ...chart
}: LiveChartSeriesProps) {
  const palette = useChartPalette(chart.theme);
  const { series, rememberToggle } = useSeriesValue(given);
  const chips = legend && (
    <SeriesToggleChips
      series={series}
      legend={{ visible: true, ...(legend === true ? {} : legend) }}
      palette={palette}
      onSeriesToggle={(id, visible) => {
        rememberToggle(id, visible);
        onSeriesToggle?.(id, visible);
      }}
      testID={`${chart.testID ?? 'chart'}.legend`}
    />
  );
  return (
    <ChartFrame chart={chart} legend={chips}>
      {({ SeriesDrawing }, surface) => <SeriesDrawing chart={chart} series={series} surface={surface} />}
    </ChartFrame>
  );
}
