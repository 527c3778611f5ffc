import type { ReferenceLine } from '../chartData';
import type { ChartFormatter } from '../chartProps';
import { clampWorklet, hasRoom, OFF_CANVAS, type Plot, timeToX, valueToY } from '../engine/plot';
import type { TextMeasurer } from '../engine/textMetrics';

/** Keys that stay with their lines when others come and go. */
export function referenceLineKeys(lines: readonly ReferenceLine[]): string[] {
  const names = lines.map(({ label, value, valueFrom, from }) => label ?? String(value ?? valueFrom ?? from));
  return names.map(
    (name, index) => `${name}:${names.slice(0, index).filter((other) => other === name).length}`,
  );
}

/** The part of the plot that a band covers. */
export function bandRect(line: ReferenceLine, plot: Plot) {
  'worklet';
  const xs = [line.from ?? plot.start, line.to ?? plot.end].map((time) =>
    clampWorklet(timeToX(plot, time), plot.left, plot.right),
  );
  const ys = [line.valueFrom ?? plot.min, line.valueTo ?? plot.max].map((value) =>
    clampWorklet(valueToY(plot, value), plot.top, plot.bottom),
  );
  const x = Math.min(...xs);
  const y = Math.min(...ys);
  return { x, y, width: Math.max(...xs) - x, height: Math.max(...ys) - y };
}

export interface Tag {
  text: string;
  x: number;
  y: number;
  width: number;
  /** Where a level lies that the plot does not show: -1 above, 1 below. */
  offAxis: number;
  /** False for a custom tag, which only takes its room. */
  isDrawn: boolean;
}

export const TAG_HEIGHT = 18;
export const TAG_PADDING = 6;
export const TAG_ARROW_ROOM = 11;
const TAG_GAP = 4;
export const NO_TAG: Tag = { text: '', x: OFF_CANVAS, y: 0, width: 0, offAxis: 0, isDrawn: false };

function placeTag(line: ReferenceLine, plot: Plot, format: ChartFormatter, font: TextMeasurer): Tag {
  'worklet';
  const { value, badge, customTag } = line;
  const words = [badge?.icon, line.label, line.showValue && value !== undefined && format(value)];
  const text = words.filter(Boolean).join(' ');
  if (!hasRoom(plot) || (!text && !customTag)) return NO_TAG;

  const band = bandRect(line, plot);
  if (value === undefined && (band.width === 0 || band.height === 0)) return NO_TAG;
  const offAxis = value === undefined ? 0 : Number(value < plot.min) - Number(value > plot.max);
  const isCustom = customTag !== undefined && (!customTag.onlyOffAxis || offAxis !== 0);
  const width = isCustom
    ? customTag.width
    : font.measureText(text).width + 2 * TAG_PADDING + (offAxis ? TAG_ARROW_ROOM : 0);
  const top = value === undefined ? band.y + TAG_GAP : valueToY(plot, value) - TAG_HEIGHT / 2;
  const x = badge?.position === 'right' ? band.x + band.width - width - 3 * TAG_GAP : band.x + TAG_GAP;
  return {
    text,
    x: clampWorklet(x, plot.left, plot.right - width),
    y: clampWorklet(top, Math.max(0, plot.top - TAG_HEIGHT / 2), plot.bottom - TAG_HEIGHT / 2),
    width,
    offAxis,
    isDrawn: !isCustom,
  };
}

function tagsOverlap(one: Tag, other: Tag): boolean {
  'worklet';
  return (
    Math.abs(one.y - other.y) < TAG_HEIGHT && one.x < other.x + other.width && other.x < one.x + one.width
  );
}

/** One tag for each line. Grouped, a tag that would cover an earlier one steps aside, to where the plot has room. */
export function placeTags(
  lines: readonly ReferenceLine[],
  plot: Plot,
  format: ChartFormatter,
  font: TextMeasurer,
  groups: boolean,
): Tag[] {
  'worklet';
  const tags: Tag[] = [];
  for (const line of lines) {
    const tag = { ...placeTag(line, plot, format, font) };
    for (let steps = groups && tag.isDrawn ? tags.length : 0; steps > 0; steps -= 1) {
      const covered = tags.find((other) => tagsOverlap(tag, other));
      if (!covered) break;
      const before = covered.x - tag.width - TAG_GAP;
      const after = covered.x + covered.width + TAG_GAP;
      const goesBack =
        line.badge?.position === 'right' ? before >= plot.left : after + tag.width > plot.right;
      tag.x = goesBack ? before : after;
    }
    tags.push(tag);
  }
  return tags;
}

const LINE_REACH = 12;

/** The line that a press means: by its tag, else the nearest level within reach. -1 for none. */
export function referenceLineAt(
  lines: readonly ReferenceLine[],
  tags: readonly Tag[],
  plot: Plot,
  x: number,
  y: number,
) {
  const tagged = tags.findIndex(
    (tag) => x >= tag.x && x <= tag.x + tag.width && y >= tag.y && y <= tag.y + TAG_HEIGHT,
  );
  if (tagged >= 0) return tagged;
  const distances = lines.map(({ value }) =>
    value === undefined ? Infinity : Math.abs(valueToY(plot, value) - y),
  );
  return distances.indexOf(Math.min(LINE_REACH, ...distances));
}
