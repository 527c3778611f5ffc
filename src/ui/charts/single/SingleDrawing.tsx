import { Group } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { ChartCandle } from '../chartData';
import type { LiveChartProps } from '../chartProps';
import { resolve } from '../engine/settings';
import { ChartCanvas } from '../layers/ChartCanvas';
import { SeriesLines } from '../layers/SeriesLayers';
import { useChartModel } from '../layers/useChartModel';
import type { Surface } from '../surface/surface';
import { candlePoints, withLiveCandle } from './candleShapes';
import { ScrubReticle } from './ScrubReticle';
import { SegmentDividers, SegmentLineGradient } from './SegmentLineGradient';
import { ExtremeLabels, TradeStream, ValueBadge, ValueFigure } from './SingleLabels';
import { Area, CandleBars, ThresholdLine } from './SingleShapes';

const NO_CANDLES: readonly ChartCandle[] = [];

/** A chart of one value: a list of one series to the engine, with its own shapes and labels. */
export function SingleDrawing({ chart, surface }: { chart: LiveChartProps; surface: Surface }) {
  const { data, value, candles, liveCandle, threshold, segments, tradeStream } = chart;
  const { badge = true, candleWidth = 60, topLabel = false, bottomLabel = false, areaDots = false } = chart;
  const isCandles = chart.mode === 'candle';
  const allCandles = useDerivedValue(() => {
    'worklet';
    return isCandles && candles
      ? withLiveCandle(candles.get(), liveCandle ? liveCandle.get() : null)
      : NO_CANDLES;
  });
  const series = useDerivedValue(() => {
    'worklet';
    const points = isCandles ? candlePoints(allCandles.get(), 'close') : data.get();
    return [{ id: 'value', label: '', data: points, value: value.get() }];
  });
  const bounds = useDerivedValue(() => {
    'worklet';
    const wicks = isCandles
      ? [candlePoints(allCandles.get(), 'high'), candlePoints(allCandles.get(), 'low')]
      : [];
    return threshold ? [...wicks, threshold.get()] : wicks;
  });
  const { model, scrubGestures } = useChartModel(chart, series, surface, { bounds, hasBadge: badge });
  const { scrubX, scrubActive } = model.crosshair;
  const fill = resolve(chart.gradient ?? true, { topOpacity: 0.2, bottomOpacity: 0 });
  const volume = resolve(chart.volume, { maxHeight: 36, opacity: 0.3, radius: 1 });
  const scrubAction = resolve(chart.scrubAction, {});

  const lines = (
    <>
      {!isCandles && (fill || areaDots) && <Area model={model} fill={fill} dots={areaDots} />}
      {threshold && <ThresholdLine model={model} points={threshold} />}
      {isCandles ? (
        <CandleBars model={model} candles={allCandles} bucketSeconds={candleWidth} volume={volume} />
      ) : (
        <SeriesLines model={model}>
          {segments && (
            <SegmentLineGradient
              plot={model.plot}
              segments={segments}
              baseColor={model.accentColor}
              scrubX={scrubX}
              scrubActive={scrubActive}
            />
          )}
        </SeriesLines>
      )}
    </>
  );
  const labels = (
    <Group opacity={model.reveal.dotOpacity}>
      {segments && <SegmentDividers model={model} segments={segments} />}
      {tradeStream && <TradeStream model={model} trades={tradeStream} />}
      {(topLabel || bottomLabel) && <ExtremeLabels model={model} top={topLabel} bottom={bottomLabel} />}
      {chart.showValue && <ValueFigure model={model} byMomentum={chart.valueMomentumColor ?? false} />}
      {badge && <ValueBadge model={model} />}
    </Group>
  );
  return (
    <ChartCanvas
      chart={chart}
      model={model}
      scrubGestures={scrubGestures}
      surface={surface}
      lines={lines}
      labels={labels}
    >
      {scrubAction && (
        <ScrubReticle
          model={model}
          config={scrubAction}
          onAction={chart.onScrubAction}
          testID={chart.testID}
        />
      )}
    </ChartCanvas>
  );
}
