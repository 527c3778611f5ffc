import { DashPathEffect, Group, Line, Path, Rect, select, Text } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { Live, ReferenceLine } from '../chartData';
import { at, EMPTY_PATH, rectPath } from '../engine/linePath';
import { shownY } from '../engine/plot';
import { centredBaseline } from '../engine/textMetrics';
import type { LiveChartSeriesModel } from '../layers/useChartModel';
import {
  bandRect,
  NO_TAG,
  placeTags,
  referenceLineKeys,
  TAG_ARROW_ROOM,
  TAG_HEIGHT,
  TAG_PADDING,
  type Tag,
} from './referenceLines';

interface LineProps {
  model: LiveChartSeriesModel;
  line: ReferenceLine;
}

export function ReferenceLineBody({ model, line }: LineProps) {
  return line.value === undefined ? (
    <Band model={model} line={line} />
  ) : (
    <Level model={model} line={line} value={line.value} />
  );
}

function Band({ model: { plot, accentColor }, line }: LineProps) {
  const rect = useDerivedValue(() => {
    'worklet';
    return bandRect(line, plot.get());
  });
  return <Rect rect={rect} color={line.color ?? accentColor} opacity={line.fillOpacity ?? 0.08} />;
}

const DASHES = [4, 4];

function Level({ model: { plot, palette }, line, value }: LineProps & { value: number }) {
  const { fullWidth } = line;
  const ends = useDerivedValue(() => {
    'worklet';
    const { left, right, canvasWidth } = plot.get();
    const y = shownY(plot.get(), value);
    return { from: { x: fullWidth ? 0 : left, y }, to: { x: fullWidth ? canvasWidth : right, y } };
  });
  return (
    <Line
      p1={select(ends, 'from')}
      p2={select(ends, 'to')}
      color={line.color ?? palette.label}
      strokeWidth={line.strokeWidth ?? 1}
      opacity={0.7}
    >
      <DashPathEffect intervals={[...(line.intervals ?? DASHES)]} />
    </Line>
  );
}

export function ReferenceLineTags({ model }: { model: LiveChartSeriesModel }) {
  const { allRefLines, plot, formatValue, refLineGrouping } = model;
  const font = model.fonts.axis;
  const refLineKeys = referenceLineKeys(allRefLines);
  const tags = useDerivedValue(() => {
    'worklet';
    return placeTags(allRefLines, plot.get(), formatValue, font, refLineGrouping);
  });
  return allRefLines.map((line, index) => (
    <LineTag key={refLineKeys[index]} model={model} line={line} tags={tags} index={index} />
  ));
}

/** Points to where a level lies that the plot does not show. */
function arrowPath({ x, y, width, offAxis }: Tag): string {
  'worklet';
  if (offAxis === 0) return EMPTY_PATH;
  const tipX = x + width - TAG_PADDING - TAG_ARROW_ROOM / 3;
  const middle = y + TAG_HEIGHT / 2;
  return `M${at(tipX, middle + offAxis * 2.5)}L${at(tipX - 3.5, middle - offAxis * 2.5)}L${at(tipX + 3.5, middle - offAxis * 2.5)}Z`;
}

function LineTag({ model, line, tags, index }: LineProps & { tags: Live<Tag[]>; index: number }) {
  const { palette } = model;
  const font = model.fonts.axis;
  const color = line.color ?? palette.tooltipLabel;
  const shape = useDerivedValue(() => {
    'worklet';
    const own = tags.get()[index];
    const tag = own?.isDrawn ? own : NO_TAG;
    return {
      box: rectPath(tag.x, tag.y, tag.width, TAG_HEIGHT, 7),
      arrow: arrowPath(tag),
      text: tag.text,
      x: tag.x + TAG_PADDING - 0.5,
      baseline: centredBaseline(font, tag.y + TAG_HEIGHT / 2),
    };
  });
  return (
    <Group>
      <Path path={select(shape, 'box')} color={palette.tooltipBg} />
      <Path path={select(shape, 'box')} color={palette.tooltipBorder} style="stroke" strokeWidth={1} />
      <Text
        text={select(shape, 'text')}
        x={select(shape, 'x')}
        y={select(shape, 'baseline')}
        font={font}
        color={color}
      />
      <Path path={select(shape, 'arrow')} color={color} />
    </Group>
  );
}
