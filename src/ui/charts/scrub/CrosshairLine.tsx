import { Circle, DashPathEffect, Group, Line, Rect, select } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { Live } from '../chartData';
import type { CrosshairOptions } from '../chartProps';
import type { Plot } from '../engine/plot';
import type { ChartPalette } from '../palette';
import { type Crosshair, useCrosshairVisibleOpacity } from './useCrosshairSeries';

interface CrosshairLineProps extends CrosshairOptions {
  crosshair: Pick<Crosshair, 'scrubX' | 'scrubActive' | 'selectionY' | 'crosshairOpacity'>;
  plot: Live<Plot>;
  palette: ChartPalette;
  /** How far past the plot's right edge the dimming reaches, to cover the live dots. */
  liveDotExtent?: number;
  opaqueCanvas?: boolean;
  selectionColor?: Live<string>;
  selectionDot?: { radius: number };
}

/** The line under the finger, the dot on its value, and the dimming of all that came later. */
export function CrosshairLine({
  crosshair,
  plot,
  palette,
  dimOpacity = 0.3,
  liveDotExtent = 0,
  crosshairLineColor,
  crosshairStrokeWidth = 1,
  crosshairOvershoot = 0,
  crosshairFade,
  crosshairFadeDistance,
  crosshairLineCap = 'butt',
  crosshairDash,
  crosshairDimColor,
  opaqueCanvas = false,
  selectionColor,
  selectionDot,
}: CrosshairLineProps) {
  const { scrubX, selectionY, crosshairOpacity } = crosshair;
  const visibleOpacity = useCrosshairVisibleOpacity(crosshair, plot, crosshairFade, crosshairFadeDistance);
  const shape = useDerivedValue(() => {
    'worklet';
    const { top, bottom, right } = plot.get();
    const x = scrubX.get();
    const width = crosshairOpacity.get() > 0 ? Math.max(0, right + liveDotExtent - x) : 0;
    return {
      from: { x, y: top - crosshairOvershoot },
      to: { x, y: bottom + crosshairOvershoot },
      dimmed: { x, y: top, width, height: bottom - top },
      dimStrength: (1 - dimOpacity) * crosshairOpacity.get(),
    };
  });
  const dimmed = select(shape, 'dimmed');

  return (
    <>
      {crosshairDimColor && <Rect rect={dimmed} color={crosshairDimColor} opacity={crosshairOpacity} />}
      {!crosshairDimColor && dimOpacity < 1 && (
        <Rect
          rect={dimmed}
          color={opaqueCanvas ? `rgb(${palette.bgRgb.join(',')})` : 'black'}
          blendMode={opaqueCanvas ? 'srcOver' : 'dstOut'}
          opacity={select(shape, 'dimStrength')}
        />
      )}
      <Group opacity={visibleOpacity}>
        <Line
          p1={select(shape, 'from')}
          p2={select(shape, 'to')}
          color={crosshairLineColor ?? palette.crosshairLine}
          strokeWidth={crosshairStrokeWidth}
          strokeCap={crosshairLineCap}
        >
          {crosshairDash && <DashPathEffect intervals={crosshairDash} />}
        </Line>
        {selectionDot && (
          <SelectionDotSlot
            config={selectionDot}
            x={scrubX}
            y={selectionY}
            color={selectionColor ?? palette.line}
            ringColor={palette.badgeOuterBg}
          />
        )}
      </Group>
    </>
  );
}

interface SelectionDotSlotProps {
  config: { radius: number };
  x: Live<number>;
  y: Live<number>;
  color: Live<string> | string;
  ringColor: string;
}

function SelectionDotSlot({ config, x, y, color, ringColor }: SelectionDotSlotProps) {
  return (
    <>
      <Circle cx={x} cy={y} r={config.radius + 2} color={ringColor} />
      <Circle cx={x} cy={y} r={config.radius} color={color} />
    </>
  );
}
