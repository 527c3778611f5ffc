import { Circle, Group, RoundedRect, type SkFont, select, Text } from '@shopify/react-native-skia';
import type { ReactNode } from 'react';
import { useDerivedValue } from 'react-native-reanimated';
import type { Live } from '../chartData';
import type { ScrubOptions } from '../chartProps';
import { OFF_CANVAS } from '../engine/plot';
import { slots } from '../layers/slots';
import type { ChartPalette } from '../palette';
import type { TooltipConfig } from './tooltipConfig';
import {
  MAX_MULTI_SERIES,
  type SeriesPillLayout,
  type TimePillLayout,
  type TooltipLayout,
} from './tooltipLayout';

interface PillProps extends Pick<ScrubOptions, 'tooltipBackground' | 'tooltipColor' | 'tooltipBorderColor'> {
  layout: Live<TooltipLayout>;
  font: SkFont;
  palette: ChartPalette;
  config: TooltipConfig;
}

/** Draws the pills where the layout has put them. */
export function PerSeriesTooltipOverlay({
  seriesCount,
  opacity,
  ...pill
}: PillProps & { seriesCount: number; opacity: Live<number> }) {
  return (
    <Group opacity={opacity}>
      <TimePill {...pill} />
      {slots(Math.min(seriesCount, MAX_MULTI_SERIES)).map((index) => (
        <SeriesPill key={index} index={index} {...pill} />
      ))}
    </Group>
  );
}

const NO_BOX = { x: OFF_CANVAS, y: 0, w: 0, h: 0, baselineY: 0 };
const NO_TIME_PILL: TimePillLayout = { ...NO_BOX, text: '', textX: OFF_CANVAS };
const NO_SERIES_PILL: SeriesPillLayout = {
  ...NO_BOX,
  id: '',
  color: 'transparent',
  anchorX: OFF_CANVAS,
  anchorY: 0,
  dotX: OFF_CANVAS,
  dotY: 0,
  label: '',
  labelX: OFF_CANVAS,
  value: '',
  valueX: OFF_CANVAS,
};

function TimePill({
  layout,
  font,
  palette,
  config,
  tooltipBackground,
  tooltipColor,
  tooltipBorderColor,
}: PillProps) {
  const pill = useDerivedValue(() => {
    'worklet';
    return layout.get().perSeries?.timePill ?? NO_TIME_PILL;
  });
  return (
    <PillBox
      box={pill}
      radius={config.timePillRadius}
      background={config.timePillBackground ?? tooltipBackground ?? palette.tooltipBg}
      borderColor={config.timePillBorderColor ?? tooltipBorderColor ?? palette.tooltipBorder}
    >
      <Text
        text={select(pill, 'text')}
        x={select(pill, 'textX')}
        y={select(pill, 'baselineY')}
        font={font}
        color={config.timePillColor ?? tooltipColor ?? palette.tooltipText}
      />
    </PillBox>
  );
}

const SERIES_PILL_RADIUS = 8;

function SeriesPill({
  index,
  layout,
  font,
  palette,
  config,
  tooltipBackground,
  tooltipColor,
  tooltipBorderColor,
}: PillProps & { index: number }) {
  const pill = useDerivedValue(() => {
    'worklet';
    return layout.get().perSeries?.pills[index] ?? NO_SERIES_PILL;
  });
  const baseline = select(pill, 'baselineY');
  return (
    <PillBox
      box={pill}
      radius={SERIES_PILL_RADIUS}
      background={config.seriesPillBackground ?? tooltipBackground ?? palette.tooltipBg}
      borderColor={config.seriesPillBorderColor ?? tooltipBorderColor ?? palette.tooltipBorder}
    >
      <Circle
        cx={select(pill, 'dotX')}
        cy={select(pill, 'dotY')}
        r={config.seriesPillDotSize / 2}
        color={select(pill, 'color')}
      />
      <Text
        text={select(pill, 'label')}
        x={select(pill, 'labelX')}
        y={baseline}
        font={font}
        color={config.seriesPillLabelColor ?? tooltipColor ?? palette.tooltipLabel}
      />
      <Text
        text={select(pill, 'value')}
        x={select(pill, 'valueX')}
        y={baseline}
        font={font}
        color={config.seriesPillValueColor ?? palette.tooltipText}
      />
    </PillBox>
  );
}

interface PillBoxProps {
  box: Live<Pick<TooltipLayout, 'x' | 'y' | 'w' | 'h'>>;
  radius: number;
  background: string;
  borderColor: string;
  children: ReactNode;
}

/** Cuts what it holds at its edges. */
function PillBox({ box, radius, background, borderColor, children }: PillBoxProps) {
  const rect = useDerivedValue(() => {
    'worklet';
    const { x, y, w, h } = box.get();
    return { x, y, width: w, height: h };
  });
  const shape = {
    x: select(rect, 'x'),
    y: select(rect, 'y'),
    width: select(rect, 'width'),
    height: select(rect, 'height'),
    r: radius,
  };
  return (
    <>
      <RoundedRect {...shape} color={background} />
      <RoundedRect {...shape} color={borderColor} style="stroke" strokeWidth={1} />
      <Group clip={rect}>{children}</Group>
    </>
  );
}
