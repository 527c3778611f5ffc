import { Group, RoundedRect, select, Text } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { ChartTrade, Live } from '../chartData';
import { detectMomentum } from '../degen/particles';
import { clampWorklet, valueToY } from '../engine/plot';
import { valuesBetween } from '../engine/sampling';
import { centredBaseline } from '../engine/textMetrics';
import { extentOf } from '../engine/valueRange';
import { type PlacedText, TextSlots } from '../layers/TextSlots';
import type { LiveChartSeriesModel } from '../layers/useChartModel';
import { TRADE_ROWS, useTradeStream } from './useTradeStream';

interface LabelProps {
  model: LiveChartSeriesModel;
}

const BADGE_HEIGHT = 22;
const BADGE_PADDING = 8;

/** The current value in a pill at the right edge, over the axis. */
export function ValueBadge({ model }: LabelProps) {
  const { plot, formatValue, accentColor, palette } = model;
  const { displaySeriesValues } = model.engine;
  const font = model.fonts.label;
  const badge = useDerivedValue(() => {
    'worklet';
    const value = displaySeriesValues.get()[0] ?? 0;
    const text = formatValue(value);
    const { canvasWidth, canvasHeight } = plot.get();
    // By its digits' number, not their shapes, so that it keeps its width while it counts.
    const width = font.measureText(text.replace(/\d/g, '0')).width + 2 * BADGE_PADDING;
    const y = clampWorklet(valueToY(plot.get(), value) - BADGE_HEIGHT / 2, 0, canvasHeight - BADGE_HEIGHT);
    return {
      text,
      x: canvasWidth - width,
      y,
      width,
      textX: canvasWidth - (width + font.measureText(text).width) / 2 - 0.5,
      baseline: centredBaseline(font, y + BADGE_HEIGHT / 2),
    };
  });
  return (
    <Group transform={model.degen.shakeTransform}>
      <RoundedRect
        x={select(badge, 'x')}
        y={select(badge, 'y')}
        width={select(badge, 'width')}
        height={BADGE_HEIGHT}
        r={BADGE_HEIGHT / 2}
        color={accentColor}
      />
      <Text
        text={select(badge, 'text')}
        x={select(badge, 'textX')}
        y={select(badge, 'baseline')}
        font={font}
        color={palette.badgeOuterBg}
      />
    </Group>
  );
}

const INSET = 4;

/** The current value as a figure in the top left corner. */
export function ValueFigure({ model, byMomentum }: LabelProps & { byMomentum: boolean }) {
  const { plot, formatValue, palette } = model;
  const { series, displaySeriesValues } = model.engine;
  const font = model.fonts.figure;
  const texts = useDerivedValue(() => {
    'worklet';
    const momentum = byMomentum ? detectMomentum(series.get()[0]?.data ?? []) : 'flat';
    const color = momentum === 'flat' ? palette.tooltipText : palette[momentum];
    const text = formatValue(displaySeriesValues.get()[0] ?? 0);
    return [{ text, x: plot.get().left + INSET, y: -font.getMetrics().ascent, color, opacity: 1 }];
  });
  return <TextSlots texts={texts} count={1} font={font} />;
}

/** The highest and the lowest value in the window, in the middle of the plot's upper and lower edge. */
export function ExtremeLabels({ model, top, bottom }: LabelProps & { top: boolean; bottom: boolean }) {
  const { plot, formatValue, palette } = model;
  const { series } = model.engine;
  const font = model.fonts.axis;
  const texts = useDerivedValue(() => {
    'worklet';
    const box = plot.get();
    const extent = extentOf([valuesBetween(series.get()[0]?.data ?? [], box.start, box.end)]);
    const placed: PlacedText[] = [];
    for (const isTop of [true, false]) {
      if (!extent || !(isTop ? top : bottom)) continue;
      const text = formatValue(isTop ? extent.max : extent.min);
      const x = (box.left + box.right - font.measureText(text).width) / 2;
      placed.push({ text, x, y: isTop ? box.top + INSET : box.bottom, color: palette.label, opacity: 1 });
    }
    return placed;
  });
  return <TextSlots texts={texts} count={2} font={font} />;
}

export function TradeStream({ model, trades }: LabelProps & { trades: Live<readonly ChartTrade[]> }) {
  const texts = useTradeStream(trades, model.plot, model.formatValue, model.palette);
  return <TextSlots texts={texts} count={TRADE_ROWS} font={model.fonts.axis} />;
}
